#!/bin/sh
# apt-get for scripts: asks nothing, takes nothing away, and is root by itself.
#   apt.sh install PACKAGE…
set -eu
if [ "$(id -u)" = 0 ]; then as=; else as=sudo; fi
$as env DEBIAN_FRONTEND=noninteractive apt-get -qy --no-install-recommends --no-remove \
  -o Dpkg::Use-Pty=0 -o Dpkg::Options::=--force-unsafe-io "$@" </dev/null
