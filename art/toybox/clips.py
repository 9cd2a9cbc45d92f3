"""Animation clips of the riders: key poses, eased between, with breathing, blinking and hair that follows.

Places are relative to the hips' seat, in metres: (outwards, forwards, up). A clip samples its poses 30 times a
second, solves the limbs and keeps only the keys that linear interpolation cannot replace.
"""
import math

from mathutils import Quaternion, Vector

from . import glb, rig
from .skeleton import HIPS, PARENT, PLACE, places, solve

SIDED = ('hand', 'elbow', 'foot', 'knee', 'toe', 'free', 'hang', 'wrist')
ON_RING, ON_GROUND = (0, -.05, .52), (0, 0, HIPS)


def pose(base=None, **changes):
    """A full pose. Sided fields set both sides (`hand`) or one (`handl`, `handr`)."""
    out = dict(base or {})
    for name, value in changes.items():
        if name in SIDED:
            out[name + 'l'] = out[name + 'r'] = value
        else:
            out[name] = value
    return out


# body, bend, head, wrist: degrees (lean forwards, turn, tilt to the right); toe: pitch of the foot, 0 = flat.
# free: hands follow the chest (1) or stay where they hold on (0); hang: the same for the legs and the hips.
# eyes, mouth: size, 1 = as built; joy: above .5 the eyes become happy arcs; brows: raised by thirds of a decimetre.
SIT = pose(seat=ON_RING, move=(0, 0, 0), body=(-6, 0, 0), bend=(0, 0, 0), head=(4, 0, 0), squash=1.0,
           hand=(.60, .10, -.02), elbow=(.56, -.12, .22), free=0.0, wrist=(0, 0, 0),
           foot=(.25, .78, .05), knee=(.22, .46, .22), toe=62.0, hang=0.0, eyes=1.0, joy=0.0, brows=0.0, mouth=1.0)
STAND = pose(SIT, seat=ON_GROUND, body=(0, 0, 0), head=(0, 0, 0), hand=(.46, .10, .02), elbow=(.44, -.04, .22),
             free=1.0,
             foot=(.155, 0, -.45), knee=(.15, .05, -.25), toe=0.0)
HANG = pose(SIT, body=(6, 0, 0), head=(-4, 0, 0), hand=(.62, .11, .96), elbow=(.62, .04, .52), foot=(.15, -.10, -.46),
            knee=(.17, .10, -.26),
            toe=-38.0, hang=1.0)
DIVE = pose(STAND, body=(70, 0, 0), bend=(-14, 0, 0), head=(-42, 0, 0), hand=(.42, .16, .98), elbow=(.62, .02, .55),
            foot=(.11, -.10, -.50),
            knee=(.13, .03, -.28), toe=-50.0, hang=1.0, mouth=1.3)


def wave(t, cycles=1, phase=0.0):
    return math.sin(math.tau * (t * cycles + phase))


def plus(value, *more):
    return tuple(a + b for a, b in zip(value, more))


def evaluate(c, time):
    """The pose at a time: a smooth curve through the keys, flat at the ends of a one-shot clip."""
    keys, length, loop = c['keys'], c['length'], c['loop']
    if loop:
        last, first = keys[-1], keys[0]
        keys = [(last[0] - length, last[1]), *keys, (first[0] + length, first[1])]
        if len(c['keys']) > 1:
            keys.append((c['keys'][1][0] + length, c['keys'][1][1]))
    i = max(0, min(len(keys) - 2, max((k for k in range(len(keys)) if keys[k][0] <= time + 1e-9), default=0)))
    (t0, a), (t1, b) = keys[i], keys[i + 1] if len(keys) > 1 else keys[i]
    before = keys[i - 1] if i > 0 else None
    after = keys[i + 2] if i + 2 < len(keys) else None
    span = max(1e-6, t1 - t0)
    u = min(1.0, max(0.0, (time - t0) / span))

    def curve(get):
        p, q = get(a), get(b)
        m0 = (q - get(before[1])) / (t1 - before[0]) * span if before else 0.0
        m1 = (get(after[1]) - p) / (after[0] - t0) * span if after else 0.0
        if (q - p) * m0 < 0 or (before and (p - get(before[1])) * (q - p) <= 0):
            m0 = 0.0                                        # a turning point stays the extreme
        if (q - p) * m1 < 0 or (after and (get(after[1]) - q) * (q - p) <= 0):
            m1 = 0.0
        u2, u3 = u * u, u * u * u
        return (2 * u3 - 3 * u2 + 1) * p + (u3 - 2 * u2 + u) * m0 + (-2 * u3 + 3 * u2) * q + (u3 - u2) * m1
    out = {}
    for field, value in a.items():
        if isinstance(value, (int, float)):
            out[field] = curve(lambda k: k[field])
        else:
            out[field] = tuple(curve(lambda k, n=n: k[field][n]) for n in range(len(value)))
    if c['layer']:
        c['layer'](time / length, out)
    for at in c['blinks']:
        out['eyes'] *= 1 - max(0.0, 1 - abs(time - at) / .085) ** .6
    for field in ('hand', 'elbow', 'foot', 'knee'):
        x, y, z = out[field + 'l']
        out[field + 'l'] = (-x, y, z)
    lean, turn, tilt = out['wristl']
    out['wristl'] = (lean, -turn, -tilt)
    return out


