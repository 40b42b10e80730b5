#!/bin/sh
# Installs the locked packages of the stand-in service, unless they are there already.
set -eu
cd "$(dirname "$0")/../standin"

for folder in . media; do
  stamp=$folder/node_modules/.installed
  cmp -s "$folder/package-lock.json" "$stamp" && continue
  npm ci --prefix "$folder" --no-audit --no-fund --loglevel=error </dev/null
  cp "$folder/package-lock.json" "$stamp"
done
