#!/bin/sh
# Runs a compiler, and beside a precompiled header leaves a sum of all that went into it. The header
# itself names the folder it was made in, and is of no use in another; by the sum, the compiler cache
# knows in any folder what was compiled with it.
CCACHE_NAMESPACE=$PWD "$@" || exit
while [ $# -gt 1 ]; do
  case $1 in
    -o) made=$2 ;;
    -MF) used=$2 ;;
  esac
  shift
done
case $made in
  *.pch) sed 's/^[^ ]*: //; s/\\$//' "$used" | xargs cat | sha256sum >"$made.sum" ;;
esac
