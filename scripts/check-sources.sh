#!/usr/bin/env bash
# Refuses sources that clang-format would change, includes that point to a layer below, and what is known to fail.
set -euo pipefail
cd "$(dirname "$0")/.."
failed=0

# Each folder of src/ may use itself and those before it.
layers=(core model storage shapes adornments cloud hardware render session commands exchange ui app)
allowed=
for layer in "${layers[@]}"; do
  allowed="$allowed|$layer"
  pattern="#include \"($(IFS='|'; echo "${layers[*]}"))/"
  if grep -rnE --include='*.h' --include='*.cpp' "$pattern" "src/$layer" | grep -vE "#include \"(${allowed#|})/"; then
    echo "src/$layer uses a folder that it must not know (see ARCHITECTURE.md)" >&2
    failed=1
  fi
done

if grep -rniE --include='*.cpp' --include='*.h' '"(\(\s*)?(select|insert into|update|delete from) [a-z*(]' src/ui src/app; then
  echo "What is stored is asked for in src/storage only" >&2
  failed=1
fi

if grep -rnE --include='*.cpp' --include='*.h' 'qCoro\(.*, *&' src tests tools bench; then
  echo "A signal that comes twice runs on freed memory here: co_await a QFuture of QtFuture::connect()" >&2
  failed=1
fi

# The linker takes one of them for both, whatever they hold.
if ! find src -name '*.h' -o -name '*.cpp' | sort | xargs awk '
  FNR == 1 { space = "" }
  /^namespace/ { space = space " " $2 }
  /^} \/\/ namespace/ { sub(/ [^ ]*$/, "", space) }
  /^(struct|class) [A-Za-z0-9_]+( final)?( :[^:].*)?( \{)?$/ && space !~ /\{/ {
    name = space " " $2
    if (name in at && at[name] != FILENAME) { print $2 " is defined in " at[name] " and " FILENAME; twice = 1 }
    at[name] = FILENAME
  }
  END { exit twice }'; then
  echo "Rename one of these classes, or give it an unnamed namespace" >&2
  failed=1
fi

mapfile -t files < <(find src tests tools bench -name '*.h' -o -name '*.cpp')
if command -v clang-format-19 >/dev/null && ! clang-format-19 --dry-run --Werror "${files[@]}" 2>/tmp/format.$$; then
  grep -E 'error' /tmp/format.$$ | cut -d: -f1 | sort -u
  echo "Format these files with clang-format-19 -i" >&2
  failed=1
fi
rm -f /tmp/format.$$
exit $failed
