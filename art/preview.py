"""Contact sheets of the built models, drawn with the game's shader into build/preview/:

  blender -b --factory-startup -P art/preview.py -- [word ...]

Without words all sheets: riders rings gliders pickups obstacles effects creatures beach afloat worlds. A model's name
draws it large from three sides, with `stand` riders stand. `rider_pip=idle,fall` draws film strips of those clips, with
`back` as seen in a race."""
import math
import sys
from pathlib import Path

import bpy
import numpy as np
from mathutils import Matrix

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE))
sys.dont_write_bytecode = True

from toybox import (afloat, beach, card_packs, creatures, effects, gliders, obstacles, pickups, riders,  # noqa: E402
                    ring_animals, rings, shading, worlds)
from toybox.reading import Reading  # noqa: E402

MODELS, OUT = HERE.parent / 'content' / 'models', HERE.parent / 'build' / 'preview'
PIXELS = 240                                                # of a cell that is one unit wide
_read = {}


def read(name):
    if name not in _read:
        _read[name] = Reading(MODELS / f'{name}.glb')
    return _read[name]


def linear(c):
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055) ** 2.4)


def parts(name, clip=None, time=0.0):
    """Arrays of a model in builder's axes, posed."""
    model = read(name)
    source = None
    if clip:
        own = [a['name'] for a in model.doc.get('animations', [])]
        source = model if clip in own else read('rider_clips')
    for _, material, a in model.meshes(model.pose(source, clip, time)):
        for key in ('POSITION', 'NORMAL'):
            a[key] = a[key][:, [0, 2, 1]] * (-1, 1, 1)
        yield material, a


def show(pieces, view, middle, size, fit=None):
    """pieces: (model, clip, time, matrix) drawn together; view: (pitch, yaw) in degrees; fitted into a square of
    `size` around `middle`. fit: (centre, extent) to use instead of the pieces' own."""
    turn = (Matrix.Rotation(math.radians(view[0]), 3, 'X') @ Matrix.Rotation(math.radians(view[1]), 3, 'Z'))
    turn, drawn = np.array(turn), []
    for name, clip, time, matrix in pieces:
        m = np.array(matrix)
        for material, a in parts(name, clip, time):
            p = (a['POSITION'] @ m[:3, :3].T + m[:3, 3]) @ turn.T
            n = a['NORMAL'] @ m[:3, :3].T @ turn.T
            drawn.append((name, material, a, p, n / np.linalg.norm(n, axis=1, keepdims=True).clip(1e-9)))
    solid = [d for d in drawn if d[1] != 'shallows']
    low, high = np.min([d[3].min(0) for d in solid], 0), np.max([d[3].max(0) for d in solid], 0)
    centre, extent = fit or ((low + high) / 2, max(high[0] - low[0], high[2] - low[2]))
    for name, material, a, p, n in drawn:
        p = (p - centre) * (size / extent) + (middle[0], 0, middle[1])
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(p.tolist(), [], a['indices'].tolist())
        colour, surface = a['COLOR_0'], a['COLOR_1']
        extra = np.stack([colour[:, 3], surface[:, 3], 0 * colour[:, 3]], 1)
        for key, values in (('Col', linear(colour[:, :3])), ('Par', surface[:, :3]), ('Extra', extra), ('Nrm', n)):
            mesh.attributes.new(key, 'FLOAT_VECTOR', 'POINT').data.foreach_set('vector',
                values.astype(np.float32).ravel())
        mesh.materials.append(getattr(shading, material, shading.water)())
        bpy.context.collection.objects.link(bpy.data.objects.new(name, mesh))
    return centre, extent


def label(text, x, y, size=.085):
    curve = bpy.data.curves.new('label', 'FONT')
    curve.body, curve.size, curve.align_x = text, size, 'CENTER'
    ob = bpy.data.objects.new('label', curve)
    ob.matrix_world = Matrix.Translation((x, -40, y)) @ Matrix.Rotation(math.radians(90), 4, 'X')
    curve.materials.append(shading.flat('#174A86'))
    bpy.context.collection.objects.link(ob)


