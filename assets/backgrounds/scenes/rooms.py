"""The thirteen backgrounds, each a function that sets up its scene and returns the exposure."""
import math
import random

import furniture as f
from studio import ball, begin, box, foliage, glass, leaf, paint, panel_light, bricks, rod, shape, sun, turned, wood
from mathutils import Vector, noise

SCENES = {}


def scene(build):
    SCENES[build.__name__] = build
    return build


def glow_behind(colours, count, low, high, size):
    for _ in range(count):
        colour = random.choice(colours)
        at = (random.uniform(-3.2, 3.2), random.uniform(3.4, 5), random.uniform(low, high))
        ball(at, random.uniform(*size), paint(colour, glow=random.uniform(0.5, 1.6)))


def pane(width, rough, colour, y=2.2, panels=3):
    """Frosted panels in slim frames."""
    each = width / panels
    for i in range(panels):
        x = (i - (panels - 1) / 2) * each
        box((x, y, -0.5), (each - 0.012, 0.02, 3.6), glass(rough, colour, 1.3), 0.002)


@scene
def glass_warm():
    begin(1, (1.0, 0.62, 0.34), 0.35, aperture=5.6)
    box((0, 6, -3), (16, 0.1, 9), paint((0.75, 0.36, 0.16), glow=0.22), 0)
    glow_behind([(1, 0.55, 0.22), (1, 0.72, 0.42), (0.9, 0.36, 0.14)], 9, 0.2, 2.4, (0.25, 0.6))
    f.plant((1.6, 3.1, 0.1), 1.7, 30, (0.10, 0.09, 0.03))
    pane(6, 0.42, (1, 0.9, 0.8))
    panel_light((-2, 0.5, 3), (3, 1), 25, f.WARM, (30, 0, 0))
    return 0.2


@scene
def glass_reeded():
    """Every rib is a lens: it shows a wide piece of the soft colours behind it, turned around."""
    begin(2, aperture=22)
    each, spread = 0.055, 1.1
    pane = paint((0, 0, 0))
    nodes, links = pane.node_tree.nodes, pane.node_tree.links

    def calculate(operation, *values):
        node = nodes.new("ShaderNodeMath")
        node.operation = operation
        for socket, value in zip(node.inputs, values):
            if isinstance(value, (int, float)):
                socket.default_value = value
            else:
                links.new(value, socket)
        return node.outputs["Value"]

    place, split, join, colours, ramp, light, shade = (nodes.new(kind) for kind in (
        "ShaderNodeNewGeometry", "ShaderNodeSeparateXYZ", "ShaderNodeCombineXYZ", "ShaderNodeTexNoise",
        "ShaderNodeValToRGB", "ShaderNodeEmission", "ShaderNodeMixRGB"))
    links.new(place.outputs["Position"], split.inputs["Vector"])
    across = calculate("SUBTRACT", calculate("FRACT", calculate("DIVIDE", split.outputs["X"], each)), 0.5)
    links.new(calculate("SUBTRACT", split.outputs["X"], calculate("MULTIPLY", across, spread)), join.inputs["X"])
    links.new(calculate("MULTIPLY", split.outputs["Z"], 0.55), join.inputs["Z"])
    links.new(join.outputs["Vector"], colours.inputs["Vector"])
    colours.inputs["Scale"].default_value = 0.75
    colours.inputs["Detail"].default_value = 0
    links.new(colours.outputs["Fac"], ramp.inputs["Fac"])
    stops = [(0.28, (0.06, 0.17, 0.19)), (0.42, (0.22, 0.37, 0.37)), (0.52, (0.52, 0.61, 0.58)),
             (0.62, (0.80, 0.78, 0.70)), (0.74, (0.88, 0.68, 0.46))]
    while len(ramp.color_ramp.elements) < len(stops):
        ramp.color_ramp.elements.new(0.5)
    for stop, (position, colour) in zip(ramp.color_ramp.elements, stops):
        stop.position, stop.color = position, (*colour, 1)
    # The ribs are darker where they meet.
    edge = calculate("POWER", calculate("MULTIPLY", calculate("ABSOLUTE", across), 2), 5)
    shade.inputs["Color2"].default_value = (0.1, 0.17, 0.18, 1)
    links.new(calculate("MULTIPLY", edge, 0.4), shade.inputs["Fac"])
    links.new(ramp.outputs["Color"], shade.inputs["Color1"])
    links.new(shade.outputs["Color"], light.inputs["Color"])
    links.new(light.outputs["Emission"], nodes["Material Output"].inputs["Surface"])
    box((0, 2.2, -1), (8, 0.02, 5), pane, 0)
    return 0.1


