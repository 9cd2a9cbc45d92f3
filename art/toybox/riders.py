"""The riders: one parametric figure in the skeleton's rest pose, bound to its joints."""
import math

from mathutils import Matrix, Vector

from . import glb
from .heads import HAIR, HATS, HOODS, Head, face
from .mesh import Model, R, T, TAU
from .skeleton import ARM, FOOT_PITCH, HIPS, LEG, LEG_WAY, NAMES, PARENT, arm, leg, places, torso

# proportions, colours, outfit, hair, headwear
RIDERS = dict(
    pip=dict(skin='skin1', hair='hair_ginger', style='tuft', top='sun', trunks='#1FA3F5', outfit='vest', hat='goggles',
             hat_colour='#18B7E8', iris='#2E9BE8'),
)
DEFAULTS = dict(skin='skin1', hair='hair_brown', style='short', top='sun', trunks='sky', outfit='vest', belly=1.0, tall=1.0,
                broad=1.0, wide=1.0, lashes=False, hat=None, hood=None, beard=False, tache=False, brow=None,
                iris='#7A4BD0', suit='lime', suit2='white', hat_colour='coral', ribbon='sun', shoes='coral')


def figure(who):
    """The mesh of a rider and the rest places of its joints."""
    o = {**DEFAULTS, **RIDERS[who]}
    at = places(o['tall'], o['broad'])
    m = Model()
    limbs = o['suit'] if o['hood'] else o['skin']
    with m.at(T(0, 0, HIPS)), m.skin(lambda p: torso(p, o['tall'])):
        body(m, o)
    for side, s in (('Left', -1), ('Right', 1)):
        arm_of(m, o, at, side, s, limbs)
        leg_of(m, o, at, side, s, limbs)
    with m.skin('Head'):
        h = Head((0, .02, HIPS + .43 * o['tall'] + .345), o['wide'])
        rows = []
        for i in range(11):
            a = math.pi * i / 10 - math.pi / 2
            c, z = math.cos(a), math.sin(a)
            rows.append([h.at((0, 0, z))] if i in (0, 10) else
                        [h.at((c * math.cos(TAU * j / 18), c * math.sin(TAU * j / 18), z)) for j in range(18)])
        m.patch(rows, o['skin'], close=True, gloss=.18)
        face(m, h, o['skin'], o['brow'] or o['hair'], o['iris'], o['lashes'])
        if not o['hood'] and o['style'] not in ('braids', 'afro'):
            for s in (-1, 1):
                m.ball(h.at((s, -.05, -.12), .005), (.055, .075, .095), o['skin'], segs=6, rings=4, gloss=.1)
        if o['style'] in HAIR:
            HAIR[o['style']](m, h, o, o['hair'])
        if o['hat']:
            HATS[o['hat']](m, h, o, o['hat_colour'])
        if o['hood']:
            HOODS[o['hood']](m, h, o)
    return m, at