def sheet(name, cells, columns, scale=1.0, background='#BFEAFF'):
    """cells: (label, pieces, view[, fit]) in reading order; pieces may be a model's name."""
    bpy.ops.wm.read_factory_settings(use_empty=True)
    rows = math.ceil(len(cells) / columns)
    for i, (text, pieces, view, *fit) in enumerate(cells):
        x, y = i % columns - columns / 2 + .5, rows / 2 - .5 - i // columns
        if isinstance(pieces, str):
            pieces = [(pieces, None, 0, Matrix())]
        show(pieces, view, (x, y + .04), .84, *fit)
        label(text, x, y - .48)
    scene = bpy.context.scene
    scene.world = bpy.data.worlds.new('sky')
    scene.world.color = shading.rgb(background)
    camera = bpy.data.cameras.new('camera')
    camera.type, camera.ortho_scale, camera.clip_end = 'ORTHO', max(columns, rows), 200
    scene.camera = bpy.data.objects.new('camera', camera)
    scene.camera.matrix_world = Matrix.Translation((0, -60, 0)) @ Matrix.Rotation(math.radians(90), 4, 'X')
    bpy.context.collection.objects.link(scene.camera)
    scene.render.engine = 'CYCLES'
    scene.cycles.samples, scene.cycles.use_adaptive_sampling, scene.cycles.use_denoising = 12, False, False
    scene.cycles.max_bounces, scene.cycles.transparent_max_bounces = 0, 32
    scene.render.threads_mode, scene.render.threads = 'FIXED', 4
    scene.render.resolution_x, scene.render.resolution_y = (int(n * PIXELS * scale) for n in (columns, rows))
    scene.render.resolution_percentage = 100
    scene.view_settings.view_transform = 'Standard'
    OUT.mkdir(parents=True, exist_ok=True)
    scene.render.filepath = str(OUT / f'{name}.png')
    bpy.ops.render.render(write_still=True)
    print('sheet', scene.render.filepath, flush=True)


def strip(rider, clips, view=(8, 155), frames=8, ring='ring_donut'):
    """Film strips: one row for each clip, all frames at one scale."""
    cells, source = [], read('rider_clips' if rider.startswith('rider_') else rider)
    space = ((0, 0, .95), 2.3)
    if source is read(rider):                                 # other creatures: fitted to their rest pose
        points = np.concatenate([a['POSITION'] for _, a in parts(rider)])
        space = ((points.min(0) + points.max(0)) / 2, 1.25 * np.ptp(points, 0).max())
    for clip in clips:
        animation = next(a for a in source.doc['animations'] if a['name'] == clip)
        length = max(source.array(s['input']).max() for s in animation['samplers'])
        for i in range(frames):
            t = length * i / frames
            pieces = [(rider, clip, t, Matrix())]
            if ring and source is not read(rider) and clip in SEATED:
                pieces.append((ring, None, 0, Matrix()))
            cells.append((f'{clip} {t:.2f}', pieces, view, space))
    sheet('clips', cells, frames)


SEATED = ('idle center left right boost HitObstacle Hit ShowcaseIdle PodiumWin PodiumNeutral PodiumLose SkinChange '
          'upgradePower upgradeSpeed UpgradeIncome').split() + [f'IdleVariation{i}' for i in range(5)]


def front_and_back(names, columns, pieces=lambda name: name, pitch=12):
    """Rows of fronts, each with the backs below."""
    return [(name, pieces(name), (pitch, yaw)) for i in range(0, len(names), columns) for yaw in (205, 10)
            for name in names[i:i + columns]]


def sheets():
    """(name, cells, columns, scale)"""
    near = lambda names: [n for n in names if not n.endswith('_far')]
    seated = lambda name: [(name, 'idle', 0, Matrix()), ('ring_donut', None, 0, Matrix())]
    yield 'riders', front_and_back(near(riders.RIGGED), 6, seated), 6, 1.35
    yield 'rings', front_and_back(near([*rings.MODELS, *ring_animals.MODELS]), 6, pitch=28), 6, 1.2
    yield 'gliders', front_and_back(near(gliders.MODELS), 5, pitch=24), 5, 1.4
    for module in (pickups, obstacles, effects, card_packs, creatures, beach, afloat, worlds):
        names = [*module.MODELS, *getattr(module, 'RIGGED', [])]
        yield module.__name__.split('.')[-1], [(n, n, (16, 205)) for n in names], 6, 1


words = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
large = [w for w in words if (MODELS / f'{w}.glb').exists()]
if large:
    stance = 'StandIdle' if 'stand' in words else 'idle'
    posed = lambda n: [(n, stance if n.startswith('rider_') else None, 0, Matrix())]
    sheet('large', [(n, posed(n), (10, yaw)) for n in large for yaw in (180, 215, 10)], 3, 2.2)
strips = [w.split('=') for w in words if '=' in w]
for who, clips in strips:
    strip(who, clips.split(','), (22, 5) if 'back' in words else (8, 155))
for name, cells, columns, scale in sheets():
    if name in words or not words:
        sheet(name, cells, columns, scale)
