#!/bin/sh
# Builds a preset: packaging/build.sh release|debug [target…]
set -eu
cd "$(dirname "$0")/.."
preset=$1
shift

# Work trees in other folders share what the compiler cache knows.
export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

log=build/$preset-configure.log
mkdir -p build
cmake --preset "$preset" >"$log" 2>&1 || { cat "$log"; exit 1; }
cmake --build --preset "$preset" ${1:+--target "$@"}
