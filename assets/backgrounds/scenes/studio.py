"""Shapes, materials and lamps for the rooms. The camera stands at the origin, looks along +y and is
focused where a person sits, so the room behind lies softly out of focus. Lengths are metres."""
import math
import random

import bpy
from mathutils import Euler, Vector


def begin(seed, sky=(0.55, 0.7, 1.0), sky_strength=0.6, eye=1.25, lens=30, aperture=2.8, tilt=0):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    random.seed(seed)
    scene = bpy.context.scene
    world = bpy.data.worlds.new("sky")
    world.use_nodes = True
    light = world.node_tree.nodes["Background"].inputs
    light["Color"].default_value = (*sky, 1)
    light["Strength"].default_value = sky_strength
    scene.world = world
    camera = bpy.data.cameras.new("camera")
    camera.lens = lens
    camera.dof.use_dof = True
    camera.dof.focus_distance = 1.6
    camera.dof.aperture_fstop = aperture
    holder = bpy.data.objects.new("camera", camera)
    holder.location = (0, 0, eye)
    holder.rotation_euler = (math.radians(90 + tilt), 0, 0)
    scene.collection.objects.link(holder)
    scene.camera = holder
    scene.view_settings.view_transform = "Filmic"
    scene.view_settings.look = "Medium High Contrast"


def finish(path, width, height, samples, threads, exposure=0.0):
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.samples = samples
    scene.cycles.use_denoising = False
    scene.cycles.max_bounces = 7
    scene.cycles.caustics_reflective = False
    scene.cycles.sample_clamp_indirect = 4
    scene.cycles.blur_glossy = 1
    scene.view_settings.exposure = exposure
    scene.render.resolution_x, scene.render.resolution_y = width, height
    scene.render.threads_mode, scene.render.threads = "FIXED", threads
    scene.render.image_settings.file_format = "PNG"
    scene.render.filepath = path
    bpy.ops.render.render(write_still=True)


# Materials

def paint(colour, rough=0.6, metal=0.0, grain=0.0, grain_size=8.0, stretch=(1, 1, 1), glow=0.0):
    """A surface of one colour; grain lets it vary between lighter and darker along `stretch`."""
    material = bpy.data.materials.new("paint")
    material.use_nodes = True
    nodes, links = material.node_tree.nodes, material.node_tree.links
    surface = nodes["Principled BSDF"].inputs
    surface["Base Color"].default_value = (*colour, 1)
    surface["Roughness"].default_value = rough
    surface["Metallic"].default_value = metal
    if glow:
        surface["Emission"].default_value = (*colour, 1)
        surface["Emission Strength"].default_value = glow
    if grain:
        place = nodes.new("ShaderNodeTexCoord")
        scale = nodes.new("ShaderNodeMapping")
        noise = nodes.new("ShaderNodeTexNoise")
        ramp = nodes.new("ShaderNodeValToRGB")
        scale.inputs["Scale"].default_value = stretch
        noise.inputs["Scale"].default_value = grain_size
        noise.inputs["Detail"].default_value = 5
        ramp.color_ramp.elements[0].position = 0.3
        ramp.color_ramp.elements[1].position = 0.7
        ramp.color_ramp.elements[0].color = (*[c * (1 - grain) for c in colour], 1)
        ramp.color_ramp.elements[1].color = (*[min(1, c * (1 + grain)) for c in colour], 1)
        links.new(place.outputs["Object"], scale.inputs["Vector"])
        links.new(scale.outputs["Vector"], noise.inputs["Vector"])
        links.new(noise.outputs["Fac"], ramp.inputs["Fac"])
        links.new(ramp.outputs["Color"], surface["Base Color"])
    return material


def wood(colour, along="x", rough=0.45):
    stretch = {"x": (0.6, 9, 9), "y": (9, 0.6, 9), "z": (9, 9, 0.6)}[along]
    return paint(colour, rough, grain=0.35, grain_size=2.2, stretch=stretch)


def glass(rough=0.0, colour=(1, 1, 1), ior=1.4):
    material = paint(colour, rough)
    surface = material.node_tree.nodes["Principled BSDF"].inputs
    surface["Transmission"].default_value = 1
    surface["IOR"].default_value = ior
    return material


