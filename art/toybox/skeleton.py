"""The one skeleton that all riders share, how meshes are bound to it, and the pose solver for clips.

Rest pose: arms stretched out sideways, legs half way between standing and sitting, so that both bend little.
No joint has a rest rotation. The origin is the ground between the feet, or the water line when seated on a ring.
Clips move Hips, ForeArm, Hand, Leg and Foot (cartoon limbs stretch) and only turn everything else, so riders may
differ in height and shoulder width and still share all clips.
"""
import math

from mathutils import Quaternion, Vector

from .rig import turned

HIPS = 0.56                                     # height of the hips above the ground
ARM, LEG = 0.48, 0.46                           # shoulder to hand, hip to foot
LEG_WAY = Vector((0.10, 0.70, -0.70)).normalized()
FOOT_PITCH = 40.0                               # degrees that the rest pose lifts the toes

# name, parent, place relative to the hips
_body = [
    ('Hips', None, (0, 0, 0)), ('Spine', 'Hips', (0, 0, .06)), ('Spine1', 'Spine', (0, 0, .17)),
    ('Spine2', 'Spine1', (0, 0, .28)), ('Head', 'Spine2', (0, 0, .42)), ('Hair', 'Head', (0, -.02, 1.06)),
    ('Eyes', 'Head', (0, .12, .75)), ('Joy', 'Head', (0, .12, .75)), ('Brows', 'Head', (0, .12, .88)),
    ('Mouth', 'Head', (0, .12, .655)),
]


def _limbs():
    for side, s in (('Left', -1), ('Right', 1)):
        shoulder, hip = Vector((.185 * s, 0, .315)), Vector((.115 * s, .02, -.08))
        way = Vector((LEG_WAY.x * s, LEG_WAY.y, LEG_WAY.z))
        yield side + 'Arm', 'Spine2', shoulder
        yield side + 'ForeArm', side + 'Arm', shoulder + Vector((s * ARM / 2, 0, 0))
        yield side + 'Hand', side + 'ForeArm', shoulder + Vector((s * ARM, 0, 0))
        yield side + 'UpLeg', 'Hips', hip
        yield side + 'Leg', side + 'UpLeg', hip + way * (LEG / 2)
        yield side + 'Foot', side + 'Leg', hip + way * LEG


JOINTS = [(n, p, Vector(at)) for n, p, at in [*_body, *_limbs()]]
NAMES = [n for n, _, _ in JOINTS]
PARENT = {n: p for n, p, _ in JOINTS}
PLACE = {n: at for n, _, at in JOINTS}          # relative to the hips


def places(tall=1.0, broad=1.0):
    """Rest places of a rider's joints above the ground; `tall` stretches the torso, `broad` the shoulders."""
    out = {}
    for name in NAMES:
        p = PLACE[name].copy()
        if name in ('Spine', 'Spine1', 'Spine2'):
            p.z *= tall
        elif name not in ('Hips',) and 'Leg' not in name and 'Foot' not in name:
            p.z += .43 * (tall - 1)
            if 'Arm' in name or 'Hand' in name:
                p.z = PLACE[name].z + .315 * (tall - 1)
                p.x += math.copysign(.185 * (broad - 1), p.x)
        out[name] = p + Vector((0, 0, HIPS))
    return out


# ---- binding: functions of a rest-pose point that give {joint: weight}
def smooth(a, b, x):
    t = min(1.0, max(0.0, (x - a) / (b - a)))
    return t * t * (3 - 2 * t)


def chain(names, edges, x):
    """Weights along a chain: joint i hands over to i + 1 across edges[i] = (from, to)."""
    weights, left = {}, 1.0
    for name, (a, b) in zip(names, edges):
        on = smooth(a, b, x)
        weights[name] = left * (1 - on)
        left *= on
    weights[names[-1]] = left
    return {n: w for n, w in weights.items() if w > 0}


def torso(p, tall=1.0):
    return chain(('Hips', 'Spine', 'Spine1', 'Spine2'), ((-.02, .12), (.08, .24), (.20, .36)), (p.z - HIPS) / tall)


def arm(side, root):
    """Soft bend over the whole arm, so that it curves like a hose."""
    names = [side + n for n in ('Arm', 'ForeArm', 'Hand')]
    return lambda p: chain(names, ((.24, .76), (.84, 1.0)), abs(p.x - root.x) / ARM)


