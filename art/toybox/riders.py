"""The riders: one parametric figure in the skeleton's rest pose, bound to its joints."""
import math

from mathutils import Matrix, Vector

from . import glb, rig
from .heads import HAIR, HATS, HOODS, Head, beard, ears, egg, face, spike, tache, through
from .mesh import Model, R, T, TAU, facing, rad, rise

from .skeleton import FOOT_PITCH, HIPS, NAMES, PARENT, arm, leg, places, torso

DEFAULTS = dict(skin='skin1', hair='hair_brown', style=None, top='sun', trunks='sky', belly=1.0, tall=1.0, broad=1.0, wide=1.0,
                lashes=False, hat=None, hood=None, beard=False, tache=False, brow=None, iris='#7A4BD0', suit='lime', suit2='white',
                hat_colour='coral', ribbon='sun', shoes='coral')
# proportions, colours, outfit, hair, headwear; everyone differs from behind
RIDERS = dict(
    pip=dict(skin='skin1', hair='hair_ginger', style='tuft', top='sun', trunks='#1FA3F5', outfit='vest', hat='goggles',
             hat_colour='#18B7E8', iris='#2E9BE8'),
    nia=dict(skin='skin4', hair='hair_black', style='buns', top='berry', trunks='berry', outfit='dots', lashes=True, shoes='sun',
             iris='#B5652B', wide=.97),
    gus=dict(skin='skin1', hair='hair_grey', top='coral', trunks='coral', outfit='stripes', belly=1.24, beard=True, shoes='#1FB6A8',
             hat='swimcap', hat_colour='#1FB6A8', iris='#3E7BD6'),
    fen=dict(skin='skin2', hair='hair_brown', outfit='plush', hood='frog', suit='#6CCB2E', suit2='#E8FFB0', iris='#4B8B2A'),
    liv=dict(skin='skin2', hair='hair_blond', style='braids', top='mint', trunks='mint', outfit='swimsuit', hat='straw', shoes='berry',
             ribbon='berry', tall=1.12, belly=.90, lashes=True, iris='#1E9E7A', wide=.96),
    max=dict(skin='skin5', hair='hair_black', style='afro', top='mango', trunks='#2D6BEB', outfit='rash', hat='mask', shoes='sun',
             iris='#8A4A22'),
    pol=dict(skin='skin1', hair='hair_black', outfit='plush', hood='penguin', suit='#2B4FC7', suit2='#FFFFFF', belly=1.12,
             iris='#3A3A8A'),
    bo=dict(skin='skin3', hair='hair_brown', style='cropped', top='white', trunks='coral', outfit='guard', hat='cap', belly=1.08, tall=1.10,
            broad=1.16, tache=True, iris='#6B3F1E'),
    zoe=dict(skin='skin3', hair='hair_pink', style='pigtails', top='grape', trunks='grape', outfit='swimsuit', lashes=True,
             iris='#1E9E7A', wide=.97, shoes='mint'),
    finn=dict(skin='skin2', hair='hair_blond', style='mop', top='coral', trunks='#2D6BEB', outfit='rash', hat='fincap',
              hat_colour='#3D8BF7', shoes='sky', iris='#1FA3F5'),
    rex=dict(skin='skin1', hair='hair_brown', outfit='plush', hood='dinosaur', suit='#8A5CF5', suit2='#E9D9FF', iris='#6B3F1E'),
    ollie=dict(skin='skin4', hair='hair_black', outfit='plush', hood='bunny', suit='#FF7DB8', suit2='#FFE3F2', iris='#3A3A8A'),
)


