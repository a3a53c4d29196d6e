#!/usr/bin/env bash
# What is missing is installed, though a source of packages is gone and another one is a disc that isn't there.
set -euo pipefail
. "$(dirname "$0")/../../scripts/prepare.sh"
place=$(mktemp -d -p "$PWD") # /tmp may let no programs run
trap 'rm -rf "$place"' EXIT
missing_packages() { echo wanted; }
sudo() { "$@"; }
cat >"$place/apt-get" <<'END'
#!/usr/bin/env bash
[[ " $* " != *" update "* ]] || exit 100
! read -r || exit 1 # it waits for the disc
echo "$@" >"${0%/*}/done"
END
chmod +x "$place/apt-get"
PATH=$place:$PATH install_packages <<<""
grep -q wanted "$place/done"
