"""Things that stand in more than one room."""
import math
import random

from studio import ball, box, bricks, leaf, paint, panel_light, rod, shape, turned, wood

WARM = (1.0, 0.66, 0.36)
DAYLIGHT = (0.86, 0.93, 1.0)


def room(width, depth, height, floor, wall, back=None, side=None, ceiling=None):
    """Floor, walls and ceiling around the camera; pass back="open" or side="open" for a window."""
    ceiling = ceiling or paint((0.85, 0.84, 0.82))
    half = width / 2
    box((0, depth / 2 - 1, -0.1), (width, depth + 2, 0.1), floor, 0)
    box((0, depth / 2 - 1, height), (width, depth + 2, 0.1), ceiling, 0)
    box((0, -2, 0), (width, 0.1, height), wall, 0)
    box((half, depth / 2 - 1, 0), (0.1, depth + 2, height), wall, 0)
    if side != "open":
        box((-half, depth / 2 - 1, 0), (0.1, depth + 2, height), side or wall, 0)
    if back != "open":
        box((0, depth, 0), (width, 0.1, height), back or wall, 0)
        box((0, depth - 0.06, 0), (width, 0.02, 0.11), paint((0.8, 0.79, 0.77)), 0.004)


def window_wall(y, left, right, sill, top, frame, columns, rows, thickness=0.05):
    """Bars of a large window in the plane y."""
    for i in range(columns + 1):
        x = left + (right - left) * i / columns
        box((x, y, sill), (thickness, 0.06, top - sill), frame, 0.004)
    for i in range(rows + 1):
        z = sill + (top - sill) * i / rows
        box(((left + right) / 2, y, z - thickness / 2), (right - left, 0.052, thickness), frame, 0.004)


def curtain(y, left, right, top, material, folds=9, depth=0.06):
    steps = folds * 10
    vertices, faces = [], []
    for i in range(steps + 1):
        t = i / steps
        wave = math.sin(t * folds * 2 * math.pi) * depth
        x = left + (right - left) * t
        vertices += [(x, y + wave, 0.02), (x, y + wave * 0.6, top)]
        if i:
            a = 2 * i - 2
            faces.append((a, a + 2, a + 3, a + 1))
    shape(vertices, faces, material, smooth=True)


BOOK_COLOURS = [(0.30, 0.07, 0.05), (0.06, 0.12, 0.20), (0.10, 0.17, 0.11), (0.42, 0.30, 0.15),
                (0.55, 0.50, 0.40), (0.16, 0.09, 0.06), (0.35, 0.17, 0.07), (0.12, 0.13, 0.15)]


def books(left, right, y, z, tallest, colours=BOOK_COLOURS, full=1.0):
    x = left
    while x < right - 0.03:
        if random.random() > full:
            x += random.uniform(0.08, 0.3)
            continue
        thick = random.uniform(0.018, 0.05)
        tall = tallest * random.uniform(0.68, 0.96)
        shade = random.uniform(0.7, 1.3)
        colour = [min(1, c * shade) for c in random.choice(colours)]
        lean = random.choice([0, 0, 0, 0, 0, 6])
        box((x + thick / 2, y, z), (thick, random.uniform(0.15, 0.2), tall), paint(colour, 0.6), 0.003,
            (0, lean, 0))
        x += thick + (0.02 if lean else 0.002)


def shelf_wall(left, right, y, material, levels, bays, top, fill, base=0.1, depth=0.3):
    """A bookcase; fill(left, right, y, z, height) puts things into one compartment."""
    box(((left + right) / 2, y + depth / 2, base), (right - left, 0.02, top - base), material)
    for i in range(bays + 1):
        box((left + (right - left) * i / bays, y, base), (0.035, depth, top - base), material)
    step = (top - base) / levels
    for level in range(levels + 1):
        box(((left + right) / 2, y, base + step * level), (right - left, depth, 0.03), material)
    for level in range(levels):
        for bay in range(bays):
            a = left + (right - left) * bay / bays + 0.03
            b = left + (right - left) * (bay + 1) / bays - 0.03
            fill(a, b, y - 0.02, base + step * level + 0.03, step - 0.04)


def vase(at, tall, colour):
    turned(at, [(0.001, 0), (tall * 0.2, 0), (tall * 0.3, tall * 0.35), (tall * 0.12, tall * 0.8),
                (tall * 0.16, tall)], paint(colour, 0.35))


