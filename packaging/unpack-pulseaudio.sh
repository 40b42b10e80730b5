#!/bin/sh
# Brings the tests' sound server to build/pulseaudio where it is not installed: its package would
# drive out PipeWire, and GNOME with it.
set -eu
cd "$(dirname "$0")"
apt=$PWD/apt.sh
folder=$(dirname "$PWD")/build/pulseaudio
if command -v pulseaudio >/dev/null || "$folder/pulseaudio" --version >/dev/null 2>&1; then exit 0; fi

rm -rf "$folder"
mkdir -p "$folder"
cd "$folder"
"$apt" update || true
apt-get -q download pulseaudio
"$apt" satisfy "$(dpkg-deb -f pulseaudio_*.deb Depends)"
dpkg-deb -x pulseaudio_*.deb .
rm pulseaudio_*.deb

modules=$(echo "$folder"/usr/lib/pulse-*/modules)
core=$(dirname "$(find "$folder" -name 'libpulsecore-*.so')")
cat >start <<END
#!/bin/sh
LD_LIBRARY_PATH="$core:$modules" exec "$folder/usr/bin/pulseaudio" -p "$modules" "\$@"
END
chmod +x start
mv start pulseaudio
