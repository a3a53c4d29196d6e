#!/bin/sh
# Compiles through the compiler cache. Beside each precompiled header it writes a checksum, which the cache then reads
# for every file in place of the header itself: a tenth of a second in place of a half.
ccache "$@" || exit
case "$*" in
  *"cmake_pch.hxx.gch "*)
    while [ "$1" != -o ]; do shift; done
    sha1sum <"$2" >"$2.sum" ;;
esac
