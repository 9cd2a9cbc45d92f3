"""Small wings of about 3.5 m span, at most 600 triangles. Origin: midway between the two grips, 1.24 m apart."""
import math

from mathutils import Vector

from .mesh import Model, R, T, TAU, rad, through_points
from .simplify import simplified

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


def kite(tip='sun', outer='coral', middle='sky', keel='sun', ribbon='berry'):
    """Swept triangle with candy panels and a keel."""
    def build():
        m, stations = Model(), []
        for i in range(15):
            x = -1.70 + 3.4 * i / 14
            q = abs(x) / 1.70
            stations.append((x, 1.0 - 1.15 * q, -.80 - .30 * q, UP + .36 - .42 * q * q, .11 * (1 - .75 * q)))
        panels = [tip] * 3 + [outer] * 2 + ['white'] + [middle] * 4 + ['white'] + [outer] * 2 + [tip] * 3
        wing(m, stations, lambda i, j: 'white' if j > 4 else panels[i], gloss=.15)
        m.tube([(0, 1.08, UP + .36), (0, .2, UP + .49), (0, -.72, UP + .40)], [.05, .060, .03], keel, n=5, sides=6,
               caps=1)
        grips(m, tops=lambda s, y: (.52 * s, y * 2, UP + .30))
        for s in (-1, 1):                                     # ribbons on the tips
            m.sweep([(1.68 * s, -.60, UP - .05), (1.74 * s, -.85, UP - .10), (1.70 * s, -1.12, UP - .04)],
                    [.03, .05, .05], ribbon, sides=4, caps=1, flat=.4)
        return m
    return build


def manta(back='#3E7BFF', light='#4C8BFF', tip='#7CE7FF'):
    """A friendly ray."""
    def build():
        m, stations = Model(), []
        for i in range(15):
            x = -1.75 + 3.5 * i / 14
            q = abs(x) / 1.75
            stations.append((x, .66 - .66 * q ** 1.6 - (.08 if i == 7 else 0), -.62 + .50 * q ** .8,
                             UP + .26 + .18 * math.sin(q * 3.0) - .10 * q,
                             .18 * (1 - q) ** .7 + .03))
        above = lambda i: tip if i in (0, 1, 14, 15) else light if 5 <= i <= 10 else back
        wing(m, stations, lambda i, j: 'white' if j >= 4 else above(i), gloss=.5)
        for s in (-1, 1):
            m.tube([(.22 * s, .48, UP + .27), (.29 * s, .76, UP + .25), (.20 * s, .94, UP + .20)], [.09, .07, .02],
                   back, n=4, sides=6, caps=1)
            m.ball((.34 * s, .46, UP + .44), (.085, .06, .095), 'ink', segs=6, rings=4, gloss=.3)
            m.ball((.355 * s, .50, UP + .485), .032, 'white', segs=5, rings=3, glow=1)
            m.ball((.80 * s, -.02, UP + .47), (.12, .11, .03), tip, segs=6, rings=2)
        m.tube([(0, -.55, UP + .28), (0, -1.0, UP + .32), (.06, -1.5, UP + .22)], [.07, .04, .012], back, n=5, sides=5,
               caps=1)
        grips(m, 'sun', lambda s, y: (.52 * s, y * 1.6, UP + .22))
        return m
    return build


def foil(*cells):
    """An arch of seven puffy cells, coloured from the middle outwards."""
    def build():
        m = Model()
        for i in range(7):
            a = (i - 3) * 19
            x, z = 1.9 * math.sin(rad(a)), UP + .42 - 1.9 * (1 - math.cos(rad(a))) * .8
            with m.at(T(x, 0, z) @ R('Y', a)):
                m.ball((0, 0, 0), (.37, .56, .15), cells[abs(i - 3)], segs=9, rings=5, gloss=.35)
            if i in (0, 2, 4, 6):
                m.sweep([(GRIP * (1 if i > 3 else -1), 0, 0), (x, 0, z - .06)], .020, 'white', sides=3, caps=0)
        grips(m)
        return m
    return build