class Torso:
    """The body's surface: a pear whose waist, belly and shoulders vary."""
    PROFILE = [(-.185, 0), (-.17, .135), (-.13, .205), (-.05, .245), (.03, .262), (.10, .255), (.17, .238), (.24, .224), (.31, .205),
               (.375, .165), (.42, .10), (.44, .0)]

    def __init__(self, o):
        self.o = o

    def at(self, angle, z, off=0.0):
        """Point at an angle (90 = front) and a height above the hips, before the stretch of tall figures."""
        o, a = self.o, rad(angle)
        r = through(self.PROFILE, z)
        r *= (1 + (o['belly'] - 1) * math.exp(-((z - .05) / .16) ** 2))
        chest = 1 + (o['broad'] - 1) * math.exp(-((z - .28) / .14) ** 2)
        return Vector(((r * chest * 1.04 + off) * math.cos(a), (r * .94 + off) * math.sin(a), z * (o['tall'] if z > 0 else 1)))

    def bands(self, m, bands, segs=14, bottom=-.185, **k):
        """Rings of colour: (height, colour up to there) from the bottom."""
        rows, colours = [], []
        for top, colour in bands:
            steps = max(1, round((top - bottom) / .085))
            for i in range(steps):
                rows.append(bottom + (top - bottom) * i / steps)
                colours.append(colour)
            bottom = top
        rows.append(bottom)
        m.patch([[self.at(90, z)] if abs(z + .185) < .001 or z > .439 else [self.at(360 * j / segs, z) for j in range(segs)]
                 for z in rows], lambda i, j: colours[i], close=True, crisp=True, **{'gloss': .16, **k})

    def spot(self, m, angle, z, w, h, colour, off=.006, segs=10, bulge=.008, **k):
        """A round patch on the cloth: half width in degrees, half height in metres."""
        rim = [self.at(angle + w * math.cos(TAU * j / segs), z + h * math.sin(TAU * j / segs), off) for j in range(segs)]
        m.patch([rim, [self.at(angle, z, off + bulge)]], colour, close=True, gloss=.08, **k)

    def strap(self, m, x, colour, r=.036, front=True, back=True):
        """Over one shoulder."""
        line = [(.185, .265), (.150, .350), (.0, .402), (-.150, .350), (-.185, .265)][0 if front else 2:5 if back else 3]
        m.sweep([(x * (1 if abs(y) > .1 else .95), y, z * self.o['tall']) for y, z in line], r, colour, sides=5, caps=0)


def star(m, at, turn, r, colour='white'):
    """A raised star whose face looks along the turned Z axis."""
    rim = [((r if q % 2 == 0 else r * .48) * math.cos(TAU * q / 10 + TAU / 4), (r if q % 2 == 0 else r * .48) * math.sin(TAU * q / 10 + TAU / 4), 0)
           for q in range(10)]
    with m.at(T(*at) @ turn):
        m.patch([[(x, y, -.02) for x, y, _ in rim], rim, [(0, 0, r * .20)]], colour, close=True, gloss=.1)


# ------------------------------------------------------------------- outfits
def vest(m, t, o):
    """A puffy life vest in two cushions with a belt, a star on the back."""
    t.bands(m, [(.06, o['trunks'])])
    t.bands(m, [(.44, o['skin'])], bottom=.33)
    up, top = o['tall'], o['top']
    profile = [(.255, .02), (.298, .035), (.312, .085), (.288, .125), (.300, .140), (.300, .175), (.288, .19), (.306, .24), (.280, .31),
               (.18, .37)]
    colours = [top, top, top, 'coral', 'coral', 'coral', top, top, top]
    m.patch([[(r * 1.05 * math.cos(TAU * j / 15), r * .97 * math.sin(TAU * j / 15), z * up) for j in range(15)] for r, z in profile],
            lambda i, j: 'cream' if j in (3, 4) else colours[i], close=True, crisp=True, gloss=.35)
    star(m, (0, -.305, .235 * up), R('X', 84), .088)