@scene
def glass_frost():
    begin(3, (0.72, 0.85, 1.0), 0.55, aperture=5.6)
    box((0, 6, -3), (16, 0.1, 9), paint((0.55, 0.70, 0.82), glow=0.4), 0)
    glow_behind([(0.8, 0.92, 1), (0.55, 0.75, 0.95), (0.95, 0.97, 1)], 7, 0.6, 2.6, (0.3, 0.7))
    for x, tall in ((-1.7, 1.9), (1.8, 1.6)):
        f.plant((x * 1.15, 3.05, 0), tall, 34, (0.04, 0.16, 0.12))
    pane(6, 0.36, (0.93, 0.98, 1))
    panel_light((0, 0.2, 3), (3, 1), 15, f.DAYLIGHT, (30, 0, 0))
    return 0.1


@scene
def executive_office():
    begin(4, (0.5, 0.62, 0.85), 1.2)
    walnut = wood((0.16, 0.075, 0.035), "z")
    f.room(7, 4.6, 2.8, wood((0.2, 0.1, 0.05), "y"), paint((0.42, 0.38, 0.33)), side="open")
    for i in range(9):
        box((-3.2 + i * 0.8, 4.5, 0), (0.78, 0.05, 2.75), walnut, 0.012)

    def things(a, b, y, z, tall):
        if random.random() < 0.6:
            f.books(a, b, y, z, tall * 0.8, full=0.9)
        elif random.random() < 0.6:
            f.vase(((a + b) / 2, y, z), tall * 0.6, random.choice([(0.5, 0.36, 0.2), (0.1, 0.16, 0.2)]))

    f.shelf_wall(0.75, 3.2, 4.3, walnut, 5, 3, 2.5, things)
    for level in range(5):
        panel_light((1.97, 4.2, 0.56 + level * 0.48), (2.3, 0.05), 3.2, f.WARM)
    box((-1.2, 4.2, 0), (2.2, 0.45, 0.75), walnut, 0.01)
    f.table_lamp((-2.0, 4.15, 0.75), 0.5, 10)
    f.picture((-1.1, 4.45, 1.25), (1.2, 0.85), [(0.1, 0.16, 0.2), (0.3, 0.36, 0.36), (0.62, 0.5, 0.34)])
    f.vase((-0.45, 4.15, 0.75), 0.28, (0.1, 0.14, 0.15))
    f.window_wall(3.0, -3.5, -3.45, 0, 2.8, paint((0.1, 0.1, 0.1)), 1, 1)
    f.plant((-2.85, 3.9, 0), 1.6)
    panel_light((-3.6, 2, 1.7), (3.5, 2.2), 110, f.DAYLIGHT, (0, -90, 0))
    panel_light((0, 2, 2.75), (3, 1.5), 35, (1, 0.85, 0.68))
    return 0.35


@scene
def conference_room():
    begin(5, (0.6, 0.76, 1.0), 1.6)
    f.room(8, 6.2, 2.9, paint((0.24, 0.25, 0.27), 0.9), paint((0.72, 0.72, 0.7)), back="open")
    f.window_wall(6.1, -4, 4, 0.05, 2.85, paint((0.12, 0.13, 0.14), 0.4), 6, 1)
    f.skyline(6.5)
    box((0, 4.1, 0.7), (2.0, 3.0, 0.05), wood((0.42, 0.26, 0.14), "y", 0.3), 0.012)
    box((0, 4.1, 0), (0.7, 1.8, 0.7), paint((0.08, 0.08, 0.09)), 0.01)
    for side in (-1, 1):
        for i in range(4):
            f.office_chair((side * 1.35, 3.0 + i * 0.78, 0), (0.1, 0.14, 0.18), -90 * side)
    for y in (3.2, 4.1, 5.0):
        f.pendant((0, y, 2.9), 0.75, 10, (0.08, 0.08, 0.08))
    box((3.93, 4.2, 1.0), (0.05, 1.9, 1.08), paint((0.03, 0.04, 0.05), 0.2), 0.01)
    f.plant((-3.3, 5.5, 0), 1.7)
    f.plant((3.3, 5.6, 0), 1.5)
    panel_light((0, 6.0, 1.6), (7.5, 2.5), 130, f.DAYLIGHT, (-90, 0, 0))
    panel_light((0, 2, 2.85), (4, 3), 40, (1, 0.95, 0.88))
    return 0.0


