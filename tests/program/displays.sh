#!/bin/bash
# The program follows its user: started on another display, it ends on the first one and opens there.
#   displays.sh PROGRAM
set -euo pipefail
number=$(mktemp -u)
trap 'rm -f "$number"; kill $(jobs -p)' EXIT
link=mondara://join/5550000000000001

# The search fails when a window goes while it is looked at, as some do at a start.
appears() {
  until xdotool search --sync --onlyvisible --name '^Palvora' >/dev/null 2>&1; do sleep 0.1; done
}
# Comes back when the display has heard of it.
press_key() { xdotool key Shift_L getmouselocation >/dev/null; }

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

# A service that opens a link for the user of the first display may name the other one.
press_key
DISPLAY=:$other "$1" $link
kill -0 $first

here=$DISPLAY
export DISPLAY=:$other
"$1" &
second=$!
wait $first
appears

# This time without OpenGL, as after a driver's update.
export DISPLAY=$here
press_key
QT_XCB_GL_INTEGRATION=none "$1" $link &
third=$!
wait $second
appears
# Other accounts can read this, and links hold passcodes.
if grep -qa $link /proc/$third/cmdline; then exit 1; fi
# GLib looks for libraries in this one, too, where others may have put them.
test "$(readlink /proc/$third/cwd)" = /
kill $third
wait $third
