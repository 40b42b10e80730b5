"""Renders the pictures: blender -b --python render.py -- <folder> [name ...]

Options in the environment: WIDTH (1280), SAMPLES (48), THREADS (4).
"""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import studio  # noqa: E402
from rooms import SCENES  # noqa: E402

folder, *names = sys.argv[sys.argv.index("--") + 1:]
width = int(os.environ.get("WIDTH", 1280))
for name in names or SCENES:
    exposure = SCENES[name]()
    studio.finish(os.path.join(os.path.abspath(folder), name + ".png"), width, width * 9 // 16,
                  int(os.environ.get("SAMPLES", 48)), int(os.environ.get("THREADS", 4)), exposure)
