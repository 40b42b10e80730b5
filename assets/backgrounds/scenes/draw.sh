#!/bin/sh
# Draws the backgrounds into the folder above: draw.sh [name ...]
set -e
here=$(cd "$(dirname "$0")" && pwd)
work=$(mktemp -d)
trap 'rm -r "$work"' EXIT
PYTHONDONTWRITEBYTECODE=1 blender -b --python-exit-code 1 --python "$here/render.py" -- "$work" "$@"
for picture in "$work"/*.png; do
  ffmpeg -v error -y -i "$picture" -vf "nlmeans=s=12:p=5:r=11,nlmeans=s=5:p=7:r=15,gblur=sigma=0.7" \
    -frames:v 1 -pix_fmt yuvj444p -q:v 3 "$here/../$(basename "$picture" .png).jpg"
done
