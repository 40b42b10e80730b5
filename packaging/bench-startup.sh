#!/bin/sh
# Compares Palvora's start and idle processor use with those of an empty Qt Quick window.
# Without a display it starts one of its own.
set -eu
cd "$(dirname "$0")/.."
packaging/build.sh release palvora empty_window startup_benchmark >/dev/null

home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export XDG_DATA_HOME="$home" XDG_CONFIG_HOME="$home" XDG_CACHE_HOME="$home" LANG=C.UTF-8
mkdir -m 700 "$home/run"
bin=build/release/bin
set -- "$bin/startup_benchmark" "$bin/empty_window" "$bin/palvora"
if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; then
  export XDG_RUNTIME_DIR="$home/run"
  set -- xvfb-run -a -s "-screen 0 1600x1000x24" "$@"
fi
"$@"
