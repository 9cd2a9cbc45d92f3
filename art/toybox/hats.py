"""Hats and what else is worn over the hair: functions of (model, head, looks, colour)."""
import math

from mathutils import Matrix, Vector

from .heads import HAIR_LAG, crown, curls, disc, shell, through
from .mesh import R, TAU, facing, rad
from .outfits import star
from .palette import blend


def goggles(m, h, o, colour):
    """Pushed up into the hair, the strap runs round the back."""
    strap = []
    for q in range(19):
        a = TAU * q / 18
        e = rad(26 + 16 * math.cos(a))
        strap.append(h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), .098))
    m.sweep(strap, .046, colour, sides=4, caps=0, gloss=.3)
    for s in (-1, 1):
        p = h.front(.30 * s, .66, .11)
        with m.at(facing(p - h.c, p)):
            m.torus(.105, .038, 'white', segs=11, sides=4, gloss=.3)
            m.lathe([(.10, .0), (.06, .035), (0, .045)], lambda i, j: ('#1E6BE0', '#6FD0FF', 'white')[i], segs=8,
                    gloss=.8)


def swimcap(m, h, o, colour):
    """Rubber cap with a stripe from the forehead to the neck, white tufts below."""
    line = crown(m, h, [(0, 26), (90, 2), (180, -20)], .045, lambda i, j: 'white' if j % 10 in (0, 9) else colour,
                 cols=20, crisp=True,
                 gloss=.55)
    m.sweep([line(q, .03) for q in range(21)], .026, 'white', sides=4, caps=0, gloss=.4)
    curls(m, lambda t: line(5.5 + 9 * t, .0, -7), .085, o['hair'], 6)


def fincap(m, h, o, colour):
    """A swimming cap with a shark's fin and small friendly eyes."""
    line = crown(m, h, [(0, 30), (90, 6), (180, -6)], .140, colour, gloss=.5)
    m.sweep([line(q, .125) for q in range(25)], .036, 'white', sides=4, caps=0, gloss=.4)
    with m.skin({'Head': .8, 'Hair': .2}):
        b = h.at((0, -.10, 1), .05)
        m.tube([b, b + Vector((0, -.05, .20)), b + Vector((0, -.20, .40))], [.225, .165, .035], colour, n=7, sides=10,
               caps=1, flat=.36,
               up=(0, 1, 0), gloss=.5)
    for s in (-1, 1):
        p = h.front(.30 * s, .76, .15)
        m.ball(p, (.062, .040, .070), 'white', segs=8, rings=5)
        m.ball(p + Vector((.004 * s, .030, .002)), (.032, .024, .042), 'ink', segs=6, rings=4)


def cap(m, h, o, colour):
    """Peaked cap, worn forwards; the half moon at the back shows the hair."""
    crown(m, h, [(0, 30), (90, 10), (180, -12)], .09, colour, gloss=.2)
    back = lambda x, z, off: h.at((x, -math.sqrt(1 - x * x - z * z), z), off)
    arch = [(-.34 * math.cos(math.pi * q / 7), .26 * math.sin(math.pi * q / 7)) for q in range(8)]
    m.patch([[back(x, -.12, .097) for x, _ in arch], [back(x, -.12 + z * .6, .099) for x, z in arch],
             [back(x, -.12 + z, .097) for x, z in arch]],
            o['hair'], flip=True, gloss=.1)
    m.sweep([back(x, -.12 + z, .10) for x, z in arch], .024, 'white', sides=3, caps=1)
    m.sweep([back(x, -.13, .10) for x, _ in arch], .036, 'white', sides=3, caps=1)
    peak = []
    for t in (0, .35, .7, 1.0):
        peak.append([h.c + Vector((math.sin(rad(a)) * (.36 + .07 * t), .20 + math.cos(rad(a)) * (.20 + .30 * t),
                                   .268 - .02 * t - .085 * math.sin(rad(a)) ** 2)) for a in range(-90, 91, 20)])
    under = [[p - Vector((0, 0, .045)) for p in row] for row in peak]
    m.patch(peak + under[::-1], lambda i, j: 'white' if i >= 2 else colour, crisp=True, gloss=.2)
    m.ball(h.at((0, 0, 1), .09), .045, 'white', segs=8, rings=5)


