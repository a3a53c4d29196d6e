#!/bin/sh
# Compiles through the compiler cache. Beside each precompiled header it writes a checksum, which the cache then reads
# for every file in place of the header itself: a tenth of a second in place of a half.
for header in "$@"; do
  case "$header" in
    *cmake_pch.hxx.gch) break ;;
    *) header= ;;
  esac
done
[ -z "$header" ] || rm -f "$header" "$header.sum" # else the cache takes the old one for the new one
ccache "$@" || exit
[ -z "$header" ] || sha1sum <"$header" >"$header.sum"
