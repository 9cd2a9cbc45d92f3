"""Small wings of about 3.5 m span, at most 600 triangles. Origin: midway between the two grips, 1.24 m apart."""
import math

from mathutils import Vector

from .mesh import Model, R, T, TAU, rad, through_points

UP, GRIP = .78, .62                             # wing above the grips, half the distance between them


def grips(m, colour='coral', tops=None, cords=(-.14, .14)):
    """Two handles and their cords; tops(side, y): where a cord meets the wing."""
    for s in (-1, 1):
        m.sweep([(GRIP * s, -.17, 0), (GRIP * s, .17, 0)], .052, colour, sides=6, caps=1, gloss=.4)
        for y in cords if tops else ():
            m.sweep([(GRIP * s, y, 0), tops(s, y)], .022, 'white', sides=3, caps=0)


def wing(m, stations, colour, **k):
    """stations: (x, front y, back y, z, thickness) from tip to tip; a soft pillow lofted through them."""
    rows = []
    for x, front, back, z, thick in stations:
        c, h = (front + back) / 2, (front - back) / 2
        rows.append([(x, c + h * math.cos(rad(a)), z + thick * math.sin(rad(a)) * (1 if a < 180
            else .35) + .10 * h * math.sin(rad(a / 2)) ** 2)
                     for a in (0, 40, 90, 140, 180, 225, 270, 315)])
    first, last = stations[0], stations[-1]
    ends = [[(s[0], (s[1] + s[2]) / 2, s[3])] for s in (first, last)]
    m.patch([ends[0], *rows, ends[1]], colour, close=True, crisp=True, **k)


def kite():
    """Swept triangle with candy panels and a keel."""
    m, stations = Model(), []
    for i in range(15):
        x = -1.70 + 3.4 * i / 14
        q = abs(x) / 1.70
        stations.append((x, 1.0 - 1.15 * q, -.80 - .30 * q, UP + .36 - .42 * q * q, .11 * (1 - .75 * q)))
    panels = ('sun', 'sun', 'sun', 'coral', 'coral', 'white', 'sky', 'sky', 'sky', 'sky', 'white', 'coral', 'coral',
              'sun', 'sun', 'sun')
    wing(m, stations, lambda i, j: 'white' if j > 4 else panels[i], gloss=.15)
    m.tube([(0, 1.08, UP + .36), (0, .2, UP + .49), (0, -.72, UP + .40)], [.05, .060, .03], 'sun', n=5, sides=6, caps=1)
    grips(m, tops=lambda s, y: (.52 * s, y * 2, UP + .30))
    for s in (-1, 1):                                         # ribbons on the tips
        m.sweep([(1.68 * s, -.60, UP - .05), (1.74 * s, -.85, UP - .10), (1.70 * s, -1.12, UP - .04)], [.03, .05, .05],
                'berry', sides=4, caps=1, flat=.4)
    return m


def manta():
    """A friendly ray."""
    m, stations = Model(), []
    for i in range(15):
        x = -1.75 + 3.5 * i / 14
        q = abs(x) / 1.75
        stations.append((x, .66 - .66 * q ** 1.6 - (.08 if i == 7 else 0), -.62 + .50 * q ** .8,
                         UP + .26 + .18 * math.sin(q * 3.0) - .10 * q, .18 * (1 - q) ** .7 + .03))
    back = lambda i: '#7CE7FF' if i in (0, 1, 14, 15) else '#4C8BFF' if 5 <= i <= 10 else '#3E7BFF'
    wing(m, stations, lambda i, j: 'white' if j >= 4 else back(i), gloss=.5)
    for s in (-1, 1):
        m.tube([(.22 * s, .48, UP + .27), (.29 * s, .76, UP + .25), (.20 * s, .94, UP + .20)], [.09, .07, .02],
               '#3E7BFF', n=4, sides=6, caps=1)
        m.ball((.34 * s, .46, UP + .44), (.085, .06, .095), 'ink', segs=6, rings=4, gloss=.3)
        m.ball((.355 * s, .50, UP + .485), .032, 'white', segs=5, rings=3, glow=1)
        m.ball((.80 * s, -.02, UP + .47), (.12, .11, .03), '#BDF1FF', segs=6, rings=2)
    m.tube([(0, -.55, UP + .28), (0, -1.0, UP + .32), (.06, -1.5, UP + .22)], [.07, .04, .012], '#3E7BFF', n=5, sides=5,
           caps=1)
    grips(m, 'sun', lambda s, y: (.52 * s, y * 1.6, UP + .22))
    return m


