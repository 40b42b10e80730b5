"""Names each file that includes or imports from a folder which its own folder does not link."""
import functools
import pathlib
import re
import sys

source = pathlib.Path(sys.argv[1])

links = {}  # of each target
home = {}  # of each target, its folder
module = {}  # the target of each QML module
for listing in source.rglob("CMakeLists.txt"):
    text = re.sub(r"#.*", "", listing.read_text())
    for call in re.findall(r"(?:palvora_\w+|add_library|add_executable|target_link_libraries)\(([^()]+)\)", text):
        name, *words = re.findall(r"[\w.-]+", call)
        home[name] = listing.parent
        links.setdefault(name, set()).update(words)
        if "URI" in words:
            module[words[words.index("URI") + 1]] = name


@functools.cache
def reached(folder):
    """The folders whose targets those of this folder link, and what these link in turn."""
    found, waiting = set(), [name for name in home if home[name] == folder]
    while waiting:
        name = waiting.pop()
        if name in found or name not in home:
            continue
        found.add(name)
        waiting += links[name]
    return {home[name] for name in found}


def folder_of(file):
    return next(folder for folder in file.parents if (folder / "CMakeLists.txt").exists())


wrong = 0
for file in source.rglob("*.*"):
    if file.suffix in (".h", ".cpp"):
        used = [source / path for path in re.findall(r'^#include "(.+)"', file.read_text(), re.M)]
        used = [folder_of(path) for path in used if path.exists()]
    elif file.suffix == ".qml":
        used = [home[module[uri]] for uri in re.findall(r"^import (Palvora\S+)", file.read_text(), re.M)]
    else:
        continue
    for folder in set(used) - reached(folder_of(file)):
        wrong += 1
        print(f"{file.relative_to(source)} uses {folder.relative_to(source)}, which its folder does not link")
sys.exit(wrong > 0)
