#!/usr/bin/env python3
"""Packs the artwork named in icons.json into one file for the program.

icons.py <folder of the artwork package> <out.json>
"""
import json
import re
import sys
from pathlib import Path

WEIGHTS = ["thin", "light", "bold", "fill", "duotone"]


def drawing(package, art):
    weight = next((w for w in WEIGHTS if art.endswith(f"-{w}")), "regular")
    svg = (package / "assets" / weight / f"{art}.svg").read_text(encoding="utf-8")
    return re.search(r"<svg[^>]*>(.*)</svg>", svg, re.S)[1].strip()


def sound_level(level):
    """The part of the microphone's capsule that a sound level fills."""
    top = 128 - level * 80
    return f'<path d="M96,{top:g}V128a32,32,0,0,0,64,0V{top:g}Z"/>' if level else ""


def main():
    package, target = Path(sys.argv[1]), Path(sys.argv[2])
    source = json.loads(Path(__file__).with_name("icons.json").read_text(encoding="utf-8"))
    directional = set(source["directional"])
    icons = {}
    entries = {name: name for name in source["plain"]} | source["assets"]
    for name, value in entries.items():
        icon = dict(value) if isinstance(value, dict) else {"art": value}
        art = icon.pop("art")
        icon["svg"] = drawing(package, art) + sound_level(icon.pop("level", 0))
        if art in directional:
            icon["mirror"] = True
        icons[name] = icon
    target.parent.mkdir(parents=True, exist_ok=True)
    target.write_text(json.dumps(icons, separators=(",", ":")), encoding="utf-8")


main()
