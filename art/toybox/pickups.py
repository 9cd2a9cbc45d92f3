"""What riders collect. Upright, facing +-Y, larger than life; origin in the middle."""
import math

from mathutils import Vector

from .mesh import Model, R, S, T, TAU, facing, rad, rise, through_points
from .palette import blend
from .simplify import simplified


def outline(keys, n):
    """n points of a smooth closed line through (x, y) keys."""
    ring = [Vector((x, y, 0, 0)) for x, y in keys]
    ring.append(ring[0])
    return [through_points(ring, i / n).xy for i in range(n)]


def star_points(r, inner=.5, n=5, turn=90):
    return [((r if q % 2 == 0 else r * inner) * math.cos(rad(turn + 180 * q / n)),
             (r if q % 2 == 0 else r * inner) * math.sin(rad(turn + 180 * q / n))) for q in range(2 * n)]


def upright(front):
    """Turns a flat shape so that it stands upright and faces forwards or backwards."""
    return R('Z', 180 if front else 0) @ R('X', 90)


def both_sides(m):
    """Matrices whose Z axis looks forwards and backwards, Y stays up."""
    for s in (0, 180):
        with m.at(R('Z', s) @ R('X', 90)):
            yield


def emblem(m, points, z, height, colour, edge=None, **k):
    """A raised shape with a bevel."""
    area = sum(a[0] * b[1] - a[1] * b[0] for a, b in zip(points, points[1:] + points[:1]))
    points = points if area > 0 else points[::-1]
    middle = sum((Vector(p) for p in points), Vector((0, 0))) / len(points)
    inner = [middle + (Vector(p) - middle) * .80 for p in points]
    m.patch([[(x, y, z) for x, y in points], [(x, y, z + height) for x, y in inner], [(*middle, z + height * 1.15)]],
            lambda i, j: (edge or colour, colour)[i], close=True, crisp=True, **{'gloss': .5, 'glow': .4, **k})


def medallion(m, segs, rim, face, deep, emblem_of):
    """A thick coin: raised rim, sunk faces with an emblem."""
    with m.at(R('X', 90)):
        m.lathe([(.45, -.080), (.45, .080)], deep, segs=segs, gloss=.8, glow=.28)
    for _ in both_sides(m):
        with m.tint(rise(-.4, .4, .22, .05)):
            m.lathe([(.45, .080), (.350, .092), (.318, .045), (0, .045)], lambda i, j: (rim, deep, face)[i], segs=segs,
                    crisp=True, gloss=.8, glow=.28)
        emblem_of()


def coin():
    """0.9 across, a drop embossed on each side."""
    m = Model()
    drop = outline([(0, .235), (-.085, .075), (-.148, -.055), (-.095, -.175), (0, -.205), (.095, -.175), (.148, -.055),
                    (.085, .075)], 14)
    medallion(m, 20, 'gold', 'gold', 'gold_deep', lambda: m.patch(
        [[(x, y, .052) for x, y in drop], [(0, -.03, .11)]], 'gold_pale', close=True, gloss=.5, glow=.4))
    return m


def coin_far():
    """For long trails in the distance."""
    m = Model()
    with m.at(R('X', 90)):
        m.lathe([(0, -.06), (.34, -.06), (.45, 0), (.34, .06), (0, .06)],
                lambda i, j: ('gold', 'gold_deep', 'gold_deep', 'gold')[i], segs=14, crisp=True, gloss=.8, glow=.3)
    for _ in both_sides(m):
        m.patch([[(0, .22, .08), (-.13, -.08, .08), (0, -.2, .08), (.13, -.08, .08)], [(0, 0, .09)]], 'gold_pale',
                close=True, glow=.45)
    return m


def coin_distant():
    m = Model()
    with m.at(R('X', 90)):
        m.lathe([(0, -.1), (.47, 0), (0, .1)], 'gold', segs=8, gloss=.8, glow=.3)
    return m


def slingcoin():
    """The slingshot mode's own coin: aqua, with a fork."""
    m = Model()
    arm = [(.052, -.21), (.052, -.03), (.215, .145), (.13, .215), (0, .075)]
    fork = arm + [(-x, y) for x, y in arm[-2::-1]]
    medallion(m, 28, '#8BF1FF', '#29C8F4', '#0B8CD9', lambda: emblem(m, fork, .045, .05, '#F3FFFF', '#0B79C4'))
    return m