@scene
def tech_office():
    begin(6, (0.3, 0.45, 0.75), 0.5)
    f.room(8, 5.6, 3.0, paint((0.3, 0.31, 0.33), 0.35), paint((0.3, 0.33, 0.37)),
           paint((0.17, 0.21, 0.26), 0.8, grain=0.12, grain_size=1.4), ceiling=paint((0.08, 0.09, 0.1)))
    for i, colour in enumerate([(0.25, 0.6, 1.0), (0.3, 0.85, 0.9)]):
        z = 2.1 + i * 0.32
        box((-0.4 + i * 0.9, 5.48, z), (4.6, 0.03, 0.025), paint(colour, glow=7), 0)
        panel_light((-0.4 + i * 0.9, 5.3, z), (4.6, 0.05), 16, colour, (60, 0, 0))
    white, steel = paint((0.75, 0.76, 0.78), 0.35), paint((0.1, 0.1, 0.11), 0.4, 0.6)
    for x, y in ((-2.2, 4.6), (0.2, 4.8), (2.5, 4.6)):
        f.desk((x, y, 0), (1.9, 0.8), white, steel)
        for dx in (-0.36, 0.36):
            f.monitor((x + dx, y + 0.15, 0.74), 0.62, (0.02, 0.07, 0.13), 1.2)
        f.office_chair((x, y - 0.75, 0), (0.09, 0.1, 0.12), 180)
    for x in (-2.6, 0, 2.6):
        box((x, 3.9, 2.72), (0.1, 2.6, 0.06), paint((0.9, 0.95, 1), glow=5), 0)
        panel_light((x, 3.9, 2.7), (0.3, 2.6), 24, f.DAYLIGHT)
        rod((x, 3.0, 2.75), (x, 3.0, 3.0), 0.005, steel)
    f.plant((-3.5, 5.1, 0), 1.6)
    f.plant((1.4, 5.25, 0), 1.1)
    for x in (-3.0, 3.2):
        rod((x, 1, 2.9), (x, 5.5, 2.9), 0.07, paint((0.2, 0.21, 0.23), 0.4, 0.7))
    return 0.35


@scene
def home_office():
    begin(7, (0.75, 0.86, 1.0), 1.0)
    oak = wood((0.55, 0.36, 0.2), "x")
    f.room(6, 3.9, 2.7, wood((0.5, 0.34, 0.2), "y"), paint((0.78, 0.76, 0.71)), paint((0.56, 0.61, 0.55)))
    f.desk((0.9, 3.45, 0), (1.8, 0.7), oak, paint((0.85, 0.84, 0.82)))
    f.monitor((0.9, 3.6, 0.74), 0.6, (0.35, 0.42, 0.45), 0.5)
    f.table_lamp((1.6, 3.55, 0.74), 0.45, 7, (0.8, 0.77, 0.7))
    f.vase((0.22, 3.5, 0.74), 0.2, (0.75, 0.45, 0.32))
    f.office_chair((0.75, 2.85, 0), (0.65, 0.62, 0.57), 180)
    for z, left, right in ((1.62, 0.0, 1.9), (2.02, 0.35, 1.9)):
        box(((left + right) / 2, 3.74, z), (right - left, 0.22, 0.03), oak)
        f.books(left + 0.08, left + 0.85, 3.73, z + 0.03, 0.26, f.BOOK_COLOURS + [(0.8, 0.78, 0.72)] * 4)
        f.vase((right - 0.25, 3.73, z + 0.03), 0.18, (0.85, 0.83, 0.78))
    f.plant((1.35, 3.72, 1.65), 0.34, 16)
    f.picture((-1.15, 3.83, 1.35), (0.6, 0.8), [(0.75, 0.5, 0.36), (0.85, 0.7, 0.52)], (0.6, 0.42, 0.25))
    f.picture((-0.45, 3.83, 1.5), (0.42, 0.55), [(0.3, 0.42, 0.38)], (0.6, 0.42, 0.25))
    box((-1.0, 3.62, 0), (1.5, 0.42, 0.62), paint((0.82, 0.8, 0.76)), 0.01)
    f.books(-1.6, -1.15, 3.6, 0.62, 0.25)
    f.plant((-0.5, 3.6, 0.62), 0.5, 20)
    f.plant((-2.45, 3.35, 0), 1.7, 32)
    f.curtain(3.6, 2.25, 2.9, 2.6, paint((0.85, 0.83, 0.78), 0.9), 5)
    panel_light((-2.9, 1.6, 1.6), (2.4, 1.8), 95, f.DAYLIGHT, (0, -90, 0))
    panel_light((0, 1, 2.65), (2, 2), 22, (1, 0.9, 0.78))
    return 0.25