def plant(at, tall, leaves=26, green=(0.05, 0.16, 0.045), pot=(0.75, 0.72, 0.67), blade=0.16):
    """A leafy plant in a pot."""
    radius = tall * 0.14
    turned(at, [(0.001, 0), (radius * 0.75, 0), (radius, radius * 1.9), (radius * 0.9, radius * 1.9),
                (radius * 0.9, radius * 1.6), (0.001, radius * 1.6)], paint(pot, 0.5))
    foot = at[2] + radius * 1.6
    for i in range(leaves):
        shade = random.uniform(0.6, 1.5)
        colour = paint([c * shade for c in green], 0.4)
        up = random.uniform(0.05, 0.62) * tall
        heading = i * 137.5 + random.uniform(-20, 20)
        start = (at[0], at[1], foot + up)
        stem = math.radians(heading)
        tip = (at[0] + math.cos(stem) * tall * 0.12, at[1] + math.sin(stem) * tall * 0.12,
               foot + up + tall * 0.14)
        rod(start, tip, 0.004, colour)
        leaf(tip, tall * random.uniform(0.24, 0.36), tall * blade, heading,
             random.uniform(10, 60), random.uniform(50, 100), colour)
    rod((at[0], at[1], at[2] + radius), (at[0], at[1], foot + tall * 0.62), 0.008,
        paint((0.12, 0.1, 0.05)))


def palm(at, tall, fronds=11, green=(0.05, 0.15, 0.04)):
    """Long feathered leaves from one point."""
    for i in range(fronds):
        heading = math.radians(i * 137.5)
        rise = random.uniform(35, 80)
        colour = paint([c * random.uniform(0.6, 1.5) for c in green], 0.4)
        angle, x, z = math.radians(rise), 0.0, 0.0
        steps = 17
        for step in range(steps):
            x += math.cos(angle) * tall / steps
            z += math.sin(angle) * tall / steps
            angle -= math.radians(6)
            point = (at[0] + math.cos(heading) * x, at[1] + math.sin(heading) * x, at[2] + z)
            if step < 3:
                continue
            size = tall * 0.34 * math.sin(math.pi * (step - 1) / steps)
            for side in (-1, 1):
                leaf(point, size, tall * 0.035, math.degrees(heading) + side * 58,
                     math.degrees(angle) + 10, 45, colour)


def floor_lamp(at, tall=1.6, power=35, shade=(1.0, 0.82, 0.6)):
    metal = paint((0.06, 0.055, 0.05), 0.35, 0.8)
    x, y, z = at
    turned(at, [(0.001, 0), (0.14, 0), (0.14, 0.02), (0.001, 0.02)], metal)
    rod(at, (x, y, z + tall), 0.011, metal)
    turned((x, y, z + tall - 0.12), [(0.2, 0), (0.15, 0.27)], paint(shade, 0.8, glow=2.2))
    panel_light((x, y, z + tall - 0.14), (0.25, 0.25), power, WARM)
    panel_light((x, y, z + tall + 0.2), (0.25, 0.25), power * 0.6, WARM, (180, 0, 0))


def table_lamp(at, tall=0.45, power=9, base=(0.3, 0.2, 0.12)):
    x, y, z = at
    turned(at, [(0.001, 0), (0.07, 0), (0.09, 0.08), (0.025, tall * 0.55), (0.012, tall * 0.62)],
           paint(base, 0.3))
    turned((x, y, z + tall * 0.55), [(0.15, 0), (0.1, tall * 0.45)], paint((1, 0.8, 0.55), 0.8, glow=3))
    panel_light((x, y, z + tall * 0.55), (0.2, 0.2), power, WARM)


def pendant(at, drop, power=14, colour=(0.05, 0.05, 0.05)):
    """A lamp that hangs from `at`."""
    x, y, z = at
    rod(at, (x, y, z - drop), 0.004, paint((0.03, 0.03, 0.03)))
    turned((x, y, z - drop - 0.16), [(0.17, 0), (0.13, 0.1), (0.03, 0.17)], paint(colour, 0.4, 0.5))
    ball((x, y, z - drop - 0.14), 0.05, paint((1, 0.75, 0.45), glow=14))
    panel_light((x, y, z - drop - 0.17), (0.2, 0.2), power, WARM)


def picture(at, size, colours, frame=(0.08, 0.06, 0.05)):
    """A framed picture flat on a wall behind y: soft bands of colour on a pale ground."""
    x, y, z = at
    w, h = size
    box((x, y, z), (w, 0.03, h), paint(frame, 0.4))
    box((x, y - 0.012, z + 0.025), (w - 0.05, 0.02, h - 0.05), paint((0.82, 0.8, 0.75)), 0)
    low = 0.14 * h
    for i, colour in enumerate(colours):
        tall = h * 0.72 / len(colours)
        wide = w * (0.68 - 0.08 * (i % 2))
        box((x, y - 0.018 - 0.001 * i, z + low + i * tall), (wide, 0.012, tall), paint(colour), 0)