def slingcoin_far():
    m = Model()
    with m.at(R('X', 90)):
        m.lathe([(0, -.06), (.34, -.06), (.45, 0), (.34, .06), (0, .06)],
                lambda i, j: ('#29C8F4', '#0B8CD9', '#0B8CD9', '#29C8F4')[i], segs=14, crisp=True, gloss=.8, glow=.3)
    for _ in both_sides(m):
        m.patch([[(0, -.21, .08), (.18, .18, .08), (0, .08, .08), (-.18, .18, .08)], [(0, 0, .09)]], '#F3FFFF',
                close=True, glow=.45)
    return m


def cut_stone(m, colour, k=1.0):
    """A brilliant: table, crown and pavilion as flat facets."""
    hi, lo, mid = blend(colour, 'white', .62), blend(colour, 'flow_deep', .30), blend(colour, 'white', .25)
    shade = lambda i, j: ((lo, colour), (mid, colour), (hi, mid), (blend(colour, 'white', .45), hi),
                          ('#F4FFFB', hi))[i][j % 2]
    with m.at(S(k)):
        m.lathe([(0, -.54), (.30, -.10), (.47, .13), (.44, .19), (.27, .36), (0, .36)], shade, segs=8, crisp=True,
                facet=True, gloss=.7, glow=.25)


def gem():
    m = Model()
    cut_stone(m, 'gem')
    return m


def race_gem():
    """The rare stone of the race: ruby in a ring of gold."""
    m = Model()
    cut_stone(m, 'ruby', .86)
    with m.at(R('X', 90)):
        m.torus(.60, .052, 'gold', segs=24, sides=5, gloss=.8, glow=.3)
    for a in range(0, 360, 90):
        with m.at(R('Y', a + 45) @ T(0, 0, .60)):
            m.ball((0, 0, 0), .095, 'gold_pale', segs=7, rings=5, gloss=.8, glow=.3)
    return m


def key():
    """A chest key with a heart-shaped bow."""
    m = Model()
    heart = outline([(0, .06), (.17, .22), (.255, .40), (.15, .535), (0, .44), (-.15, .535), (-.255, .40), (-.17, .22)],
                    18)
    line = [(x, 0, z) for x, z in heart]
    m.sweep([*line, line[0]], .078, 'key', sides=7, caps=0, gloss=.8, glow=.15, up=(0, 1, 0))
    m.sweep([(0, 0, .10), (0, 0, -.52)], .078, 'key', sides=8, caps=2, gloss=.8, glow=.15)
    with m.at(T(0, 0, .03)):
        m.torus(.085, .040, 'gold_pale', segs=10, sides=5, gloss=.8, glow=.2)
    for z, length in ((-.46, .27), (-.27, .20)):
        m.sweep([(.02, 0, z), (length, 0, z)], .064, 'gold_pale', sides=7, caps=2, gloss=.8, glow=.2)
    m.ball((0, 0, .33), (.105, .065, .105), 'ruby', segs=9, rings=6, gloss=.8, glow=.15)
    return m


def star():
    """A fat soft star."""
    m = Model()
    tips = star_points(.56, .56)
    rounded = outline(tips, 30)
    section = ((.55, .135), (.86, .105), (1, .0), (.86, -.105), (.55, -.135))
    rows = [[(x * k, -t, y * k) for x, y in rounded] for k, t in section]
    with m.tint(rise(-.45, .5, .25, .08)):
        m.patch([[(0, -.15, 0)], *rows, [(0, .15, 0)]], 'sun', close=True, gloss=.6, glow=.25, flip=True)
    for s in (-1, 1):                                         # a friendly face on both sides
        for x in (-.12, .12):
            m.ball((x, .135 * s, .035), (.036, .022, .058), 'ink', segs=7, rings=4, gloss=.3)
        m.sweep([(-.065, .148 * s, -.075), (0, .152 * s, -.105), (.065, .148 * s, -.075)], .014, 'ink', sides=3, caps=1)
    return m


BOLT = [(.10, .40), (-.22, -.045), (-.03, -.045), (-.115, -.39), (.23, .08), (.04, .08)]


def turbo():
    """A bolt on a round flame-coloured badge."""
    m = Model()
    with m.at(R('X', 90)):
        m.lathe([(0, -.07), (.33, -.09), (.44, -.065), (.475, 0), (.44, .065), (.33, .09), (0, .07)],
                lambda i, j: ('turbo', 'turbo', 'mango', 'mango', 'turbo', 'turbo')[i], segs=20, crisp=True, gloss=.6,
                glow=.1)
    for _ in both_sides(m):
        middle = Vector((.0, .02))
        inner = [middle + (Vector(p) - middle) * .84 for p in BOLT]
        m.patch([[(x, y, .06) for x, y in BOLT], [(x, y, .155) for x, y in BOLT], [(x, y, .185) for x, y in inner],
                 [(*middle, .19)]],
                lambda i, j: ('gold_deep', 'gold_pale', 'gold_pale')[i], close=True, crisp=True, glow=.45)
    return m


