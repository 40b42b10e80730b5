#!/bin/sh
# Installs what is missing on a Debian machine: the packages of debian-packages.txt, and Node when
# there is none. Asks nothing; quick when everything is there.
set -eu
cd "$(dirname "$0")"

wanted=$(grep -v '^#' debian-packages.txt)
command -v node >/dev/null || wanted="$wanted nodejs"
command -v npm >/dev/null || wanted="$wanted npm"

# shellcheck disable=SC2086  # one word a package
installed=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $wanted 2>/dev/null |
  sed -n 's/ installed$//p')
missing=$(printf '%s\n' $wanted | grep -vxF "$installed" || true)
[ -n "$missing" ] || exit 0

as_root() {
  if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}
echo "Installing" $missing
as_root apt-get -q update
# shellcheck disable=SC2086  # one word a package
as_root env DEBIAN_FRONTEND=noninteractive apt-get -qy install --no-install-recommends \
  -o Dpkg::Use-Pty=0 -o Dpkg::Options::=--force-unsafe-io $missing </dev/null