@scene
def library():
    begin(8, (0.6, 0.55, 0.5), 0.2, aperture=1.4)
    oak = wood((0.2, 0.095, 0.04), "z")
    f.room(7, 4.4, 3.1, wood((0.22, 0.11, 0.05), "y"), oak)

    leather = [(0.20, 0.07, 0.05), (0.10, 0.12, 0.13), (0.10, 0.13, 0.09), (0.30, 0.20, 0.11),
               (0.36, 0.29, 0.20), (0.13, 0.075, 0.05), (0.24, 0.12, 0.06)]

    def row(a, b, y, z, tall):
        f.books(a, b, y, z, tall * 0.92, leather, full=0.97)

    f.shelf_wall(-3.3, 3.3, 4.2, oak, 7, 6, 2.95, row)
    for x in (-2.2, 0, 2.2):
        panel_light((x, 3.3, 3.0), (1.6, 0.2), 34, f.WARM, (28, 0, 0))
    metal = paint((0.5, 0.33, 0.13), 0.3, 0.9)
    rod((-3.3, 3.95, 2.45), (3.3, 3.95, 2.45), 0.014, metal)
    for side in (-0.2, 0.2):
        rod((1.75 + side, 3.35, 0), (1.75 + side, 3.95, 2.5), 0.022, oak)
    for i in range(1, 9):
        t = i / 9
        rod((1.55, 3.35 + 0.6 * t, 2.5 * t), (1.95, 3.35 + 0.6 * t, 2.5 * t), 0.014, oak)
    green = paint((0.04, 0.11, 0.08), 0.5)
    box((-1.75, 3.1, 0.16), (0.8, 0.75, 0.28), green, 0.08)
    box((-1.75, 3.45, 0.2), (0.8, 0.2, 0.85), green, 0.08)
    for side in (-1, 1):
        box((-1.75 + side * 0.42, 3.12, 0.16), (0.16, 0.75, 0.48), green, 0.06)
    f.floor_lamp((-2.65, 3.5, 0), 1.55, 30)
    panel_light((0, 0.5, 2.9), (3, 2), 24, (1, 0.8, 0.6))
    return 0.55


@scene
def urban_loft():
    begin(9, (0.62, 0.76, 1.0), 1.6)
    wall = bricks((0.46, 0.17, 0.1), (0.42, 0.38, 0.34))
    black = paint((0.025, 0.025, 0.028), 0.4, 0.5)
    f.room(8, 5.2, 3.4, wood((0.3, 0.18, 0.1), "y"), paint((0.6, 0.58, 0.55)), back="open",
           ceiling=paint((0.3, 0.29, 0.28)))
    box((2.4, 5.2, 0), (3.2, 0.2, 3.4), wall, 0)
    box((-1.6, 5.2, 0), (4.8, 0.2, 0.65), wall, 0)
    box((-1.6, 5.2, 3.1), (4.8, 0.2, 0.3), wall, 0)
    f.window_wall(5.12, -4, 0.8, 0.65, 3.1, black, 6, 4, 0.035)
    f.skyline(6)
    f.sofa((-0.7, 4.2, 0), 2.3, paint((0.28, 0.12, 0.05), 0.4), [(0.65, 0.6, 0.5), (0.12, 0.2, 0.24)])
    f.picture((2.25, 5.06, 1.3), (1.1, 1.3), [(0.08, 0.09, 0.1), (0.75, 0.42, 0.15)], (0.03, 0.03, 0.03))
    f.floor_lamp((1.0, 4.6, 0), 1.7, 28)
    for x, drop in ((-1.9, 0.9), (-0.9, 1.15), (0.1, 0.95)):
        f.pendant((x, 3.9, 3.4), drop, 5)
    box((2.5, 4.75, 0), (1.6, 0.4, 0.55), wood((0.24, 0.13, 0.07)), 0.01)
    f.books(1.85, 2.35, 4.72, 0.55, 0.26)
    f.plant((3.0, 4.7, 0.55), 0.6, 22)
    f.plant((-3.2, 4.5, 0), 1.9, 36)
    rod((-4, 4.9, 3.2), (4, 4.9, 3.2), 0.07, black)
    panel_light((-1.6, 5.0, 1.9), (4.6, 2.3), 120, f.DAYLIGHT, (-90, 0, 0))
    panel_light((1, 1, 3.3), (4, 2), 65, (1, 0.88, 0.74))
    return 0.25