def gift(m, box='grape', ribbon='sun'):
    """A box with a lid and a bow."""
    with m.tint(rise(-.4, .5, .25, .05)):
        m.pillow((.86, .86, .72), box, power=7, segs=12, rings=5, gloss=.35)
        with m.at(T(0, 0, .32)):
            m.pillow((.98, .98, .24), blend(box, 'white', .20), power=7, segs=12, rings=4, gloss=.35)
        for size, z in (((.22, 1.08, .30), .32), ((1.08, .22, .30), .32), ((.22, .97, .76), 0), ((.97, .22, .76), 0)):
            with m.at(T(0, 0, z)):
                m.pillow(size, ribbon, power=12, segs=8, rings=4, gloss=.4)
    for s in (-1, 1):
        m.tube([(0, 0, .46), (.21 * s, 0, .68), (.40 * s, 0, .61), (.26 * s, 0, .47), (0, 0, .47)],
               [.05, .075, .090, .07, .04], ribbon, n=7, sides=6, caps=0, gloss=.4)
        m.sweep([(0, 0, .46), (.15 * s, -.16, .47), (.24 * s, -.30, .45)], [.04, .06, .065], ribbon, sides=4, caps=1,
                flat=.4, gloss=.4)
    m.ball((0, 0, .51), .095, ribbon, segs=8, rings=5, gloss=.4)


def powerup():
    """A gift floating in a clear bubble, 1.96 across."""
    m = Model()
    with m.at(R('Z', 25) @ S(.92)):
        gift(m)
    m.ball((0, 0, 0), .98, '#D9F8FF', segs=26, rings=11, material='glass', alpha=.20)
    for a, z, r in ((150, .62, .10), (130, .78, .045)):       # two painted reflections
        p = Vector((math.cos(rad(a)) * math.sqrt(1 - z * z), -math.sin(rad(a)) * math.sqrt(1 - z * z), z)) * .985
        with m.at(facing(p, p)):
            m.patch([[(r * 1.6 * math.cos(TAU * q / 10), r * math.sin(TAU * q / 10), -.02 * r * 10) for q in range(10)],
                     [(0, 0, 0)]], 'white', close=True,
                    material='glass', alpha=.85, glow=1)
    return m


def magnet():
    m = Model()
    bow = [(.30 * math.cos(rad(a)), 0, .30 * math.sin(rad(a)) + .05) for a in range(180, 361, 20)]
    m.sweep([(-.30, 0, .24), *bow, (.30, 0, .24)], .138, 'ruby', sides=10, caps=0, gloss=.7, up=(0, 1, 0))
    for x in (-.30, .30):
        m.sweep([(x, 0, .22), (x, 0, .42), (x, 0, .455), (x, 0, .46)], [.140, .140, .11, .001], '#E8F1FF', sides=10,
                caps=0, gloss=.7, up=(0, 1, 0))
    return m