def leg(side, root):
    names = [side + n for n in ('UpLeg', 'Leg', 'Foot')]
    way = LEG_WAY if side == 'Right' else Vector((-LEG_WAY.x, LEG_WAY.y, LEG_WAY.z))
    return lambda p: chain(names, ((.28, .72), (.86, 1.02)), (p - root).dot(way) / LEG)


# ---- poses
def solve(pose):
    """{joint: (translation from its parent or None, rotation, scale or None)} for a pose of clips.POSE's fields.

    Hands and feet reach their targets exactly: the limbs bend softly through the given elbow and knee and
    change their length as needed."""
    seat, body = Vector(pose['seat']), Vector(pose['seat']) + Vector(pose['move'])
    spin, squash = turned(*pose['body']), pose['squash']
    wide = 1 / math.sqrt(squash)
    size = Vector((wide, wide, squash))
    unturn = spin.inverted()

    def inside(p):
        """Point of the rider's space -> space of the hips, before their squash."""
        q = unturn @ (Vector(p) - body)
        return Vector((q.x / size.x, q.y / size.y, q.z / size.z))

    out = {'Hips': (body, spin, size)}
    world = {'Hips': (Vector(), Quaternion())}
    third = turned(*(v / 3 for v in pose['bend']))
    for name in ('Spine', 'Spine1', 'Spine2', 'Head'):
        at, q = world[PARENT[name]]
        own = turned(*pose['head']) if name == 'Head' else third
        world[name] = (at + q @ (PLACE[name] - PLACE[PARENT[name]]), q @ own)
        out[name] = (None, own, None)
    chest, chest_turn = world['Spine2']

    def limb(names, start, parent_turn, bend, end, rest_way, last_turn):
        """Upper joint at `start`; the middle joint lies on the soft curve start - bend - end."""
        middle = (start + bend * 2 + end) / 4
        above, previous, begin = parent_turn, None, start
        for name, stop in zip(names, (middle, end)):
            way = stop - begin
            q = (above @ rest_way).rotation_difference(way) @ above
            out[name] = (None if previous is None else rest_way * previous, above.inverted() @ q, None)
            above, previous, begin = q, way.length, stop
        out[names[2]] = (rest_way * previous, last_turn(above), None)

    for side, s in (('Left', -1), ('Right', 1)):
        key = side[0].lower()

        def target(name):
            """Follows the chest as far as `free` says, else stays in the rider's space."""
            fixed = Vector(pose[name + key])
            loose = chest + chest_turn @ (fixed - PLACE['Spine2'])
            return inside(seat + fixed).lerp(loose, pose['free' + key])
        shoulder = chest + chest_turn @ (PLACE[side + 'Arm'] - PLACE['Spine2'])
        wrist = turned(*pose['wrist' + key])
        limb([side + n for n in ('Arm', 'ForeArm', 'Hand')], shoulder, chest_turn, target('elbow'), target('hand'),
             Vector((s, 0, 0)), lambda above: wrist)
        hang = min(1, max(0, pose['hang' + key]))
        swing = unturn.slerp(Quaternion(), hang)              # fixed in the rider's space, or moving with the hips
        flat = swing @ turned(-(pose['toe' + key] - FOOT_PITCH), 0, 0)
        knee, foot = (inside(seat + Vector(pose[n + key])).lerp(Vector(pose[n + key]), hang) for n in ('knee', 'foot'))
        limb([side + n for n in ('UpLeg', 'Leg', 'Foot')], PLACE[side + 'UpLeg'], Quaternion(), knee, foot,
             Vector((s * LEG_WAY.x, LEG_WAY.y, LEG_WAY.z)), lambda above: above.inverted() @ flat)
    hidden = 0.01
    joy = min(1, max(0, pose['joy']))
    eyes = min(1.15, max(.07, pose['eyes']))
    out['Eyes'] = (None, Quaternion(), Vector((1, 1, eyes)) if joy < .5 else Vector((hidden,) * 3))
    out['Joy'] = (None, Quaternion(), Vector((1, 1, 1)) if joy >= .5 else Vector((hidden,) * 3))
    out['Brows'] = (PLACE['Brows'] - PLACE['Head'] + Vector((0, 0, pose['brows'] * .03)), Quaternion(), None)
    out['Mouth'] = (None, Quaternion(), Vector((1 + .1 * (pose['mouth'] - 1), 1, pose['mouth'])))
    out['Hair'] = (None, Quaternion(), None)
    return out
