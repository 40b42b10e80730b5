#!/bin/sh
# Runs a command whose meeting service is a stand-in of its own: standin/with.sh COMMAND [ARGUMENT…]
set -eu
here=$(dirname "$0")

folder=$(mktemp -d)
mkfifo "$folder/addresses"
node "$here/main.js" --port 0 >"$folder/addresses" &
service=$!
trap 'kill $service 2>/dev/null || true; rm -rf "$folder"' EXIT
trap 'exit 130' INT TERM
read -r addresses <"$folder/addresses"

address() {
  printf '%s' "$addresses" | node -p "JSON.parse(require('fs').readFileSync(0))['$1']"
}
API_BASE_URL=$(address api)
WS_BASE_URL=$(address ws)
LIVEKIT_URL=$(address media)
WEB_APP_BASE_URL=$(address web)
GOOGLE_AUTH_ENDPOINT=$(address google)
export API_BASE_URL WS_BASE_URL LIVEKIT_URL WEB_APP_BASE_URL GOOGLE_AUTH_ENDPOINT

"$@"