def world_of(solved, joint):
    """Place and rotation of a joint in the rider's space."""
    line = []
    while joint:
        line.append(joint)
        joint = PARENT[joint]
    at, q = Vector(), Quaternion()
    for name in reversed(line):
        move, own, _ = solved[name]
        if move is None:
            move = PLACE[name] - PLACE[PARENT[name]]
        at += q @ Vector(move)
        q = q @ own
    return at, q


def follow_hair(frames, loop, strength):
    """The hair joint lags behind the head like a tip on a spring."""
    tips = []
    for solved in frames:
        at, q = world_of(solved, 'Hair')
        tips.append((q, at + q @ Vector((0, 0, .25))))
    speed, tip = Vector(), tips[0][1].copy()
    out = [None] * len(frames)
    for _ in range(3 if loop else 1):
        for i, (q, rest) in enumerate(tips):
            for _ in range(4):                              # steps of 1/120 s
                speed += ((rest - tip) * 420 - speed * 15) / 120
                tip += speed / 120
            away = q.inverted() @ (tip - rest) * (2.6 * strength)
            limit = .16
            if away.length > limit:
                away *= limit / away.length
            out[i] = Vector((0, 0, 1)).rotation_difference(Vector((away.x, away.y, .25)))
    for solved, turn in zip(frames, out):
        solved['Hair'] = (None, turn, None)


def sample(c):
    times = rig.sample_times(c['length'])
    frames = [solve(evaluate(c, t)) for t in times]
    follow_hair(frames, c['loop'], c['hair'])
    if c['loop']:
        frames[-1] = frames[0]
    return times, frames


def write(path, clips):
    """One file with the clips of all riders: the bare skeleton and its animations."""
    file = glb.Glb()
    nodes = rig.add_joints(file, file.node('Rider'), [(name, PARENT[name], at) for name, at in places().items()])
    for name, c in clips.items():
        rig.animate(file, nodes, name, *sample(c))
    file.write(path)


def write_pops(path):
    """How messages and crowns come and go: scales of an object named `Body`."""
    clips = dict(gone=[(0, 0), (.1, 0)],
                 pop=[(0, 0), (.14, 1.18), (.24, .94), (.32, 1.03), (.4, 1)],
                 leave=[(0, 1), (.07, 1.08), (.2, 0)])
    file = glb.Glb()
    body = file.node('Body')
    for name, keys in clips.items():
        file.animation(name, [(body, 'scale', [time for time, _ in keys], [[size] * 3 for _, size in keys])])
    file.write(path)


def write_floats(path):
    """How a ring bobs and gives on the water: places and scales of an object named `Body`."""
    length, steps = 1.8, 18
    times = [length * i / steps for i in range(steps + 1)]
    waves = [t / length for t in times]

    def tilt(t):
        q = Quaternion((1, 0, 0), math.radians(2.5 * wave(t, 1, .25))) @ Quaternion((0, 0, 1), math.radians(1.8 * wave(t)))
        return [q.x, q.y, q.z, q.w]

    file = glb.Glb()
    body = file.node('Body')
    file.animation('afloat', [(body, 'translation', times, [[0, .022 * wave(t), 0] for t in waves]),
                              (body, 'rotation', times, [tilt(t) for t in waves]),
                              (body, 'scale', times, [[1 + .018 * wave(t, 2), 1 - .03 * wave(t, 2), 1 + .018 * wave(t, 2)]
                                                      for t in waves])])
    file.write(path)
