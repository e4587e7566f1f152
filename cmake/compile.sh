#!/bin/sh
# Compiles through ccache, so that what one checkout has compiled is there for all others beside it.
# A precompiled header never comes out the same twice; what it was made from stands for it instead, in a .sum.
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
[ -n "$CCACHE_DIR" ] || [ -w "$HOME" ] || export CCACHE_DISABLE=1  # it would have no place
for word; do
  case $word in
    *.gch) output=$word ;;
  esac
done
# The old one would be taken for what the new one is made from. And one of headers that differ in a comment alone
# can't be used: only the preprocessor takes them for the same, so it isn't asked.
[ -z "$output" ] || { rm -f "$output"; export CCACHE_DEPEND=1; }
ccache "$@" || exit
[ -z "$output" ] || sed 's/^[^ ]*://; s/\\$//' "$output.d" | xargs cat | cksum >"$output.sum"
