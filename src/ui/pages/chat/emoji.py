"""Turns the Unicode list of emoji into the picker's: [{"group": "…", "emoji": ["😀", …]}, …]."""
import json
import re
import sys

source, target = sys.argv[1:]
groups = []
for line in open(source, encoding="utf-8"):
    if line.startswith("# group: "):
        groups.append({"group": line[9:].strip(), "emoji": []})
        continue
    found = re.match(r"([0-9A-F ]+); fully-qualified ", line)
    if not found:
        continue
    codes = [int(code, 16) for code in found[1].split()]
    # One form of each is enough to choose from.
    if not any(0x1F3FB <= code <= 0x1F3FF for code in codes):
        groups[-1]["emoji"].append("".join(map(chr, codes)))
with open(target, "w", encoding="utf-8") as out:
    json.dump([group for group in groups if group["emoji"]], out, ensure_ascii=False)
