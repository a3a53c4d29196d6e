# Sourced by ./run, ./test and .ci/run: installs missing packages and sets up the compiler cache.

missing_packages() {
  local debian
  # Only the next Debian has no number yet.
  debian=$(. /etc/os-release && echo "${VERSION_ID:-14}")
  comm -23 <(sed "/# not in Debian $debian\$/d;s/ *#.*//;/^ *\$/d" packages.txt | sort -u) \
    <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u)
}

install_packages() {
  local missing root=()
  missing=$(missing_packages)
  [ -z "$missing" ] && return
  echo "Installing packages:" $missing
  if [ "$(id -u)" -ne 0 ]; then
    root=(sudo)
    sudo true || { echo "Run this as root: apt-get install --no-install-recommends" $missing >&2; return 1; }
  fi
  local apt=("${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600)
  "${apt[@]}" update -qq || true # other programs' sources may be gone
  # shellcheck disable=SC2086
  "${apt[@]}" install -y --no-install-recommends $missing >/dev/null </dev/null # else it waits unseen for a disc
}

# alone COMMAND...: runs what builds once no other script does, since ./run and ./test may start side by side
alone() (
  flock -n 9 || { echo "Waiting for another build" >&2; flock 9; }
  "$@"
) 9<packages.txt

# configure FOLDER [CMAKE OPTIONS]: sets up a build folder once, and anew where it no longer serves
configure() {
  local folder=$1 cache=$1/CMakeCache.txt
  shift
  if [ -f "$cache" ]; then
    [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ] && [ -z "$(spoiled_files "$folder")" ] || rm -r "$folder"
  fi
  [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER_LAUNCHER="$PWD/scripts/compile.sh" "$@"
}

# What a power cut left empty, which ninja takes for done, and headers compiled before the compiler was updated. Only the
# time of its installation tells that: the file itself is as old as its package.
spoiled_files() {
  find -H "$1" -type f \( -empty \( -name '*.[acho]' -o -name '*.cpp' -o -name '*.ninja' -o -perm -u+x \) \
    -o -name '*.gch' ! -newermc /usr/bin/c++ \)
}

# The cache lies at home, which users of containers often lack.
[ -w "${HOME:-/root}/" ] || export HOME=$PWD/.demo
export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_BASEDIR=$PWD # the cache serves every copy of the project, if paths count from its top folder
