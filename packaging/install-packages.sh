#!/bin/sh
# Installs what is missing on a Debian machine: the packages of the lists, Node and a sound server
# where there is none. Takes nothing away; quick when everything is there.
#   install-packages.sh LIST…
set -eu
cd "$(dirname "$0")"

wanted=$(grep -hv '^#' "$@")
# Debian 12 has Qt's way to read SVG pictures in another package, which is in the lists.
[ "$(. /etc/os-release && echo "${VERSION_ID:-}")" = 12 ] || wanted="$wanted qt6-svg-plugins"
command -v node >/dev/null || wanted="$wanted nodejs"
command -v npm >/dev/null || wanted="$wanted npm"
if ! command -v pulseaudio && ! command -v pipewire-pulse; then
  # PulseAudio cannot stand beside this part of PipeWire, which does the same with these two.
  if dpkg -s pipewire-alsa; then server="pipewire-pulse wireplumber"; else server=pulseaudio; fi
  wanted="$wanted $server"
fi >/dev/null 2>&1

# shellcheck disable=SC2086  # one word a package
installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $wanted 2>/dev/null |
  sed -n 's/ installed$//p')
missing=$(printf '%s\n' $wanted | grep -vxF "$installed" || true)
[ -n "$missing" ] || exit 0

echo "Installing" $missing
./apt.sh update || true  # one source may be gone, and the packages there all the same
# shellcheck disable=SC2086  # one word a package
./apt.sh install $missing