def sofa(at, wide, fabric, cushions, heading=0):
    x, y, z = at

    def part(dx, dy, dz, size, material, edge=0.05):
        box((x + dx, y + dy, z + dz), size, material, edge)

    for side in (-1, 1):
        part(side * (wide / 2 - 0.1), 0, 0.1, (0.2, 0.9, 0.5), fabric)
        part(side * (wide / 2 - 0.12), -0.36, 0, (0.05, 0.05, 0.12), wood((0.2, 0.1, 0.05), "z"), 0.005)
    part(0, 0, 0.12, (wide - 0.3, 0.88, 0.2), fabric)
    part(0, 0.36, 0.2, (wide - 0.3, 0.2, 0.62), fabric)
    seats = 3 if wide > 2.1 else 2
    inner = (wide - 0.42) / seats
    for i in range(seats):
        dx = (i - (seats - 1) / 2) * inner
        part(dx, -0.06, 0.31, (inner - 0.01, 0.72, 0.16), fabric, 0.06)
        part(dx, 0.22, 0.44, (inner - 0.02, 0.18, 0.42), fabric, 0.07)
    for i, colour in enumerate(cushions):
        dx = (-1 if i % 2 == 0 else 1) * (wide / 2 - 0.42 - 0.25 * (i // 2))
        box((x + dx, y + 0.05, z + 0.46), (0.42, 0.14, 0.4), paint(colour, 0.9), 0.06, (-14, 0, 8 * (-1) ** i))


def office_chair(at, colour=(0.05, 0.05, 0.055), heading=0):
    """Its back stands on the side that the heading names: 0 is +y, 90 is -x."""
    x, y, z = at
    fabric = paint(colour, 0.6)
    metal = paint((0.4, 0.4, 0.42), 0.3, 0.9)
    rod((x, y, z + 0.08), (x, y, z + 0.44), 0.025, metal)
    for i in range(5):
        angle = i * 2 * math.pi / 5
        rod((x, y, z + 0.09), (x + 0.3 * math.cos(angle), y + 0.3 * math.sin(angle), z + 0.05), 0.016, metal)
    box((x, y, z + 0.44), (0.48, 0.46, 0.07), fabric, 0.03, (0, 0, heading))
    side = math.radians(heading)
    box((x - 0.23 * math.sin(side), y + 0.23 * math.cos(side), z + 0.56), (0.46, 0.05, 0.52), fabric, 0.024,
        (0, 0, heading))


def desk(at, size, top, legs, tall=0.74):
    x, y, z = at
    box((x, y, z + tall - 0.035), (size[0], size[1], 0.035), top, 0.005)
    for sx in (-1, 1):
        for sy in (-1, 1):
            box((x + sx * (size[0] / 2 - 0.06), y + sy * (size[1] / 2 - 0.06), z),
                (0.045, 0.045, tall - 0.035), legs, 0.004)


def monitor(at, wide=0.6, screen=(0.05, 0.12, 0.2), glow=0.8):
    x, y, z = at
    dark = paint((0.02, 0.02, 0.022), 0.3)
    box((x, y, z), (0.22, 0.16, 0.01), dark, 0.003)
    box((x, y + 0.02, z), (0.04, 0.02, 0.2), dark, 0.003)
    box((x, y, z + 0.12), (wide, 0.025, wide * 0.58), dark, 0.006)
    box((x, y - 0.013, z + 0.132), (wide - 0.02, 0.004, wide * 0.58 - 0.024), paint(screen, 0.3, glow=glow), 0)
    for i in range(5):
        length = random.uniform(0.15, 0.4) * wide
        box((x - wide * 0.42 + length / 2, y - 0.017, z + 0.17 + i * wide * 0.085), (length, 0.002, 0.01),
            paint((0.5, 0.7, 0.85), glow=0.7), 0)


def skyline(y, nearest=60, count=90, haze=(0.50, 0.62, 0.78)):
    """A city in the haze behind a window."""
    for _ in range(count):
        far = random.uniform(nearest, nearest * 5)
        x = random.uniform(-0.9, 0.9) * far
        fade = 0.45 + 0.5 * (far / nearest - 1) / 4
        stone = random.choice([(0.24, 0.24, 0.26), (0.32, 0.28, 0.25), (0.17, 0.21, 0.26)])
        wall = [s * (1 - fade) + h * fade for s, h in zip(stone, haze)]
        panes = [0.7 * w + 0.02 for w in wall]
        tall = random.uniform(0.02, 0.24) * far
        box((x, y + far, -60), (random.uniform(9, 20), 12, 60 + tall),
            bricks(panes, wall, 0.16, 0.06, 0.85, stagger=0, size=(0.42, 0.55)), 0)
