#!/bin/bash
# Runs a command in a Wayland session of its own, without a screen or a graphics card: a compositor,
# PipeWire and the portal through which programs record the screen. Ends all of it afterwards.
#   session.sh COMMAND [ARGUMENT…]
# PORTAL says how the portal answers: choose (the default; nobody is asked), cancel, silent, none.
# The command finds the process that records the screen in PORTAL_BACKEND.
set -eu

if [ -z "${SESSION_FOLDER:-}" ]; then
  SESSION_FOLDER=$(mktemp -d)
  trap 'rm -rf "$SESSION_FOLDER"' EXIT
  export SESSION_FOLDER XDG_RUNTIME_DIR=$SESSION_FOLDER/run XDG_CONFIG_HOME=$SESSION_FOLDER/config
  export XDG_DATA_HOME=$SESSION_FOLDER/data XDG_CURRENT_DESKTOP=sway
  unset DISPLAY WAYLAND_DISPLAY DBUS_SESSION_BUS_ADDRESS
  # GNOME's file service would mount a folder in this one, which then could not be removed.
  export GIO_USE_VFS=local
  services=$XDG_RUNTIME_DIR/dbus-1/services
  umask 022  # newer buses read nothing where the group may write
  mkdir -p -m 700 "$XDG_RUNTIME_DIR" "$services" "$XDG_CONFIG_HOME/xdg-desktop-portal-wlr"
  # The bus would start these by itself; nothing here needs them.
  unwanted="impl.portal.Secret secrets"
  [ "${PORTAL:-}" != none ] || unwanted="$unwanted portal.Desktop"
  for name in $unwanted; do
    printf '[D-BUS Service]\nName=org.freedesktop.%s\nExec=/bin/false\n' "$name" >"$services/org.freedesktop.$name.service"
  done
  status=0
  dbus-run-session -- "$0" "$@" || status=$?
  exit $status
fi

running=()
finish() {
  for ((i = ${#running[@]} - 1; i >= 0; --i)); do kill "${running[i]}" 2>/dev/null || true; done
  wait
}
trap finish EXIT

start() {
  "$@" >>"$SESSION_FOLDER/log" 2>&1 &
  running+=($!)
}
await() {
  for _ in {1..200}; do
    if "$@" >/dev/null 2>&1; then return; fi
    sleep 0.05
  done
  echo "session.sh: gave up waiting for: $*" >&2
  tail -n 30 "$SESSION_FOLDER/log" >&2
  exit 70
}
is_on_bus() {
  dbus-send --session --print-reply --dest=org.freedesktop.DBus / \
    org.freedesktop.DBus.GetNameOwner "string:org.freedesktop.$1"
}

start pipewire
await test -S "$XDG_RUNTIME_DIR/pipewire-0"
start wireplumber

# The compositor refuses to run as root.
rooms=$SESSION_FOLDER/compositor
mkdir -m 700 "$rooms"
as=()
if [ "$(id -u)" = 0 ]; then
  chmod 711 "$SESSION_FOLDER" "$XDG_CONFIG_HOME"
  chown nobody "$rooms"
  as=(setpriv --reuid=nobody --regid=nogroup --clear-groups)
fi
cat >"$XDG_CONFIG_HOME/screen.conf" <<END
output HEADLESS-1 resolution 1280x720 position 0 0 bg #204060 solid_color
xwayland disable
END
start env XDG_RUNTIME_DIR="$rooms" HOME="$rooms" WLR_BACKENDS=headless WLR_RENDERER=pixman \
  WLR_LIBINPUT_NO_DEVICES=1 "${as[@]}" sway -c "$XDG_CONFIG_HOME/screen.conf"
has_screen() { compgen -G "$rooms/wayland-?"; }
await has_screen
WAYLAND_DISPLAY=$(compgen -G "$rooms/wayland-?")
export WAYLAND_DISPLAY
dbus-update-activation-environment WAYLAND_DISPLAY

if [ "${PORTAL:-choose}" != none ]; then
  case "${PORTAL:-choose}" in
    choose) chooser='chooser_type=none\noutput_name=HEADLESS-1' ;;
    cancel) chooser='chooser_type=simple\nchooser_cmd=true' ;;
    silent) chooser='chooser_type=simple\nchooser_cmd=sleep 30' ;;
  esac
  printf "[screencast]\nmax_fps=30\n$chooser\n" >"$XDG_CONFIG_HOME/xdg-desktop-portal-wlr/config"
  start env LD_PRELOAD="$SHARED_MEMORY_ONLY" /usr/libexec/xdg-desktop-portal-wlr
  export PORTAL_BACKEND=$!
  await is_on_bus impl.portal.desktop.wlr
  # Newer portals want this one. It mounts a folder, and has taken that away when it ends.
  start /usr/libexec/xdg-document-portal
  documents=$!
  has_tried() { is_on_bus portal.Documents || ! kill -0 $documents; }
  await has_tried
  start /usr/libexec/xdg-desktop-portal
  await is_on_bus portal.Desktop
fi

status=0
"$@" || status=$?
exit $status
