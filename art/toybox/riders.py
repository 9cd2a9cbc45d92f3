"""Puts riders together in the skeleton's rest pose and binds them to its joints."""
from math import cos, sin, tau
from statistics import median

from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from . import glb, rig
from .cast import DEFAULTS, RIDERS
from .hair import HAIR
from .hats import HATS
from .heads import Head, beard, ears, egg, face, tache
from .hoods import HOODS
from .mesh import Model, R, T, rise
from .outfits import BACKS, OUTFITS, Torso
from .simplify import simplified
from .skeleton import FOOT_PITCH, HIPS, NAMES, PARENT, arm, leg, places, torso


HIDES_EARS = ('braids', 'afro', 'mop', 'bob', 'long')
HIDES_TOP = ('cap', 'cowboy', 'fincap', 'pirate', 'santa', 'straw', 'swimcap', 'towel', 'viking', 'wizard')
SLEEVES = ('rash', 'stripes', 'coat', 'wrap')


def figure(who, limbs=True, body=True):
    """The mesh of a rider, or a part of it, and the rest places of its joints."""
    o = {**DEFAULTS, **RIDERS[who]}
    at = places(o['tall'], o['broad'])
    m = Model()
    if body:
        torso_of = Torso(o)
        with m.at(T(0, 0, HIPS)), m.skin(lambda p: torso(p, o['tall'])), m.tint(rise(HIPS - .15, HIPS + .35, .25, .04)):
            OUTFITS[o['outfit']](m, torso_of, o)
            if o['back']:
                BACKS[o['back']](m, torso_of, o)
    for side, s in (('Left', -1), ('Right', 1)) if limbs else ():
        colour = o['paws'] or (o['suit'] if o['hood'] else o['skin'])
        arm_of(m, o, at, side, s, colour)
        leg_of(m, o, at, side, s, colour)
    if body:
        head_of(m, o, not limbs)
    return m, at


def head_of(m, o, is_far):
    with m.skin('Head'):
        h = Head((0, .02, HIPS + .43 * o['tall'] + .345), o['wide'])
        before = len(m.points)
        covered = 98 if is_far else 150                         # thinned-out hair lets the skin through
        egg(m, h, o['skin'], 100 if o['hood'] else covered if o['style'] else 178)
        face(m, h, o['skin'], o['brow'] or o['hair'], o['iris'], o['lashes'])
        if not o['hood'] and o['style'] not in HIDES_EARS and o['hat'] not in ('astronaut', 'headphones', 'wizard'):
            ears(m, h, o['skin'])
        if o['beard']:
            beard(m, h, o['hair'])
        if o['tache']:
            tache(m, h, o['hair'])
        with m.tint(rise(h.c.z - .42, h.c.z + .5, .45, .10)):
            if o['style']:
                HAIR[o['style']](m, h, o, o['hair'])
            if is_far and o['hat'] in HIDES_TOP:                # and hats both
                for p in m.points[before:]:
                    if p.y - h.c.y < p.z - h.c.z:
                        p -= (p - h.c) * min(.2, max(0, p.z - h.c.z - .1))
            if o['hat']:
                HATS[o['hat']](m, h, o, o['hat_colour'])
            if o['hood']:
                HOODS[o['hood']](m, h, o)


def arm_of(m, o, at, side, s, limbs):
    shoulder, hand = at[side + 'Arm'], at[side + 'Hand']
    sleeve = o['top'] if o['outfit'] in SLEEVES else limbs
    with m.skin(arm(side, shoulder)):
        stops = (0, .14, .28, .42, .56, .70, .85, 1)
        m.sweep([shoulder.lerp(hand, t) for t in stops], [.090 - .020 * t for t in stops],
                lambda t, a: sleeve if t < .42 else limbs, sides=8,
                caps=1, crisp=True, gloss=.15)
    with m.skin(side + 'Hand'):
        m.ball(hand, (.106, .096, .100), limbs, segs=9, rings=6, gloss=.12)
        m.ball(hand + Vector((.030 * s, .088, .03)), (.062, .042, .042), limbs, segs=6, rings=4, gloss=.12)


def leg_of(m, o, at, side, s, limbs):
    hip, foot = at[side + 'UpLeg'], at[side + 'Foot']
    with m.skin(leg(side, hip)):
        stops = (0, .15, .30, .45, .60, .80, 1)
        m.sweep([hip.lerp(foot, t) for t in stops], [.130 - .040 * t - .014 * t ** 6 for t in stops],
                lambda t, a: o['trunks'] if t < .42 and not o['hood'] else limbs, sides=8, caps=1, crisp=True,
                gloss=.15)
    upper, sole = (limbs, o['suit2']) if o['hood'] else (o['shoes'], 'cream')
    if o['hood'] in ('penguin', 'chick'):
        upper, sole = 'mango', '#FFC078'
    if o['hood'] == 'cow':
        upper, sole = 'ink', '#FFB3C8'
    with m.skin(side + 'Foot'), m.at(Matrix.Translation(foot) @ R('X', FOOT_PITCH)):
        m.ball((0, .048, -.025), (.112, .172, .100), lambda i, j: sole if i < 2 else upper, segs=10, rings=6,
               crisp=True, gloss=.2)


def crown_height(m, head):
    """Of a crown that sits on hair or hat; ears, horns and bobbles look out of it."""
    tree = BVHTree.FromPolygons(m.points, [face[0] for face in m.faces])
    rim = [head + Vector((.29 * cos(a), .29 * sin(a), 3)) for a in (i * tau / 24 for i in range(24))]
    return median(tree.ray_cast(p, Vector((0, 0, -1)))[0].z for p in rim) - head.z


def write(who, path, near=True):
    m, at = figure(who)
    crown = crown_height(m, at['Head'])
    if not near:
        m = simplified(lambda: figure(who, limbs=False)[0], 0, 480)()
        m.add(Model.far(lambda: figure(who, body=False)[0], .46, .16)())
    file = glb.Glb()
    root, joints = file.node('Rider'), [(n, PARENT[n], at[n]) for n in NAMES]
    nodes = rig.add_joints(file, root, joints)
    file.node('Seat', root)                                     # rings: same origin as the rider
    file.node('Wing', root, (0, .06, 1.48))                     # gliders: midway between the lifted hands
    file.node('HeadTop', nodes['Head'], (0, 0, .82))            # dizzy stars
    file.node('Crown', nodes['Head'], (0, 0, crown))
    for side, s in (('Left', -1), ('Right', 1)):
        file.node(side + 'Grip', nodes[side + 'Hand'], (.05 * s, 0, 0))
    rig.add_body(file, root, who, m.arrays(occlusion=.5, least=.3), joints, nodes)
    file.write(path)
    return m.triangles()


RIGGED = {f'rider_{who}{"_far" * (not near)}': lambda path, who=who, near=near: write(who, path, near)
          for who in RIDERS for near in (True, False)}