def dots(m, t, o):
    t.bands(m, [(.27, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        t.strap(m, .105 * s * o['broad'], o['top'])
    for a, z in ((90, .06), (52, .15), (128, .15), (20, .03), (160, .03), (270, .10), (232, .19), (308, .19), (200, .05), (340, .05), (270, .24)):
        t.spot(m, a, z, 9, .036, 'white', segs=8)


def swimsuit(m, t, o):
    """Crossed straps and a bow on the back."""
    t.bands(m, [(.27, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        x = .105 * s * o['broad']
        t.strap(m, x, o['top'], back=False)
        m.sweep([(x * .95, 0, .402 * o['tall']), (x * .9, -.135, .352 * o['tall']), (-x * .6, -.20, .24 * o['tall'])], .032, o['top'], sides=5, caps=0)
        b = t.at(270, .20, .03)
        m.sweep([b, b + Vector((.07 * s, -.03, .035)), b + Vector((.13 * s, -.02, .0)), b + Vector((.07 * s, -.02, -.03)), b],
                [.02, .035, .045, .035, .02], o['ribbon'], sides=5, caps=1, flat=.7, gloss=.2)
    m.ball(t.at(270, .20, .045), .034, o['ribbon'], segs=6, rings=4, gloss=.2)


def stripes(m, t, o):
    t.bands(m, [(-.02, o['trunks']), (.06, 'white'), (.13, o['top']), (.20, 'white'), (.27, o['top']), (.34, 'white'), (.39, o['top']), (.44, o['skin'])])


def rash(m, t, o):
    """A swim shirt with a broad band and a number on the back."""
    t.bands(m, [(.02, o['trunks']), (.09, o['top']), (.15, 'white'), (.44, o['top'])])
    star(m, t.at(270, .255, .012), R('X', 80), .075)


def guard(m, t, o):
    """Lifeguard: white shirt, whistle, a lifebuoy on the back."""
    t.bands(m, [(.0, o['trunks']), (.36, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        t.strap(m, .115 * s * o['broad'], o['top'], .045)
    m.ball(t.at(90, .17, .01), (.035, .03, .03), 'gold', segs=8, rings=5, gloss=.6)
    with m.at(facing((0, -1, .1), t.at(270, .20, .012))):
        m.torus(.075, .032, lambda i, j: 'coral' if (i // 2) % 2 else 'white', segs=16, sides=4, crisp=True, gloss=.3)


def plush(m, t, o):
    """Animal suit: a pale belly in front, and each animal's own back."""
    t.bands(m, [(.44, o['suit'])], gloss=.12)
    rows = [[t.at(90 + 46 * q * math.cos(TAU * j / 16), .125 + .17 * q * math.sin(TAU * j / 16), .008 + .01 * (1 - q * q)) for j in range(16)]
            for q in (1, .6)]
    m.patch(rows + [[t.at(90, .125, .018)]], o['suit2'], close=True, gloss=.1)
    kind = o['hood']
    if kind == 'frog':
        for a, z, r in ((250, .22, 1), (292, .13, 1.25), (262, .05, .9), (225, .10, .8), (318, .24, .8)):
            t.spot(m, a, z, 11 * r, .045 * r, '#4FA61C')
    elif kind == 'dinosaur':
        for z, k in ((.29, 1.0), (.14, 1.1)):
            b = t.at(270, z, -.02)
            spike(m, b, b + Vector((0, -.15 * k, .06)), .075 * k)
    elif kind == 'bunny':
        m.ball(t.at(270, .06, .05), .095, o['suit2'], segs=9, rings=6, gloss=.05)
        star(m, t.at(270, .24, .012), R('X', 80), .07, o['suit2'])
    elif kind == 'penguin':                                   # a red scarf with one end on the back
        ring = [t.at(a, .335, .035) for a in range(90, 451, 24)]
        m.sweep(ring, .055, 'coral', sides=6, caps=0, gloss=.1)
        b = t.at(285, .32, .05)
        m.sweep([b, b + Vector((.02, -.05, -.09)), b + Vector((.03, -.07, -.20))], [.05, .062, .065], lambda q, a: 'cream' if q > .8 else 'coral',
                sides=5, caps=1, flat=.5, crisp=True, gloss=.1)


OUTFITS = dict(vest=vest, dots=dots, swimsuit=swimsuit, stripes=stripes, rash=rash, guard=guard, plush=plush)


# ------------------------------------------------------------------- the figure
def figure(who):
    """The mesh of a rider and the rest places of its joints."""
    o = {**DEFAULTS, **RIDERS[who]}
    at = places(o['tall'], o['broad'])
    m = Model()
    limbs = o['suit'] if o['hood'] else o['skin']
    with m.at(T(0, 0, HIPS)), m.skin(lambda p: torso(p, o['tall'])), m.tint(rise(HIPS - .15, HIPS + .35, .25, .04)):
        OUTFITS[o['outfit']](m, Torso(o), o)
    for side, s in (('Left', -1), ('Right', 1)):
        arm_of(m, o, at, side, s, limbs)
        leg_of(m, o, at, side, s, limbs)
    with m.skin('Head'):
        h = Head((0, .02, HIPS + .43 * o['tall'] + .345), o['wide'])
        egg(m, h, o['skin'], 100 if o['hood'] else 150)
        face(m, h, o['skin'], o['brow'] or o['hair'], o['iris'], o['lashes'])
        if not o['hood'] and o['style'] not in ('braids', 'afro', 'mop'):
            ears(m, h, o['skin'])
        if o['beard']:
            beard(m, h, o['hair'])
        if o['tache']:
            tache(m, h, o['hair'])
        with m.tint(rise(h.c.z - .42, h.c.z + .5, .45, .10)):
            if o['style']:
                HAIR[o['style']](m, h, o, o['hair'])
            if o['hat']:
                HATS[o['hat']](m, h, o, o['hat_colour'])
            if o['hood']:
                HOODS[o['hood']](m, h, o)
    return m, at


def arm_of(m, o, at, side, s, limbs):
    shoulder, hand = at[side + 'Arm'], at[side + 'Hand']
    sleeve = o['top'] if o['outfit'] in ('rash', 'stripes') else limbs
    with m.skin(arm(side, shoulder)):
        stops = (0, .14, .28, .42, .56, .70, .85, 1)
        m.sweep([shoulder.lerp(hand, t) for t in stops], [.090 - .020 * t for t in stops], lambda t, a: sleeve if t < .42 else limbs, sides=8,
                caps=1, crisp=True, gloss=.15)
    with m.skin(side + 'Hand'):
        m.ball(hand, (.106, .096, .100), limbs, segs=9, rings=6, gloss=.12)
        m.ball(hand + Vector((.030 * s, .088, .03)), (.062, .042, .042), limbs, segs=6, rings=4, gloss=.12)


def leg_of(m, o, at, side, s, limbs):
    hip, foot = at[side + 'UpLeg'], at[side + 'Foot']
    with m.skin(leg(side, hip)):
        stops = (0, .15, .30, .45, .60, .80, 1)
        m.sweep([hip.lerp(foot, t) for t in stops], [.130 - .040 * t for t in stops],
                lambda t, a: o['trunks'] if t < .42 and not o['hood'] else limbs, sides=8, caps=1, crisp=True, gloss=.15)
    upper, sole = {'penguin': ('mango', '#FFC078')}.get(o['hood'], (o['suit'], o['suit2']) if o['hood'] else (o['shoes'], 'cream'))
    with m.skin(side + 'Foot'), m.at(Matrix.Translation(foot) @ R('X', FOOT_PITCH)):
        m.ball((0, .055, -.03), (.110, .168, .094), lambda i, j: sole if i < 2 else upper, segs=10, rings=6, crisp=True, gloss=.2)


def write(who, path):
    m, at = figure(who)
    file = glb.Glb()
    root, joints = file.node('Rider'), [(n, PARENT[n], at[n]) for n in NAMES]
    nodes = rig.add_joints(file, root, joints)
    file.node('Seat', root)                                     # rings: same origin as the rider
    file.node('Wing', root, (0, .06, 1.48))                     # gliders: midway between the lifted hands
    file.node('HeadTop', nodes['Head'], (0, 0, .82))            # crowns, stars
    for side, s in (('Left', -1), ('Right', 1)):
        file.node(side + 'Grip', nodes[side + 'Hand'], (.05 * s, 0, 0))
    rig.add_body(file, root, who, m.arrays(occlusion=.5, least=.3), joints, nodes)
    file.write(path)
    return m.triangles()