@scene
def living_room():
    begin(10, (0.75, 0.86, 1.0), 1.0)
    f.room(7, 4.7, 2.7, wood((0.46, 0.3, 0.17), "y"), paint((0.8, 0.77, 0.71)), paint((0.74, 0.69, 0.61)))
    f.sofa((0, 4.0, 0), 2.5, paint((0.58, 0.56, 0.52), 0.95), [(0.66, 0.36, 0.2), (0.3, 0.38, 0.34),
                                                                (0.8, 0.74, 0.62)])
    f.picture((-0.62, 4.62, 1.35), (0.85, 0.85), [(0.72, 0.48, 0.32), (0.84, 0.68, 0.5), (0.5, 0.56, 0.5)],
              (0.5, 0.34, 0.2))
    f.picture((0.45, 4.62, 1.35), (0.85, 0.85), [(0.3, 0.4, 0.38), (0.7, 0.68, 0.58)], (0.5, 0.34, 0.2))
    f.floor_lamp((1.75, 4.2, 0), 1.6, 26)
    f.plant((-1.95, 4.15, 0), 1.5, 32)
    box((0, 2.9, 0.0), (2.9, 1.7, 0.012), paint((0.72, 0.66, 0.56), 1), 0.004)
    turned((0.1, 2.95, 0), [(0.05, 0), (0.05, 0.38), (0.48, 0.38), (0.48, 0.42), (0.001, 0.42)],
           wood((0.4, 0.24, 0.12)))
    f.curtain(4.5, -3.45, -2.5, 2.6, paint((0.86, 0.83, 0.77), 0.95), 7)
    f.curtain(4.5, 2.6, 3.45, 2.6, paint((0.86, 0.83, 0.77), 0.95), 6)
    panel_light((-3.4, 1.8, 1.6), (3, 2), 120, f.DAYLIGHT, (0, -90, 0))
    panel_light((0, 1.5, 2.65), (3, 2), 28, (1, 0.88, 0.74))
    return 0.15


@scene
def beach_house():
    begin(11, (0.36, 0.62, 1.0), 1.0)
    white = paint((0.86, 0.87, 0.86), 0.6)
    f.room(7.4, 4.6, 2.9, wood((0.62, 0.5, 0.38), "y"), white, back="open", ceiling=white)
    for x, wide in ((-3.2, 1.0), (3.2, 1.0)):
        box((x, 4.6, 0), (wide, 0.12, 2.9), white, 0)
    box((0, 4.6, 2.45), (5.4, 0.12, 0.45), white, 0)
    f.window_wall(4.6, -2.7, 2.7, 0, 2.45, white, 3, 1, 0.07)
    for i in range(9):
        box((0, 0.4 + i * 0.55, 2.76), (7.4, 0.09, 0.13), white, 0.006)
    box((0, 6.0, -0.12), (8, 2.6, 0.1), wood((0.55, 0.45, 0.35), "x"), 0)
    box((0, 22, -1.6), (90, 26, 0.4), paint((0.85, 0.74, 0.56), 0.95, grain=0.08, grain_size=0.6), 0)
    box((0, 435, -1.8), (2400, 800, 0.4), paint((0.02, 0.24, 0.32), 0.25, grain=0.2, grain_size=0.05), 0)
    box((0, 34.5, -1.36), (90, 0.9, 0.02), paint((0.95, 0.97, 0.97)), 0)
    for x, y, tall in ((-5.2, 12, 4.2), (4.9, 15, 5.0)):
        rod((x, y, -1.3), (x + 0.5, y, tall - 1.4), 0.13, paint((0.3, 0.22, 0.15)))
        f.palm((x + 0.5, y, tall - 1.4), 2.4, 13)
    f.curtain(4.45, -2.75, -2.25, 2.4, paint((0.93, 0.93, 0.9), 0.9), 4)
    f.curtain(4.45, 2.25, 2.75, 2.4, paint((0.93, 0.93, 0.9), 0.9), 4)
    f.sofa((-1.7, 3.7, 0), 1.8, paint((0.84, 0.83, 0.79), 0.95), [(0.15, 0.4, 0.5), (0.7, 0.8, 0.8)])
    f.plant((2.9, 3.9, 0), 1.5, 28, pot=(0.6, 0.45, 0.3))
    sun(50, 25, 3.2, softness=4)
    panel_light((0, 4.4, 1.5), (5.2, 2.2), 90, f.DAYLIGHT, (-90, 0, 0))
    panel_light((0, 1, 2.7), (4, 2), 60, (1, 0.95, 0.88))
    return 0.0


