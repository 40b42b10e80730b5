#!/bin/bash
# The program follows its user: started on another display, it ends on the first one and opens there.
#   displays.sh PROGRAM
set -euo pipefail
number=$(mktemp -u)
trap 'rm -f "$number"; kill $(jobs -p)' EXIT

# The search fails when a window goes while it is looked at, as some do at a start.
appears() {
  until xdotool search --sync --onlyvisible --name '^Palvora' >/dev/null 2>&1; do sleep 0.1; done
}

"$1" &
first=$!
appears
mkfifo "$number"
Xvfb -displayfd 3 -screen 0 1600x1000x24 -nolisten tcp 3>"$number" 2>/dev/null &
read -r other <"$number"

# The same display by other names, none, and one that has ended.
for name in "$DISPLAY.0" "unix$DISPLAY" "" :987; do
  DISPLAY=$name "$1"
  kill -0 $first
done

export DISPLAY=:$other
"$1" &
second=$!
wait $first
appears
kill $second
wait $second
