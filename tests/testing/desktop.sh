#!/bin/bash
# Runs a command on a desktop of its own and ends all of it afterwards: a virtual screen in DISPLAY,
# a session bus with an accessibility bus, and folders without anybody's settings.
#   desktop.sh COMMAND [ARGUMENT…]
# With SCREEN_READER=1 the desktop says that somebody uses one.
set -eu

folder=$(mktemp -d)
screen=
finish() {
  [ -z "$screen" ] || kill "$screen" 2>/dev/null || true
  wait
  rm -rf "$folder"
}
trap finish EXIT
trap 'exit 130' INT TERM

export HOME=$folder XDG_RUNTIME_DIR=$folder/run XDG_CONFIG_HOME=$folder/config
export XDG_DATA_HOME=$folder/data XDG_CACHE_HOME=$folder/cache
unset WAYLAND_DISPLAY DBUS_SESSION_BUS_ADDRESS AT_SPI_BUS_ADDRESS
# GNOME's file service would mount a folder in this one, which then could not be removed.
export GIO_USE_VFS=local
services=$XDG_RUNTIME_DIR/dbus-1/services
umask 022  # newer buses read nothing where the group may write
mkdir -p -m 700 "$XDG_RUNTIME_DIR" "$services"
# The bus would start these by itself, and a locked keyring would ask for a password.
for name in secrets portal.Desktop portal.Documents; do
  printf '[D-BUS Service]\nName=org.freedesktop.%s\nExec=/bin/false\n' "$name" \
    >"$services/org.freedesktop.$name.service"
done

mkfifo "$folder/number"
Xvfb -displayfd 3 -screen 0 1600x1000x24 -nolisten tcp 3>"$folder/number" 2>"$folder/screen" &
screen=$!
read -r number <"$folder/number" || { cat "$folder/screen" >&2; exit 70; }
export DISPLAY=:$number

status=0
export SCREEN_READER=${SCREEN_READER:-0}
# shellcheck disable=SC2016  # for the shell inside
dbus-run-session -- sh -c '
  [ "$SCREEN_READER" = 0 ] || dbus-send --session --print-reply --dest=org.a11y.Bus /org/a11y/bus \
    org.freedesktop.DBus.Properties.Set \
    string:org.a11y.Status string:IsEnabled variant:boolean:true >/dev/null
  exec "$@"' - "$@" || status=$?
exit $status