def bricks(colour, mortar, scale=2.3, joint=0.012, second=0.55, stagger=0.5, size=(0.5, 0.25)):
    material = paint(colour, 0.9)
    nodes, links = material.node_tree.nodes, material.node_tree.links
    place = nodes.new("ShaderNodeTexCoord")
    turn = nodes.new("ShaderNodeMapping")
    turn.inputs["Rotation"].default_value = (math.radians(90), 0, 0)
    pattern = nodes.new("ShaderNodeTexBrick")
    pattern.offset = stagger
    for key, value in {"Scale": scale, "Mortar Size": joint, "Bias": -0.2, "Brick Width": size[0],
                       "Row Height": size[1]}.items():
        pattern.inputs[key].default_value = value
    pattern.inputs["Color1"].default_value = (*colour, 1)
    pattern.inputs["Color2"].default_value = (*[c * second for c in colour], 1)
    pattern.inputs["Mortar"].default_value = (*mortar, 1)
    links.new(place.outputs["Object"], turn.inputs["Vector"])
    links.new(turn.outputs["Vector"], pattern.inputs["Vector"])
    links.new(pattern.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    return material


# Shapes

def shape(vertices, faces, material, at=(0, 0, 0), turn=(0, 0, 0), round_edges=0.0, smooth=False):
    mesh = bpy.data.meshes.new("shape")
    mesh.from_pydata(vertices, [], faces)
    mesh.materials.append(material)
    if smooth:
        mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
    thing = bpy.data.objects.new("shape", mesh)
    thing.location = at
    thing.rotation_euler = Euler([math.radians(angle) for angle in turn])
    if round_edges:
        bevel = thing.modifiers.new("round", "BEVEL")
        bevel.width, bevel.segments = round_edges, 3
    bpy.context.scene.collection.objects.link(thing)
    return thing


def box(at, size, material, round_edges=0.008, turn=(0, 0, 0)):
    """A box that stands on the point `at`: the middle of its floor."""
    x, y, z = size[0] / 2, size[1] / 2, size[2]
    corners = [(sx * x, sy * y, h) for h in (0, z) for sy in (-1, 1) for sx in (-1, 1)]
    faces = [(0, 2, 3, 1), (4, 5, 7, 6), (0, 1, 5, 4), (1, 3, 7, 5), (3, 2, 6, 7), (2, 0, 4, 6)]
    return shape(corners, faces, material, at, turn, min(round_edges, min(size) * 0.4))


def turned(at, profile, material, sides=32, turn=(0, 0, 0)):
    """A shape from the lathe: profile is a list of (radius, height)."""
    vertices, faces = [], []
    for radius, height in profile:
        for i in range(sides):
            angle = 2 * math.pi * i / sides
            vertices.append((radius * math.cos(angle), radius * math.sin(angle), height))
    for ring in range(len(profile) - 1):
        for i in range(sides):
            j = (i + 1) % sides
            a, b = ring * sides, (ring + 1) * sides
            faces.append((a + i, a + j, b + j, b + i))
    return shape(vertices, faces, material, at, turn, smooth=True)


def rod(start, end, radius, material):
    way = Vector(end) - Vector(start)
    thing = turned(start, [(radius, 0), (radius, way.length)], material, 12)
    thing.rotation_euler = way.to_track_quat("Z", "Y").to_euler()
    return thing


def ball(at, radius, material):
    profile = [(radius * math.sin(math.pi * i / 16) + 1e-4, -radius * math.cos(math.pi * i / 16))
               for i in range(17)]
    return turned(at, profile, material)


def leaf(at, length, width, heading, rise, droop, material):
    """A blade that leaves `at` under an angle and bends down along its way."""
    vertices, faces = [], []
    steps = 9
    x = z = 0.0
    angle = math.radians(rise)
    for i in range(steps + 1):
        t = i / steps
        half = width / 2 * math.sin(math.pi * (0.06 + 0.94 * t)) ** 0.75
        fold = half * 0.35
        vertices += [(x, -half, z + fold), (x, 0, z), (x, half, z + fold)]
        x += math.cos(angle) * length / steps
        z += math.sin(angle) * length / steps
        angle -= math.radians(droop) / steps
        if i:
            a = (i - 1) * 3
            faces += [(a, a + 1, a + 4, a + 3), (a + 1, a + 2, a + 5, a + 4)]
    return shape(vertices, faces, material, at, (0, 0, heading), smooth=True)


def foliage(at, radius, count, size, material):
    """A crown of single small leaves."""
    vertices, faces = [], []
    for _ in range(count):
        way = Vector([random.gauss(0, 1) for _ in range(3)]).normalized()
        middle = way * radius * random.uniform(0.55, 1.0)
        middle.z *= 0.8
        side = way.cross(Vector([random.gauss(0, 1) for _ in range(3)])).normalized()
        tip = (side.cross(way) + way * random.uniform(-0.3, 0.6)).normalized()
        length = size * random.uniform(0.6, 1.4)
        a = len(vertices)
        vertices += [middle, middle + tip * length * 0.5 + side * length * 0.25, middle + tip * length,
                     middle + tip * length * 0.5 - side * length * 0.25]
        faces.append((a, a + 1, a + 2, a + 3))
    shape(vertices, faces, material, at)


# Lamps

def panel_light(at, size, power, colour=(1, 1, 1), turn=(0, 0, 0)):
    """An area lamp that shines downwards until turned; the camera does not see it."""
    lamp = bpy.data.lights.new("lamp", "AREA")
    lamp.shape, lamp.size, lamp.size_y = "RECTANGLE", size[0], size[1]
    lamp.energy, lamp.color = power, colour
    holder = bpy.data.objects.new("lamp", lamp)
    holder.location = at
    holder.rotation_euler = Euler([math.radians(angle) for angle in turn])
    holder.visible_camera = False
    holder.visible_glossy = False
    bpy.context.scene.collection.objects.link(holder)


def sun(height, heading, strength, colour=(1, 0.9, 0.75), softness=2):
    lamp = bpy.data.lights.new("sun", "SUN")
    lamp.energy, lamp.color, lamp.angle = strength, colour, math.radians(softness)
    holder = bpy.data.objects.new("sun", lamp)
    holder.rotation_euler = (math.radians(90 - height), 0, math.radians(heading))
    bpy.context.scene.collection.objects.link(holder)
