#!/usr/bin/env bash
# Starts the program without a screen, waits for the login dialog and saves a picture of it: smoke.sh FILE.png
set -euo pipefail
cd "$(dirname "$0")/.."
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
XDG_DATA_HOME=$home/data XDG_CONFIG_HOME=$home/config QT_QPA_PLATFORM=offscreen QT_QUICK_BACKEND=software \
  timeout 60 build/vardel --picture "$1"
[ -s "$1" ] || { echo "no login dialog appeared" >&2; exit 1; }
echo "saved $1"