def straw(m, h, o, colour):
    with m.at(Matrix.Translation(h.c + Vector((0, -.03, .20))) @ R('X', 6)):
        m.lathe([(.44, .0), (.58, -.015), (.675, .02), (.68, .05), (.58, .03), (.44, .055), (.425, .15), (.385, .24),
                 (.33, .305),
                 (.18, .335), (0, .34)], lambda i, j: 'berry' if i == 5 else ('#FFE08A' if i % 2 else '#F7CB62'),
                segs=16, crisp=True, gloss=.05)
        for s in (-.4, .4):                                   # the ribbon's ends hang over the brim
            m.sweep([(s * .1, -.44, .10), (s * .25, -.56, .07), (s * .42, -.70, .03)], [.05, .055, .06], 'berry',
                    sides=3, caps=1, flat=.3)
        m.ball((.36, .22, .10), (.085, .05, .085), 'white', segs=6, rings=3)
        m.ball((.38, .25, .10), (.035, .035, .035), 'sun', segs=5, rings=2)


def mask(m, h, o, colour):
    """Diving mask pushed up, a snorkel at the side, the strap round the back."""
    band = [h.front(.62 * math.cos(a), .66 + .20 * math.sin(a), .175) for a in [TAU * q / 14 for q in range(15)]]
    m.sweep(band, .042, 'sun', sides=6, caps=0, gloss=.4)
    glass = [[h.front(.58 * t * math.cos(TAU * q / 14), .66 + .17 * t * math.sin(TAU * q / 14),
                      .17 + .02 * (1 - t)) for q in range(14)]
             for t in (1, .5)]
    m.patch(glass + [[h.front(0, .66, .195)]], lambda i, j: ('#7FE6FF', '#BFF6FF', '#FFFFFF')[i], close=True, flip=True,
            gloss=.8)
    strap = []
    for q in range(13):
        a = rad(52 + 256 * q / 12)
        e = rad(20 + 22 * math.cos(a))
        strap.append(h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), .178))
    m.sweep(strap, .036, 'sun', sides=4, caps=0, gloss=.3)
    s = h.at((1, .02, .10), .20)
    m.sweep([s + Vector((0, .06, -.16)), s, s + Vector((.03, -.03, .22)), s + Vector((.03, -.05, .48))], .042,
            lambda t, a: 'coral' if t > .7 else 'sun', sides=7, caps=1, gloss=.4)


def band(h, up, off, n=18, azimuth=0.0):
    """A closed line round the head at an elevation; up(azimuth in degrees) -> degrees. off: one for all, or of the azimuth."""
    line = []
    for q in range(n + 1):
        a = 360 * (q % n) / n + azimuth
        e = rad(up(a))
        line.append(h.at((math.sin(rad(a)) * math.cos(e), math.cos(rad(a)) * math.cos(e), math.sin(e)),
                         off(a) if callable(off) else off))
    return line


def pirate(m, h, o, colour):
    """A black hat whose brim is turned up into two points, with a smiling skull."""
    crown(m, h, [(0, 20), (90, 16), (180, 6)], .14, colour, cols=20, rows=4, gloss=.15)
    rows = []
    for out, lift in ((.08, 0), (.15, .04), (.18, .22), (.13, .24), (.02, .08)):
        row = []
        for q in range(20):
            a = TAU * q / 20
            side = abs(math.sin(a)) ** 2.5
            p = h.at((math.sin(a), math.cos(a), .40 - .12 * (math.cos(a) < 0)), out + .07 * side * (out > .1))
            row.append(p + Vector((0, 0, lift * (1 + .25 * math.cos(2 * a)))))
        rows.append(row)
    m.patch(rows, lambda i, j: 'sun' if i == 2 else colour, close=True, crisp=True, gloss=.15, flip=True)
    for s in (-1, 1):                                         # on the back, too, which its rider sees
        p = h.at((0, s, .40), .215) + Vector((0, 0, .17))
        m.ball(p, (.080, .035, .075), 'white', segs=9, rings=4, glow=.2)
        m.ball(p - Vector((0, .0, .070)), (.048, .030, .035), 'white', segs=7, rings=4, glow=.2)
        for x in (-1, 1):
            m.ball(p + Vector((.030 * x, .030 * s, .0)), (.020, .012, .024), 'ink', segs=6, rings=3)