def body(m, o):
    """A pear; the outfit is a colour function of height and angle."""
    profile = [(0, -.185), (.13, -.175), (.205, -.13), (.245, -.05), (.262, .03), (.255, .10), (.238, .17), (.224, .24),
               (.205, .31), (.165, .375), (.10, .42), (0, .44)]
    top, trunks, skin, segs = o['top'], o['trunks'], o['skin'], 14
    rows = []
    for r, z in profile:
        belly = 1 + (o['belly'] - 1) * math.exp(-((z - .05) / .16) ** 2)
        chest = 1 + (o['broad'] - 1) * math.exp(-((z - .28) / .14) ** 2)
        z *= o['tall'] if z > 0 else 1
        rows.append([(0, 0, z)] if r == 0 else
                    [(r * belly * chest * math.cos(TAU * j / segs) * 1.04, r * belly * math.sin(TAU * j / segs) * .94, z)
                     for j in range(segs)])

    def cloth(i, j):
        if o['outfit'] == 'suit':
            return o['suit2'] if math.sin((j + .5) / segs * TAU) > .45 and 2 <= i <= 8 else o['suit']
        if i <= 3:
            return trunks
        return {'vest': top if i <= 9 else skin, 'stripes': skin if i >= 9 else ('white' if i % 2 else top),
                'guard': top if i <= 8 else skin, 'rash': 'white' if i == 5 else top}.get(o['outfit'], top if i <= 7 else skin)
    m.patch(rows, cloth, close=True, crisp=True, gloss=.16)
    if o['outfit'] == 'vest':                                   # a puffy life vest with a star on the back
        ring = [(.255, .03), (.300, .05), (.312, .12), (.298, .20), (.282, .28), (.235, .345), (.18, .36)]
        m.patch([[(r * 1.05 * math.cos(TAU * j / 16), r * .97 * math.sin(TAU * j / 16), z * o['tall']) for j in range(16)]
                 for r, z in ring], lambda i, j: 'cream' if j in (3, 4) else ('coral' if i == 2 else top), close=True,
                crisp=True, gloss=.35)
        star = [((.088 if q % 2 == 0 else .042) * math.cos(TAU * q / 10 + .314),
                 (.088 if q % 2 == 0 else .042) * math.sin(TAU * q / 10 + .314), .012) for q in range(10)]
        with m.at(T(0, -.288, .205 * o['tall']) @ R('X', 96)):
            m.patch([star, [(0, 0, .03)]], 'white', close=True, gloss=.1)


def arm_of(m, o, at, side, s, limbs):
    shoulder, hand = at[side + 'Arm'], at[side + 'Hand']
    sleeve = o['top'] if o['outfit'] in ('rash', 'stripes') else limbs
    with m.skin(arm(side, shoulder)):
        count = 7
        m.sweep([shoulder.lerp(hand, i / (count - 1)) for i in range(count)],
                [.088 - .018 * i / (count - 1) for i in range(count)],
                lambda t, a: sleeve if t < .45 else limbs, sides=8, caps=2, crisp=True, gloss=.15)
    with m.skin(side + 'Hand'):
        m.ball(hand, (.104, .094, .100), limbs, segs=9, rings=6, gloss=.12)
        m.ball(hand + Vector((.035 * s, .085, .03)), (.058, .040, .040), limbs, segs=6, rings=4, gloss=.12)


def leg_of(m, o, at, side, s, limbs):
    hip, foot = at[side + 'UpLeg'], at[side + 'Foot']
    with m.skin(leg(side, hip)):
        count = 7
        m.sweep([hip.lerp(foot, i / (count - 1)) for i in range(count)],
                [.128 - .036 * i / (count - 1) for i in range(count)],
                lambda t, a: o['trunks'] if t < .45 and not o['hood'] else limbs, sides=8, caps=2, crisp=True, gloss=.15)
    upper, sole = {'penguin': ('mango', '#FFC078'), 'frog': (o['suit'], o['suit2'])}.get(o['hood'], (o['shoes'], 'cream'))
    with m.skin(side + 'Foot'), m.at(Matrix.Translation(foot) @ R('X', FOOT_PITCH)):
        m.ball((0, .055, -.03), (.108, .165, .092), lambda i, j: sole if i < 2 else upper, segs=9, rings=6, crisp=True,
               gloss=.2)


def write(who, path):
    m, at = figure(who)
    file = glb.Glb()
    root, nodes = file.node('Rider'), {}
    for name in NAMES:
        parent = PARENT[name]
        nodes[name] = file.node(name, nodes[parent] if parent else root, at[name] - at[parent] if parent else at[name])
    file.node('Seat', root)                                     # rings: same origin as the rider
    file.node('Wing', root, (0, .06, 1.48))                     # gliders: midway between the lifted hands
    file.node('HeadTop', nodes['Head'], (0, 0, .82))            # crowns, stars
    for side, s in (('Left', -1), ('Right', 1)):
        file.node(side + 'Grip', nodes[side + 'Hand'], (.05 * s, 0, 0))
    mesh = file.mesh(who, m.arrays(occlusion=.5), NAMES)
    skin = file.skin([nodes[n] for n in NAMES], [at[n] for n in NAMES])
    file.node('Body', root, mesh=mesh, skin=skin)
    file.write(path)
    return m.triangles()