def umbrella(*panels, lining='#FFE3D6', top='sun'):
    """A big beach umbrella on a crossbar, its eight panels in turn."""
    def build():
        m = Model()
        profile = [(1.50, 0), (1.47, .07), (1.18, .32), (.72, .52), (.28, .62), (0, .65)]
        rows = []
        for r, z in profile:                                  # the hem hangs in scallops between the ribs
            rows.append([(0, 0, UP + .10 + z)] if r == 0 else
                        [(r * (.94 if j % 2 else 1) * math.cos(TAU * j / 16),
                          r * (.94 if j % 2 else 1) * .82 * math.sin(TAU * j / 16),
                          UP + .10 + z + (.05 if j % 2 and z < .1 else 0)) for j in range(16)])
        m.patch(rows, lambda i, j: top if i == 4 else panels[(j // 2) % len(panels)], close=True, crisp=True, gloss=.3)
        inner = [[(x * .99, y * .99, z - .02) for x, y, z in row] for row in rows]
        m.patch([inner[0], inner[2], inner[-1]], lining, close=True, flip=True, gloss=.1)
        m.ball((0, 0, UP + .80), .075, top, segs=8, rings=5, gloss=.5)
        m.sweep([(0, 0, UP + .70), (0, 0, .06)], .038, 'cream', sides=6, caps=0)
        m.sweep([(-GRIP, 0, 0), (0, 0, .06), (GRIP, 0, 0)], .036, 'cream', sides=6, caps=0)
        grips(m, 'sky')
        return m
    return build


def butterfly(fore='mango', fore_spot='sun', hind='berry', hind_spot='#FFB3D9', body='grape'):
    def build():
        m = Model()
        for s in (-1, 1):
            for outline, colour, spot in (([(.06, .10), (.55, .86), (1.25, 1.10), (1.72, .82), (1.66, .30),
                                            (1.10, -.02),
                                            (.45, -.06)], fore, fore_spot),
                                          ([(.06, -.06), (.45, -.10), (1.05, -.12), (1.36, -.45), (1.16, -.88),
                                            (.70, -.92),
                                            (.30, -.52)], hind, hind_spot)):
                ring = [Vector((x * s, y, UP + .24 + .30 * x - .10 * x * x)) for x, y in outline]
                ring = [through_points([*(Vector((*p, 0)) for p in ring), Vector((*ring[0], 0))],
                                       i / 15).xyz for i in range(15)]
                c = sum(ring, Vector()) / len(ring)
                scale = lambda k, up: [c + (p - c) * k + Vector((0, 0, up)) for p in ring]
                bands = [scale(1, 0), scale(.92, .05), scale(.52, .085), [c + Vector((0, 0, .09))]]
                m.patch(bands, lambda i, j: (colour, colour, spot)[i], close=True, crisp=True, gloss=.35, flip=s > 0)
                m.patch([bands[0], [c - Vector((0, 0, .03))]], spot, close=True, gloss=.2, flip=s < 0)
        m.tube([(0, .62, UP + .30), (0, .1, UP + .32), (0, -.75, UP + .22)], [.13, .11, .05], body, n=5, sides=7,
               caps=1,
               gloss=.4)
        m.ball((0, .72, UP + .34), (.155, .14, .145), body, segs=8, rings=4, gloss=.4)
        for s in (-1, 1):
            m.tube([(.05 * s, .80, UP + .45), (.12 * s, .95, UP + .62), (.26 * s, 1.0, UP + .68)], [.018, .018, .045],
                   body, n=4, sides=3, caps=1)
        grips(m, 'sun', lambda s, y: (.50 * s, y * 1.6, UP + .32))
        return m
    return build


# ------------------------------------------------------------------- creatures
def flyer(top, tip, belly, span=1.7, chord=.62, scallops=0, beak='mango', ears=None, tail=None, bars=None):
    """A winged friend: bird, bat or dragon. `bars` is the colour of every other feather."""
    def build():
        m, stations, n = Model(), [], 15
        for i in range(n):
            x = -span + 2 * span * i / (n - 1)
            q = abs(x) / span
            notch = .20 * abs(math.sin(q * scallops * math.pi)) if scallops else 0
            stations.append((x, chord * (.75 - .60 * q ** 2.4), -chord * (1 - .90 * q ** 2.2) + notch * (1 - q),
                             UP + .26 + .26 * math.sin(q * 2.6) - .12 * q, .13 * (1 - q) ** .6 + .03))
        colour = lambda i: tip if i <= 3 or i >= n - 3 else bars if bars and i % 2 and i not in (7, 8) else top
        wing(m, stations, lambda i, j: belly if j >= 4 else colour(i), gloss=.3)
        m.tube([(0, .50, UP + .34), (0, 0, UP + .32), (0, -.62, UP + .26)], [.17, .20, .07], top, n=5, sides=6, caps=1,
               gloss=.3)
        h = Vector((0, .68, UP + .42))
        m.ball(h, (.255, .240, .235), top, segs=8, rings=5, gloss=.3)
        if beak:
            m.tube([h + Vector((0, .17, -.01)), h + Vector((0, .31, -.03)), h + Vector((0, .36, -.10))],
                   [.085, .060, .012], beak, n=4, sides=6, caps=1, gloss=.4)
        for s in (-1, 1):
            m.ball(h + Vector((.105 * s, .155, .065)), (.055, .045, .070), 'ink', segs=6, rings=3, gloss=.4)
            if ears:
                m.sweep([h + Vector((.11 * s, -.02, .13)), h + Vector((.17 * s, -.05, .35))], [.075, .012], ears,
                        sides=4, caps=1, gloss=.3)
            if tail:
                m.sweep([(.05 * s, -.55, UP + .27), (.14 * s, -1.05, UP + .30)], [.07, .09], tail, sides=4, caps=1,
                        flat=.35, gloss=.3)
        grips(m, 'sun', lambda s, y: (.50 * s, y * 1.4, UP + .30))
        return m
    return build


# ------------------------------------------------------------------- toys
def paper():
    """A folded paper plane with a red heart line."""
    m = Model()
    nose, keel = (0, 1.30, UP + .22), (0, -1.0, UP + .02)
    for s in (-1, 1):
        edge, fold = (1.55 * s, -1.05, UP + .46), (.14 * s, -1.0, UP + .40)
        for a, b, c, colour in ((nose, fold, edge, 'white'), (nose, keel, fold, '#DCE8FA')):
            m.patch([[a], [b, c]] if s < 0 else [[a], [c, b]], colour, gloss=.1)
            low = [tuple(Vector(p) - Vector((0, 0, .03))) for p in (a, b, c)]
            m.patch([[low[0]], [low[2], low[1]]] if s < 0 else [[low[0]], [low[1], low[2]]], '#C9D9F5', gloss=.1)
        m.sweep([(.45 * s, .50, UP + .30), (1.15 * s, -.72, UP + .42)], .035, 'coral', sides=4, caps=1)
    grips(m, 'sky', lambda s, y: (.50 * s, y * 2 - .2, UP + .30))
    return m


def nose_up(degrees):
    """Leans a flat thing back about its middle, so that who flies behind it sees its upper side."""
    return T(0, 0, UP + .40) @ R('X', degrees) @ T(0, 0, -UP - .40)


def leaf():
    """A tropical leaf, held by its stalk."""
    m, rows, n = Model(), [], 15
    for i in range(n):
        t = i / (n - 1)
        w = 1.15 * math.sin(math.pi * t ** .8) ** .7 * (1 - .12 * (i % 2))
        rows.append([(x * w, 1.35 - 2.7 * t, UP + .42 - .30 * abs(x) ** 1.5 * w - .35 * (t - .45) ** 2) for x in (-1,
            -.5, 0, .5, 1)])
    with m.at(nose_up(9)):
        m.cloth(rows, lambda i, j: (('leaf_deep', 'leaf'), ('leaf', 'grass'))[j in (1, 2)][i % 2], crisp=True, gloss=.3)
        m.tube([(0, 1.3, UP + .25), (0, 0, UP + .45), (0, -1.4, UP + .12)], [.015, .045, .055], 'lime', n=8, sides=5,
               caps=1)
    grips(m, 'wood', lambda s, y: (.45 * s, y * 2, UP + .30))
    return m


def balloons():
    """A bunch that carries a rider."""
    m = Model()
    for i, (x, y, z, r) in enumerate(((0, 0, 1.05, .46), (-.62, .10, .70, .40), (.62, .05, .72, .40),
                                      (-.30, -.42, .78, .36), (.34, -.40, .76, .36), (-.98, -.18, .36, .33),
                                      (.98, -.15, .38, .33))):
        m.ball((x, y, UP + z), (r, r, r * 1.15), ('coral', 'sun', 'sky', 'lime', 'berry', 'grape', 'mint')[i], segs=9,
               rings=5, gloss=.7)
        s = 1 if x > 0 or (x == 0 and y == 0) else -1
        m.sweep([(GRIP * s, 0, 0), (x, y, UP + z - r * 1.1)], .016, 'white', sides=3, caps=0)
    grips(m)
    return m


def jet():
    """Swept wing with two glowing engines."""
    m, stations = Model(), []
    for i in range(11):
        x = -1.6 + 3.2 * i / 10
        q = abs(x) / 1.6
        stations.append((x, .75 - 1.05 * q, -.35 - .45 * q, UP + .34 + .16 * q, .09 * (1 - .6 * q)))
    wing(m, stations, lambda i, j: '#DDE8FA' if j > 4 else 'coral' if i < 3 or i > 8 else 'white', gloss=.5)
    m.tube([(0, 1.25, UP + .36), (0, .5, UP + .42), (0, -.9, UP + .42)], [.03, .20, .13], 'white', n=7, sides=8, caps=1,
           gloss=.5)
    m.ball((0, .55, UP + .56), (.12, .26, .10), 'sky', segs=8, rings=4, gloss=.9)
    m.sweep([(0, -.55, UP + .48), (0, -.88, UP + .92)], [.17, .08], 'coral', sides=5, caps=1, flat=.25, up=(0, 1, 0),
            gloss=.5)
    for s in (-1, 1):
        m.sweep([(.72 * s, .15, UP + .30), (.72 * s, -.50, UP + .30)], [.13, .15], 'grape', sides=7, caps=1, gloss=.5)
        m.sweep([(.72 * s, -.52, UP + .30), (.72 * s, -1.05, UP + .30)], [.11, .01], 'gold_pale', sides=6, caps=0,
                glow=1)
    grips(m, 'coral', lambda s, y: (.55 * s, y, UP + .30))
    return m


def carpet():
    """It waves, with a golden border and tassels."""
    m, rows, n = Model(), [], 11
    z = lambda y, x: UP + .30 + .10 * math.sin(y * 4.2) + .05 * math.cos(x * 2.2)
    xs = (-1.35, -1.18, -.6, .6, 1.18, 1.35)
    for i in range(n):
        y = 1.0 - 2.0 * i / (n - 1)
        rows.append([(x, y, z(y, x)) for x in xs])
    m.cloth(rows, lambda i, j: 'gold' if j in (0, 4) or i in (0,
                                                              n - 2) else 'berry' if j == 2 and 3 <= i <= 6
            else 'grape', crisp=True, gloss=.1)
    for x in (-1.3, -.65, 0, .65, 1.3):
        for y in (1.0, -1.0):
            m.sweep([(x, y, z(y, x)), (x, y * 1.16, z(y, x) - .05)], [.03, .05], 'sun', sides=4, caps=1)
    grips(m, 'gold', lambda s, y: (.55 * s, y * 2, UP + .28))
    return m


def biplane():
    """Two striped wings, a nose and a propeller."""
    m = Model()
    for up, colour in ((.16, 'coral'), (.78, 'coral')):
        stations = [(-1.6 + 3.2 * i / 8, .34, -.34, UP + up, .07) for i in range(9)]
        wing(m, stations, lambda i, j: 'white' if i in (3, 6) else colour, gloss=.4)
    for s in (-1, 1):
        m.sweep([(1.1 * s, 0, UP + .20), (1.1 * s, 0, UP + .78)], .035, 'cream', sides=4, caps=0)
    m.tube([(0, .85, UP + .42), (0, .3, UP + .44), (0, -1.2, UP + .42)], [.17, .21, .06], 'sun', n=6, sides=8, caps=1,
           gloss=.5)
    m.ball((0, 1.04, UP + .42), .07, 'coral', segs=6, rings=4, gloss=.5)
    m.sweep([(-.42, 1.02, UP + .30), (.42, 1.02, UP + .54)], [.05, .05], 'white', sides=4, caps=1, flat=.4)
    m.sweep([(-.42, -1.1, UP + .44), (.42, -1.1, UP + .44)], [.10, .10], 'coral', sides=5, caps=1, flat=.25)
    grips(m, 'sky', lambda s, y: (.55 * s, y, UP + .14))
    return m


def cloudlet():
    m = Model()
    for x, y, z, r in ((0, .1, .62, .46), (-.55, 0, .50, .38), (.55, 0, .52, .38), (-1.05, -.05, .38, .29),
                       (1.05, -.05, .38, .29), (0, -.35, .46, .36)):
        m.ball((x, y, UP + z), (r, r * .95, r * .85), 'white', segs=9, rings=5, gloss=.15)
    for s in (-1, 1):
        m.ball((.16 * s, .515, UP + .68), (.045, .035, .070), 'ink', segs=6, rings=3, gloss=.4)
        m.ball((.30 * s, .47, UP + .57), (.060, .030, .035), 'blush', segs=6, rings=3)
    grips(m, 'sky', lambda s, y: (.50 * s, y, UP + .28))
    return m


def pizza():
    """A slice, point ahead."""
    m, n = Model(), 7
    with m.at(nose_up(11)):
        rows = [[(0, 1.35, UP + .38)]] + [[(-w + 2 * w * j / n, y,
                                            UP + z - .06 * (2 * j / n - 1) ** 2) for j in range(n + 1)] for w, y,
                                          z in ((.55, .45, .44), (1.05, -.45, .46), (1.30, -.85, .46))]
        m.patch(rows, 'sun', gloss=.3, flip=True)
        m.patch([[(x, y, z - .09) for x, y, z in row] for row in rows], '#E2A45C', gloss=.1)
        m.patch([[(x, y, z) for x, y, z in (rows[0][0], rows[1][0], rows[2][0], rows[3][0])],
                 [(x, y, z - .09) for x, y, z in (rows[0][0], rows[1][0], rows[2][0], rows[3][0])]], '#D9964A', flip=True)
        m.patch([[(x, y, z) for x, y, z in (rows[0][0], rows[1][-1], rows[2][-1], rows[3][-1])],
                 [(x, y, z - .09) for x, y, z in (rows[0][0], rows[1][-1], rows[2][-1], rows[3][-1])]], '#D9964A')
        m.tube([(-1.36, -.86, UP + .36), (0, -1.05, UP + .44), (1.36, -.86, UP + .36)], [.11, .13, .11], '#D9964A', n=8,
               sides=7, caps=2, gloss=.1)
        for x, y in ((0, .45), (-.42, -.20), (.45, -.30), (0, -.62), (-.80, -.62), (.85, -.66)):
            with m.at(T(x, y, UP + .43)):
                m.lathe([(.19, -.02), (.17, .035), (0, .045)], 'coral', segs=9, gloss=.3)
    grips(m, 'leaf', lambda s, y: (.50 * s, y - .3, UP + .36))
    return m


def rainbow():
    """An arch in six colours with a cloud at each end."""
    m = Model()
    colours = ('coral', 'mango', 'sun', 'lime', 'sky', 'grape')
    arc = [rad(15 + 150 * i / 9) for i in range(10)]
    rows = [[((1.72 - .11 * k) * math.cos(a), y, UP - .18 + (1.28 - .11 * k) * math.sin(a)) for a in arc] for y,
            k in ((-.42, 0), (.42, 0), (.42, 0), (.42, 1), (.42, 2), (.42, 3), (.42, 4), (.42, 5), (.42, 6), (-.42, 6))]
    m.patch(rows, lambda i, j: ('coral', 'coral', *colours, 'grape')[i], crisp=True, gloss=.3)
    m.patch([rows[0]] + [[(x, -.42, z) for x, _, z in row] for row in rows[3:9]], lambda i, j: colours[i], crisp=True,
            flip=True, gloss=.3)
    for s in (-1, 1):
        for x, y, r in ((1.36, 0, .34), (1.62, -.12, .27), (1.12, .10, .26)):
            m.ball((x * s, y, UP + .12), (r, r * 1.25, r * .8), 'white', segs=7, rings=4, gloss=.15)
    grips(m, 'sun', lambda s, y: (1.05 * s, y, UP + .05))
    return m


def star():
    """A shooting star with a tail of light."""
    m = Model()
    tips = [((.95 if q % 2 == 0 else .50) * math.cos(rad(90 + 36 * q)),
             (.95 if q % 2 == 0 else .50) * math.sin(rad(90 + 36 * q)) + .25) for q in range(10)]
    z = UP + .40
    m.patch([[(x, y, z) for x, y in tips], [(0, .25, z + .24)]], 'sun', close=True, gloss=.6, glow=.25)
    m.patch([[(x, y, z) for x, y in tips], [(0, .25, z - .16)]], 'gold_deep', close=True, flip=True, gloss=.4, glow=.2)
    for i, c in enumerate(('coral', 'sun', 'mint', 'sky', 'grape')):
        x = .26 * (i - 2)
        m.tube([(x, -.35, z), (x * 1.7, -.95, z - .02), (x * 2.6, -1.5 + .12 * abs(i - 2), z + .06)], [.10, .12, .015],
               c, n=5, sides=5, caps=1, flat=.35, gloss=.4, glow=.3)
    grips(m, 'berry', lambda s, y: (.42 * s, y + .1, z - .04))
    return m


GLIDERS = dict(
    kite=kite(), umbrella=umbrella('coral', 'white'), foil=foil('sun', 'berry', 'white', 'lime'), leaf=leaf,
    paper=paper,
    umbrella_sky=umbrella('sky', 'white', lining='#D9F1FF'), kite_mint=kite('white', 'mint', 'coral', 'white', 'sun'),
    balloons=balloons, butterfly=butterfly(),
    foil_ocean=foil('white', 'flow_light', 'sky', '#2F6BE0'), manta=manta(),
    umbrella_sun=umbrella('sun', 'white', 'mango', 'white', lining='#FFF3C8', top='coral'), pizza=pizza,
    gull=flyer('white', '#5B6B8C', '#E6EEFB', tail='white'), kite_sunset=kite('grape', 'berry', 'mango', 'sun', 'sun'),
    cloud=cloudlet, foil_candy=foil('berry', 'white', 'berry', 'white'),
    butterfly_blue=butterfly('#3E8BFF', '#BDF1FF', '#7A55F2', '#D9CCFF', 'ink'), biplane=biplane,
    parrot=flyer('coral', 'sky', 'sun', beak='sun', tail='lime'),
    umbrella_melon=umbrella('#FF4D5E', '#FF6B78', lining='#7FD83B', top='leaf'),
    manta_pink=manta('#F0609F', '#FF86BB', '#FFD3E6'), carpet=carpet,
    kite_ocean=kite('flow_light', '#2F6BE0', 'white', 'coral', 'white'),
    owl=flyer('#A8642F', '#F1CFA0', '#F1CFA0', chord=.72, beak='mango', ears='#F1CFA0', bars='#D9A066'),
    foil_bee=foil('sun', '#3A3350', 'sun', '#3A3350'), jet=jet,
    bat=flyer('#5A3FB8', '#C46BFF', '#BFB0FF', scallops=3, beak=None, ears='#C46BFF', bars='#8A6CF0'),
    butterfly_mint=butterfly('mint', '#E0FFF4', 'sun', '#FFF3C8', 'coral'),
    umbrella_rainbow=umbrella('coral', 'mango', 'sun', 'lime', 'sky', 'grape', 'berry', 'mint', top='white'),
    manta_gold=manta('#F2A51F', 'sun', '#FFF0B0'), rainbow=rainbow, foil_rainbow=foil('sun', 'lime', 'sky', 'grape'),
    star=star,
    dragon=flyer('#2FBF71', 'mango', '#FFE08A', span=1.85, chord=.78, scallops=3, beak='#57D98A', ears='cream',
                 tail='sun'),
    phoenix=flyer('#FF5A1F', 'sun', '#FFD166', span=1.85, chord=.74, beak='gold_pale', ears='sun', tail='gold_pale'))
MODELS = {f'glider_{name}': (f, .5) for name, f in GLIDERS.items()}
STRIPED = ('glider_biplane', 'glider_leaf', 'glider_rainbow')     # rows of colours stay straight
MODELS.update({f'{name}_far': (Model.far(f, .7, .12) if name in STRIPED else simplified(f, .62), reach)
               for name, (f, reach) in MODELS.items()})
