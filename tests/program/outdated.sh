#!/bin/bash
# A program that the service takes for too old makes way for the one that is started after it.
#   outdated.sh PROGRAM
set -euo pipefail
trap 'kill $(jobs -p)' EXIT

node --input-type=module -e '
  const service = process.env.API_BASE_URL;
  const post = (address, method, body, headers = {}) =>
    fetch(address, {
      method, body: JSON.stringify(body), headers: { "content-type": "application/json", ...headers },
    }).then(reply => reply.json());
  const { accessToken } = await post(service.replace(/api$/, "test/session"), "POST", { user: "admin" });
  await post(service + "/platform/app-updates", "PUT", { linux: { minSupportedVersion: "999" } },
    { authorization: `Bearer ${accessToken}` });'

"$1" &
first=$!
# Until it has heard of it, it shows its window to whoever starts it again.
while kill -0 $first 2>/dev/null; do
  "$1" &
  second=$!
  wait -n $first $second
done
until xdotool search --onlyvisible --name '^Palvora' >/dev/null 2>&1; do sleep 0.1; done
kill -0 $second