def crown():
    """The leader's crown; origin at its lower rim, fits the riders' `Crown`."""
    m, segs = Model(), 20
    high = lambda j: .17 + .15 * (1 - abs((j % 4) - 2) / 2) if j % 4 else .17
    ring = lambda r, z: [(r * math.cos(TAU * j / segs), r * math.sin(TAU * j / segs),
                          z(j) if callable(z) else z) for j in range(segs)]
    m.patch([ring(.27, .02), ring(.30, .0), ring(.305, .07), ring(.335, high), ring(.31, lambda j: high(j) - .004),
             ring(.27, .02)],
            lambda i, j: ('gold_deep', 'gold_deep', 'gold', 'gold_pale', 'gold_deep')[i], close=True, crisp=True,
            gloss=.9, glow=.25)
    for j in range(2, segs, 4):
        a = TAU * j / segs
        m.ball((.335 * math.cos(a), .335 * math.sin(a), .345), .045, 'gold_pale', segs=6, rings=4, gloss=.9, glow=.3)
        m.ball((.305 * math.cos(a), .305 * math.sin(a), .085), (.035, .035, .045),
               ('ruby', 'gem', 'sky', 'ruby', 'gem')[j // 4], segs=6, rings=4, gloss=.8, glow=.2)
    return m


def dizzy_stars():
    """Five little stars in a circle; spin them over a dazed head."""
    m = Model()
    for i in range(5):
        with m.at(R('Z', 72 * i) @ T(.40, 0, 0) @ R('Z', 90) @ R('X', 90)):
            tips = star_points(.10 if i % 2 else .125, .5)
            m.patch([[(0, 0, -.03)], [(x, y, 0) for x, y in tips], [(0, 0, .03)]], 'sun' if i % 2 else 'gold_pale',
                    close=True, glow=.5, gloss=.3)
    return m


def trophy():
    m = Model()
    with m.tint(rise(0, 1.8, .2, .05)):
        m.lathe([(0, 0), (.52, 0), (.56, .06), (.54, .14), (.38, .24), (.15, .36), (.11, .58), (.30, .80), (.60, 1.10),
                 (.73, 1.50), (.77, 1.86), (.70, 1.87), (.60, 1.5), (0, 1.2)],
                lambda i, j: ('coral', 'coral', 'coral', 'coral', 'gold', 'gold', 'gold', 'gold', 'gold', 'gold',
                              'gold_pale', 'gold_deep', 'gold_deep')[i], segs=44, crisp=True,
                gloss=.9, glow=.2)
        for s in (-1, 1):
            m.tube([(.68 * s, 0, 1.68), (1.04 * s, 0, 1.66), (1.02 * s, 0, 1.24), (.56 * s, 0, 1.04)], .078, 'gold',
                   n=14, sides=10, caps=0, gloss=.9, glow=.2)
    for s in (1, -1):
        with m.at(R('Z', 0 if s > 0 else 180) @ T(0, -.715, 1.44) @ R('X', 79)):
            emblem(m, star_points(.28), 0, .06, 'white', 'gold_pale', glow=.3)
    return m


def chest():
    """A bath-toy treasure chest; `Lid` turns about its back edge."""
    base, lid, band = Model(), Model(), 'gold'
    with base.tint(rise(0, .9, .3, .05)), base.at(T(0, 0, .42)):
        base.pillow((1.5, 1.0, .84), 'grape', power=8, segs=16, rings=6, gloss=.3)
    for x in (-.48, .48):
        with base.at(T(x, 0, .42)):
            base.pillow((.20, 1.06, .84), band, power=10, segs=16, rings=6, gloss=.8, glow=.15)
    with base.at(T(0, 0, .78)):
        base.pillow((1.58, 1.08, .16), band, power=10, segs=16, rings=6, gloss=.8, glow=.15)
    base.ball((0, 0, .80), (.70, .45, .24), 'gold_pale', segs=20, rings=6, gloss=.8, glow=.5)
    strap = ((-1, .92), (-.96, 1), (.96, 1), (1, .92))
    shell = ((-1, 0), *strap, (1, 0))
    for width, x, r, colour, outline in ((1.50, 0, .50, '#9474FF', shell), (1.44, 0, .47, 'grape', shell),
                                         (.20, -.48, .53, band, strap), (.20, .48, .53, band, strap)):
        rows = []
        for side, q in outline:
            rows.append([(x + width / 2 * side, .5 - r * math.cos(rad(a)) * q,
                          r * .76 * math.sin(rad(a)) * q) for a in range(0, 181, 18)])
        lid.patch(rows, colour, flip=colour != 'grape',      # that one is its inside
                  gloss=.8 if colour == band else .3, glow=.15 if colour == band else 0, outline=True)
    corners = [(.70, 0), (.76, .06), (.76, .94), (.70, 1), (-.70, 1), (-.76, .94), (-.76, .06), (-.70, 0), (.70, 0)]
    lid.sweep([(x, y, 0) for x, y in corners], .055, band, sides=5, caps=0, gloss=.8, glow=.15, outline=True)
    with lid.at(T(0, 1.04, .02)):
        lid.pillow((.30, .14, .34), 'gold_pale', power=5, segs=10, rings=5, gloss=.8, glow=.2)
    return {'Base': base, 'Lid': (lid, (0, -.5, .86))}


MODELS = dict(coin=(coin, 0), coin_far=(coin_far, 0), coin_distant=(coin_distant, 0),
              slingcoin=(slingcoin, 0), slingcoin_far=(slingcoin_far, 0), gem=(gem, 0), race_gem=(race_gem, .3),
              key=(key, .3),
              star=(star, 0), turbo=(turbo, .3), turbo_far=(simplified(turbo, .7), .3),
              powerup=(powerup, .4), magnet=(magnet, .4), crown=(crown, .3),
              dizzy_stars=(dizzy_stars, 0), trophy=(trophy, .6))
