#!/bin/sh
# apt-get for scripts: asks nothing, takes nothing away, and is root by itself.
#   apt.sh install PACKAGE…
set -eu
if [ "$(id -u)" = 0 ]; then as=; else as=sudo; fi

# A new machine may just be updating itself. apt-get alone does not wait for all of these.
patience=600
locks=$(stat -c ':%i ' /var/lib/apt/lists/lock /var/cache/apt/archives/lock \
  /var/lib/dpkg/lock-frontend 2>/dev/null || true)
waited=0
while [ -n "$locks" ] && [ $waited -lt $patience ] && grep -qF "$locks" /proc/locks; do
  [ $waited -gt 0 ] || echo "Waiting until another installation has ended"
  sleep 1
  waited=$((waited + 1))
done

$as env DEBIAN_FRONTEND=noninteractive apt-get -qy --no-install-recommends --no-remove \
  -o DPkg::Lock::Timeout=$patience -o Dpkg::Use-Pty=0 -o Dpkg::Options::=--force-unsafe-io \
  "$@" </dev/null
