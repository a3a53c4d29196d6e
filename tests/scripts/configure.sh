#!/usr/bin/env bash
# A build folder stays as long as it serves; else it begins anew.
set -euo pipefail
. "$(dirname "$0")/../../scripts/prepare.sh"
place=$(mktemp -d)
trap 'rm -rf "$place"' EXIT
mkdir "$place/project"
cd "$place/project"

cmake() { # -S . -B FOLDER ...
  mkdir "$4"
  echo "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" | tee "$4/CMakeCache.txt" "$4"/{build.ninja,main.cpp.o,cmake_pch.hxx.gch} >"$4/moc.cpp"
  touch "$4/timestamp"
}
expect() { # kept|new AFTER...
  touch build/mark
  "${@:2}"
  configure build
  [ "$([ -f build/mark ] && echo kept || echo new)" = "$1" ] || { echo "not $1 after: ${*:2}" >&2; exit 1; }
}
configure build
expect kept true
for file in build.ninja main.cpp.o moc.cpp; do
  expect new truncate -s 0 "build/$file"
done
expect new touch -d 2000-01-01 build/cmake_pch.hxx.gch
mv ../project ../copy
expect new true