@scene
def tropical_garden():
    begin(12, (0.72, 0.88, 1.0), 1.3, aperture=2.0, lens=32)
    box((0, 10, -0.1), (40, 30, 0.1), paint((0.09, 0.13, 0.04), 1, grain=0.5, grain_size=1.5), 0)
    for i in range(16):
        box((0.35 * math.sin(i * 0.6), 1.2 + i * 0.72, 0), (1.0, 0.55, 0.03), paint((0.42, 0.4, 0.36), 0.9),
            0.02, (0, 0, random.uniform(-6, 6)))
    greens = [(0.05, 0.2, 0.035), (0.1, 0.27, 0.05), (0.03, 0.13, 0.045), (0.16, 0.3, 0.05)]
    for _ in range(34):
        y = random.uniform(3.2, 11)
        x = random.choice([-1, 1]) * random.uniform(0.9, 1.1 + y * 0.55)
        green = random.choice(greens)
        if random.random() < 0.45:
            f.palm((x, y, random.uniform(0, 0.9)), random.uniform(1.1, 1.9), 9, green)
            continue
        for i in range(random.randint(12, 22)):
            leaf((x, y, 0.05 + random.uniform(0, 0.9)), random.uniform(0.6, 1.3), random.uniform(0.18, 0.42),
                 i * 137.5, random.uniform(25, 80), random.uniform(40, 110),
                 paint([c * random.uniform(0.6, 1.5) for c in green], 0.35))
    for _ in range(26):
        y = random.uniform(3.4, 8)
        x = random.choice([-1, 1]) * random.uniform(0.9, 3.2)
        ball((x, y, random.uniform(0.5, 1.7)), random.uniform(0.025, 0.06),
             paint(random.choice([(0.9, 0.2, 0.16), (0.95, 0.5, 0.12), (0.9, 0.3, 0.45)]), 0.5))
    for i in range(60):
        y = random.uniform(9, 17)
        crown = random.uniform(1.1, 2.2)
        at = (random.uniform(-1, 1) * y * 0.85, y, random.uniform(0.4, 1.6 + (y - 9) * 0.45))
        green = [c * random.uniform(0.5, 1.4) for c in random.choice(greens)]
        foliage(at, crown, 900, 0.34, paint(green, 0.5))
    for x, y, tall in ((-4.6, 9.5, 3.4), (3.9, 10.5, 3.9), (-1.6, 13, 4.3), (6.4, 9, 2.8)):
        rod((x, y, 0), (x + 0.3, y, tall), 0.12, paint((0.2, 0.15, 0.1)))
        f.palm((x + 0.3, y, tall), 2.1, 13, (0.06, 0.19, 0.04))
    sun(48, -35, 4.2, softness=3)
    return 0.1


def ridge(y, left, right, deep, tall, seed, material, jag=1.0, steps=150):
    """A mountain range: height from several octaves of noise, highest along its middle."""
    rows = 60
    vertices, faces = [], []
    for j in range(rows + 1):
        for i in range(steps + 1):
            u, v = i / steps, j / rows
            x, d = left + (right - left) * u, deep * v
            point = Vector((x / tall * 0.9 + seed, d / tall * 0.9, seed))
            rough = noise.ridged_multi_fractal(point, 0.95, 2.1, 7, 1.0, 2.0, noise_basis="PERLIN_ORIGINAL")
            lift = math.sin(math.pi * v) ** 1.1 * min(1, 5 * u * (1 - u)) ** 1.5
            vertices.append((x, y + d, tall * lift * (0.25 + 0.36 * jag * rough) - 0.5))
            if i and j:
                a = j * (steps + 1) + i
                faces.append((a - 1 - steps - 1, a - steps - 1, a, a - 1))
    shape(vertices, faces, material, smooth=True)