def foil():
    """An arch of puffy cells."""
    m = Model()
    for i in range(7):
        a = (i - 3) * 19
        x, z = 1.9 * math.sin(rad(a)), UP + .42 - 1.9 * (1 - math.cos(rad(a))) * .8
        with m.at(T(x, 0, z) @ R('Y', a)):
            m.ball((0, 0, 0), (.37, .56, .15), ('lime', 'white', 'berry', 'sun', 'berry', 'white', 'lime')[i], segs=9,
                   rings=5, gloss=.35)
        if i in (0, 2, 4, 6):
            m.sweep([(GRIP * (1 if i > 3 else -1), 0, 0), (x, 0, z - .06)], .020, 'white', sides=3, caps=0)
    grips(m)
    return m


def umbrella():
    """A big beach umbrella on a crossbar."""
    m = Model()
    profile = [(1.50, 0), (1.47, .07), (1.18, .32), (.72, .52), (.28, .62), (0, .65)]
    rows = []
    for r, z in profile:                                      # the hem hangs in scallops between the ribs
        rows.append([(0, 0, UP + .10 + z)] if r == 0 else
                    [(r * (.94 if j % 2 else 1) * math.cos(TAU * j / 16),
                      r * (.94 if j % 2 else 1) * .82 * math.sin(TAU * j / 16),
                      UP + .10 + z + (.05 if j % 2 and z < .1 else 0)) for j in range(16)])
    m.patch(rows, lambda i, j: 'white' if (j // 2) % 2 else ('coral', 'coral', 'coral', 'coral', 'sun')[i], close=True,
            crisp=True, gloss=.3)
    inner = [[(x * .99, y * .99, z - .02) for x, y, z in row] for row in rows]
    m.patch([inner[0], inner[2], inner[-1]], lambda i, j: '#FFE3D6' if (j // 2) % 2 else 'coral', close=True,
            crisp=True, flip=True, gloss=.1)
    m.ball((0, 0, UP + .80), .075, 'sun', segs=8, rings=5, gloss=.5)
    m.sweep([(0, 0, UP + .70), (0, 0, .06)], .038, 'cream', sides=6, caps=0)
    m.sweep([(-GRIP, 0, 0), (0, 0, .06), (GRIP, 0, 0)], .036, 'cream', sides=6, caps=0)
    grips(m, 'sky')
    return m


def butterfly():
    m = Model()
    for s in (-1, 1):
        for outline, colour, spot in (([(.06, .10), (.55, .86), (1.25, 1.10), (1.72, .82), (1.66, .30), (1.10, -.02),
                                        (.45, -.06)], 'mango', 'sun'),
                                      ([(.06, -.06), (.45, -.10), (1.05, -.12), (1.36, -.45), (1.16, -.88), (.70, -.92),
                                        (.30, -.52)], 'berry', '#FFB3D9')):
            ring = [Vector((x * s, y, UP + .24 + .30 * x - .10 * x * x)) for x, y in outline]
            ring = [through_points([*(Vector((*p, 0)) for p in ring), Vector((*ring[0], 0))],
                                   i / 15).xyz for i in range(15)]
            c = sum(ring, Vector()) / len(ring)
            scale = lambda k, up: [c + (p - c) * k + Vector((0, 0, up)) for p in ring]
            bands = [scale(1, 0), scale(.92, .05), scale(.52, .085), [c + Vector((0, 0, .09))]]
            m.patch(bands, lambda i, j: (colour, colour, spot)[i], close=True, crisp=True, gloss=.35, flip=s > 0)
            m.patch([bands[0], [c - Vector((0, 0, .03))]], spot, close=True, gloss=.2, flip=s < 0)
    m.tube([(0, .62, UP + .30), (0, .1, UP + .32), (0, -.75, UP + .22)], [.13, .11, .05], 'grape', n=5, sides=7, caps=1,
           gloss=.4)
    m.ball((0, .72, UP + .34), (.155, .14, .145), 'grape', segs=8, rings=4, gloss=.4)
    for s in (-1, 1):
        m.tube([(.05 * s, .80, UP + .45), (.12 * s, .95, UP + .62), (.26 * s, 1.0, UP + .68)], [.018, .018, .045],
               'grape', n=4, sides=3, caps=1)
    grips(m, 'sun', lambda s, y: (.50 * s, y * 1.6, UP + .32))
    return m


GLIDERS = dict(kite=kite, manta=manta, foil=foil, umbrella=umbrella, butterfly=butterfly)
MODELS = {f'glider_{name}': (f, .5) for name, f in GLIDERS.items()}