def viking(m, h, o, colour):
    crown(m, h, [(0, 28), (90, 14), (180, 0)], .085, '#C6D3F0', cols=20, rows=4, gloss=.7)
    m.sweep(band(h, lambda a: 21 - 14 * (1 - math.cos(rad(a))) / 2, .085), .045, 'gold', sides=4, caps=0, gloss=.8)
    for s in (-1, 1):
        b = h.at((s, -.05, .42), .05)
        m.tube([b, b + Vector((.20 * s, 0, .03)), b + Vector((.33 * s, .01, .20)), b + Vector((.30 * s, .02, .40))],
               [.105, .095, .070, .014], 'cream', n=6, sides=7,
               caps=1, gloss=.4)
    m.ball(h.at((0, 0, 1), .09), .06, 'gold', segs=7, rings=4, gloss=.8)


def royal(m, h, o, colour):
    """A crown that sits on the hair."""
    with m.at(Matrix.Translation(h.at((0, -.12, 1), -.02)) @ R('X', 7)):
        n, ring = 15, lambda r, z: [(r * math.cos(TAU * j / 15), r * math.sin(TAU * j / 15),
                                     z(j) if callable(z) else z) for j in range(15)]
        peak = lambda j: .26 if j % 3 == 0 else .13
        m.patch([ring(.235, -.06), ring(.245, .03), ring(.275, peak), ring(.235, lambda j: peak(j) - .01),
                 ring(.20, .0)],
                lambda i, j: ('gold_deep', 'gold', 'gold_pale', 'gold_deep')[i], close=True, crisp=True, gloss=.9,
                glow=.15)
        for j in range(0, n, 3):
            a = TAU * j / n
            m.ball((.275 * math.cos(a), .275 * math.sin(a), .275), .038, ('ruby', 'sky', 'gem', 'sun', 'berry')[j // 3],
                   segs=6, rings=4, gloss=.9)


def chef(m, h, o, colour):
    """A band, and above it six soft pleats."""
    with m.at(Matrix.Translation(h.at((0, -.10, 1), -.10)) @ R('X', 6)):
        m.lathe([(.33, 0), (.34, .20), (.36, .22)], 'white', segs=18, gloss=.1)
        around, rings = 36, ((.33, .19, 0), (.45, .27, .12), (.53, .39, .15), (.50, .52, .17), (.38, .60, .2), (.20, .59, .1))
        swell = [abs(math.cos(3 * TAU * j / around)) for j in range(around + 1)]  # from a fold (0) to the middle of a pleat
        rows = []
        for r, z, deep in rings:
            wide = [r * (1 + deep * (swell[j] - .6)) for j in range(around)]
            rows.append([(w * math.cos(TAU * j / around), w * math.sin(TAU * j / around), z) for j, w in enumerate(wide)])
        # The folds are painted: bright sun leaves white none.
        light = .35, .9, 1, 1, .95, .6, .2
        m.patch([*rows, [(0, 0, .55)]], lambda i, j: blend('#8FA0D4', 'white', light[i] * swell[j] ** .5 if i < 6 else .2),
                close=True, gloss=.1)


def cone(m, h, colour, trim, bend, pom=None, marks=()):
    """Pointed hats: a soft cone over the head whose tip bends."""
    line = band(h, lambda a: 26 - 18 * (1 - math.cos(rad(a))) / 2, .075, 15)
    m.sweep(line, .062, trim, sides=5, caps=0, gloss=.12)
    top = h.at((0, -.08, 1), .0)
    rows = [[p + Vector((0, 0, .0)) for p in line[:-1]]]
    steps = ((.74, .16), (.50, .33), (.28, .52), (.11, .70))
    for k, z in steps:
        t = z / .7
        centre = top + Vector(bend) * t * t + Vector((0, 0, z - .16))
        rows.append([centre + Vector(((p.x - top.x) * k, (p.y - top.y) * k, 0)) for p in line[:-1]])
    tip = top + Vector(bend) * 1.15 + Vector((0, 0, .58))
    with m.skin({'Head': .6, 'Hair': .4}):
        m.patch([*rows, [tip]], colour, close=True, flip=True, gloss=.12)
        if pom:
            m.ball(tip, .095, pom, segs=9, rings=6, gloss=.05)
        for i, j in marks:
            p = rows[i][j]
            m.ball(p, (.045, .045, .045), 'sun', segs=5, rings=3, glow=.5)


def wizard(m, h, o, colour):
    cone(m, h, colour, 'sun', (.10, -.16, .10), None, ((1, 2), (2, 8)))
    rim = band(h, lambda a: 20 - 16 * (1 - math.cos(rad(a))) / 2, .07, 15)[:-1]
    wide = [p + Vector(((p.x - h.c.x) * .42, (p.y - h.c.y) * .42, -.03)) for p in rim]
    m.patch([rim, wide, [p - Vector((0, 0, .04)) for p in wide], [p - Vector((0, 0, .05)) for p in rim]], colour,
            close=True, gloss=.12)


def santa(m, h, o, colour):
    cone(m, h, colour, 'white', (.28, -.18, -.18), 'white')


def cowboy(m, h, o, colour):
    """The brim rolls up at the sides, the crown has a dent from front to back."""
    segs, rows = 20, []
    for r, z in ((.50, .02), (.66, 0), (.80, .02), (.81, .05), (.66, .04), (.53, .05), (.51, .14), (.48, .32), (.42, .45),
                 (.22, .49)):
        row = []
        for q in range(segs):
            x, y = math.cos(TAU * q / segs), math.sin(TAU * q / segs)
            roll = 1.2 * max(0, r - .55) * abs(x) ** 3
            row.append((x * (r - .5 * roll), y * r, z + roll - (.10 if z > .4 else 0) * math.exp(-(x * r / .14) ** 2)))
        rows.append(row)
    with m.at(Matrix.Translation(h.c + Vector((0, -.02, .19))) @ R('X', 6)):
        m.patch([*rows, [(0, 0, .39)]], colour, close=True, gloss=.1)
        m.lathe([(.545, .05), (.53, .15)], o['ribbon'], segs=segs, gloss=.1)


def headband(m, h, o, colour):
    """Tied at the back, the ends fly."""
    m.sweep(band(h, lambda a: 24 - 20 * (1 - math.cos(rad(a))) / 2, .070), .050, colour, sides=4, caps=0, gloss=.1)
    with m.skin(HAIR_LAG):
        b = h.at((0, -1, .06), .09)
        m.ball(b, .055, colour, segs=7, rings=4)
        for s in (-1, 1):
            m.tube([b, b + Vector((.10 * s, -.12, -.05)), b + Vector((.20 * s, -.20, -.20))], [.035, .060, .055],
                   colour, n=5, sides=4, caps=1, flat=.4, gloss=.1)


def shades(m, h, o, colour):
    """Star glasses pushed up into the hair."""
    for s in (-1, 1):
        p = h.front(.32 * s, .66, .10)
        with m.at(facing(p - h.c, p)):
            rim = [((.175 if q % 2 == 0 else .095) * math.cos(TAU * q / 10 + .31),
                    (.175 if q % 2 == 0 else .095) * math.sin(TAU * q / 10 + .31)) for q in range(10)]
            m.patch([[(0, 0, -.03)], [(x, y, -.03) for x, y in rim], [(x, y, .025) for x, y in rim],
                     [(x * .72, y * .72, .030) for x, y in rim], [(0, 0, .040)]],
                    lambda i, j: '#4A2F7A' if i == 3 else colour, close=True, crisp=True, gloss=.7)
    temples = band(h, lambda a: 30 - 22 * (1 - math.cos(rad(a))) / 2, .060)
    for line in (temples[2:6], temples[13:17]):
        m.sweep(line, .030, colour, sides=5, caps=1, gloss=.5)


def headphones(m, h, o, colour):
    m.sweep([h.at((math.sin(rad(a)), -.05, math.cos(rad(a))), .105) for a in range(-84, 85, 14)], .045, 'ink', sides=5,
            caps=0, gloss=.4)
    for s in (-1, 1):
        p = h.at((s, -.04, -.06), .07)
        with m.at(facing((s, -.05, 0), p)):
            m.lathe([(.17, -.06), (.19, .0), (.17, .07), (.10, .10), (0, .10)],
                    lambda i, j: ('ink', colour, colour, 'white')[i], segs=14, crisp=True, gloss=.5)


def wreath(m, h, o, colour):
    """A ring of blossoms."""
    thick = .065 + .045 * (o['style'] == 'bob')
    hair = lambda a: thick - (thick - .02) * max(0, math.cos(rad(a))) ** 2  # none on the forehead
    spots = band(h, lambda a: 32 - 22 * (1 - math.cos(rad(a))) / 2, lambda a: hair(a) + .02, 11)[:-1]
    for i, p in enumerate(spots):
        with m.at(facing(p - h.c, p)):
            tone = ('berry', 'sun', 'white', 'mango')[i % 4]
            m.patch([[(.105 * (1 if q % 2 else .62) * math.cos(TAU * q / 10),
                       .105 * (1 if q % 2 else .62) * math.sin(TAU * q / 10), .0) for q in range(10)], [(0, 0, .045)]],
                    tone, close=True, gloss=.1, glow=.1)
            m.ball((0, 0, .035), (.032, .032, .020), 'sun' if tone != 'sun' else 'coral', segs=6, rings=3)
    m.sweep(band(h, lambda a: 32 - 22 * (1 - math.cos(rad(a))) / 2, hair, 14), .028, 'leaf', sides=4, caps=0)


def towel(m, h, o, colour):
    """Wrapped round wet hair, its twisted end laid over the head."""
    thick = .085 + .06 * m.is_far                              # or the skin comes through
    line = crown(m, h, [(0, 30), (90, 8), (180, -24)], thick, colour, cols=20, rows=4, gloss=.05)
    m.sweep([line(q, .065) for q in range(21)], .050, 'white', sides=5, caps=0, gloss=.05)
    n = 18
    m.sweep([h.around(48 + 118 * i / n, 90, .11) for i in range(n + 1)],
            [(.05 + .12 * math.sin(math.pi * (i + 1) / (n + 2))) * (.86, 1.08, 1.08)[i % 3] for i in range(n + 1)],
            lambda t, a: 'white' if round(t * n) % 3 == 2 else colour, sides=7, caps=1, crisp=True, gloss=.05)
    for s in (-1, 1):                                         # folds that lead up to it
        m.sweep([h.front(.62 * s, .42, .075), h.front(.36 * s, .66, .085), h.front(.06 * s, .80, .085)], [.02, .05, .05],
                'white', sides=5, caps=1, gloss=.05)


def astronaut(m, h, o, colour):
    """White helmet with the golden visor pushed up, an aerial, ear pieces and a star on the back."""
    shell(m, h, [(0, 52), (60, 62), (110, 70), (180, 66)], .115, 'white', cols=22, rows=5, gloss=.5)
    rim = [h.around(through([(0, 52), (60, 62), (110, 70), (180, 66)], abs((q * 20 + 180) % 360 - 180)) + 1,
                    q * 20 + 90, .065) for q in range(19)]
    m.sweep(rim, .052, colour, sides=5, caps=0, gloss=.5)
    visor = [[h.front(x, z, off) for x in (-.66, -.44, -.2, 0, .2, .44, .66)] for z,
             off in ((.56, .10), (.60, .20), (.74, .205), (.82, .12))]
    m.patch(visor, lambda i, j: ('gold_deep', 'gold', 'gold_pale')[i], crisp=True, gloss=.9, glow=.15, flip=True)
    disc(m, h, 148, 90, 25, colour, .110)
    star(m, h.around(148, 90, .142), facing(h.direction(148, 90)), .155, 'sun')
    for s in (-1, 1):
        with m.at(facing((s, -.1, 0), h.at((s, -.08, .0), .10))):
            m.lathe([(.13, -.02), (.12, .06), (0, .07)], colour, segs=10, gloss=.5)
    b = h.at((.62, -.2, .75), .10)
    m.sweep([b, b + Vector((.04, 0, .22))], .018, colour, sides=4, caps=0)
    m.ball(b + Vector((.045, 0, .25)), .048, 'coral', segs=7, rings=5, glow=.5)


HATS = dict(goggles=goggles, swimcap=swimcap, fincap=fincap, cap=cap, straw=straw, mask=mask, pirate=pirate,
            viking=viking, royal=royal, chef=chef, wizard=wizard,
            santa=santa, cowboy=cowboy, headband=headband, shades=shades, headphones=headphones, wreath=wreath,
            towel=towel, astronaut=astronaut)