def snowy_rock(snow_line, soft, rock, haze, fade):
    """Rock below, snow above a height, and the blue of the air between."""
    material = paint(rock, 0.95)
    nodes, links = material.node_tree.nodes, material.node_tree.links
    place = nodes.new("ShaderNodeNewGeometry")
    split = nodes.new("ShaderNodeSeparateXYZ")
    speckle = nodes.new("ShaderNodeTexNoise")
    speckle.inputs["Scale"].default_value = 0.06
    speckle.inputs["Detail"].default_value = 8
    height = nodes.new("ShaderNodeMath")
    height.operation = "MULTIPLY_ADD"
    height.inputs[1].default_value = soft * 4
    level = nodes.new("ShaderNodeMapRange")
    level.inputs["From Min"].default_value = snow_line + soft * 2 - soft / 2
    level.inputs["From Max"].default_value = snow_line + soft * 2 + soft / 2
    mix = nodes.new("ShaderNodeMixRGB")
    air = nodes.new("ShaderNodeMixRGB")
    mix.inputs["Color1"].default_value = (*rock, 1)
    mix.inputs["Color2"].default_value = (0.9, 0.93, 0.97, 1)
    air.inputs["Fac"].default_value = fade
    air.inputs["Color2"].default_value = (*haze, 1)
    links.new(place.outputs["Position"], split.inputs["Vector"])
    links.new(place.outputs["Position"], speckle.inputs["Vector"])
    links.new(speckle.outputs["Fac"], height.inputs[0])
    links.new(split.outputs["Z"], height.inputs[2])
    links.new(height.outputs["Value"], level.inputs["Value"])
    links.new(level.outputs["Result"], mix.inputs["Fac"])
    links.new(mix.outputs["Color"], air.inputs["Color1"])
    links.new(air.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    return material


@scene
def mountain_lake():
    begin(13, (0.42, 0.64, 1.0), 1.1, eye=3.2, aperture=11, lens=32, tilt=2)
    haze = (0.42, 0.55, 0.72)
    ridge(800, -1500, 1500, 800, 620, 4.2, snowy_rock(190, 50, (0.13, 0.14, 0.16), haze, 0.22))
    ridge(520, -1100, 60, 420, 260, 9.1, snowy_rock(190, 30, (0.05, 0.08, 0.05), haze, 0.1), 0.8)
    ridge(540, 20, 1100, 420, 240, 2.7, snowy_rock(190, 30, (0.05, 0.08, 0.05), haze, 0.12), 0.8)
    water = paint((0.02, 0.09, 0.12), 0.09)
    box((0, 700, -0.4), (3000, 1500, 0.4), water, 0)
    nodes, links = water.node_tree.nodes, water.node_tree.links
    ripple, bump, place = (nodes.new(kind) for kind in ("ShaderNodeTexNoise", "ShaderNodeBump",
                                                        "ShaderNodeNewGeometry"))
    ripple.inputs["Scale"].default_value = 0.35
    bump.inputs["Strength"].default_value = 0.05
    links.new(place.outputs["Position"], ripple.inputs["Vector"])
    links.new(ripple.outputs["Fac"], bump.inputs["Height"])
    links.new(bump.outputs["Normal"], nodes["Principled BSDF"].inputs["Normal"])

    def fir(x, y, z, tall):
        green = paint([c * random.uniform(0.6, 1.3) for c in (0.022, 0.06, 0.03)], 0.95)
        tiers = []
        for i in range(8):
            t = i / 8
            wide = tall * 0.19 * (1 - t)
            tiers += [(wide, tall * (0.1 + 0.9 * t)), (wide * 0.55, tall * (0.1 + 0.9 * (t + 0.1)))]
        turned((x, y, z), tiers + [(0.001, tall)], green, 9)

    for _ in range(750):
        x = random.uniform(-420, 420)
        if abs(x) < 60 and random.random() < 0.6:
            continue
        fir(x, random.uniform(455, 530), -0.5, random.uniform(13, 27))
    for side in (-1, 1):
        for _ in range(13):
            y = random.uniform(34, 75)
            fir(side * random.uniform(0.52, 0.85) * y, y, -0.3, random.uniform(8, 15))
    sun(32, 50, 3.6, softness=1)
    return -0.1
