"""Foil packs that cards come out of."""
import math

from mathutils import Vector

from .clips import wave as sway
from .creatures import keyed
from .mesh import Model, S, T, rise
from .palette import blend
from .pickups import emblem, outline, star_points, upright
from .rig import write_creature

JOINTS = [('Pack', None, (0, 0, 0)), ('Strip', 'Pack', (0, 0, .52)), ('Shine', 'Pack', (0, 0, 0))]
TONES = dict(common=('#5FD233', '#1F9E3F'), rare=('#3D9BFF', '#2257DD'), epic=('#FF9A2E', '#E4560F'),
             plain=('#9A5BF5', '#5B2BC4'))
INK, LINE = '#241C5E', .026                                     # the interface's outline
TALL, STAR = .545, '#FFD02E'


def foil(u, v, grow=0.0):
    """A point of the puffy front; u and v from -1 to 1. Waves across, and folds where it is sealed."""
    v += .11 * math.sin(2.5 * u + .4) * (1 - v * v)
    half = .445 + .05 * (1 - v * v)
    sealed = abs(v) ** 6
    deep = .155 * (1 - abs(u) ** 2.6) ** .55 * (1 - abs(v) ** 3) ** .6
    deep += .010 * math.sin(19 * u) * sealed * (1 - u * u)
    return Vector(((half + grow) * u, deep, (TALL + grow) * v))


def pouch(m, main, deep):
    """Two tones with a stripe between them, in an even outline."""
    across = [math.sin(math.pi / 2 * (-1 + j / 9)) for j in range(19)]
    bands = ((deep, (-1, -.97, -.90, -.78, -.62, -.46)), ('white', (-.46, -.41)), (STAR, (-.41, -.30)),
             ('white', (-.30, -.25)), (main, (-.25, -.05, .18, .40, .60)), (blend(main, 'white', .30), (.60, .70)),
             (main, (.70, .80, .90, .97, 1)))
    heights = [bands[0][1][0]] + [v for _, band in bands for v in band[1:]]
    colours = [colour for colour, band in bands for _ in band[1:]]
    for side in (1, -1):
        with m.at(S(side, side, 1)):
            m.patch([[foil(u, v) for u in across] for v in heights], lambda i, j: colours[i], crisp=True, flip=True,
                    gloss=.75)
    edge = [v / 12 for v in range(-12, 13)]
    rim = [foil(-1, v, LINE) for v in edge] + [foil(1, v, LINE) for v in reversed(edge)]
    plate(m, [(p.x, p.z) for p in rim])


def plate(m, points):
    """A flat piece of ink that shows round what lies before and behind it."""
    for y in (.002, -.002):
        m.patch([[(x, y, z) for x, z in points], [(0, y, sum(z for _, z in points) / len(points))]], INK, close=True,
                flip=y > 0, gloss=0, rim=0, glow=1)


def seam(m, side, deep):
    """The crimped end above (1) or below (-1)."""
    pale, ridges = blend(deep, 'white', .20), 14
    x = [-.47 + .94 * i / ridges for i in range(ridges + 1)]
    tooth = [.70 - .030 * (i % 2) for i in range(ridges + 1)]
    rows = [[(a, .022, side * .49) for a in x], [(a, .022, side * (TALL + LINE)) for a in x],
            [(a, .022, side * top) for a, top in zip(x, tooth)]]
    for turn in (1, -1):
        with m.at(S(turn, turn, 1)):
            m.patch(rows[:2], INK, flip=side > 0, gloss=0, rim=0, glow=1)
            m.patch(rows[1:], lambda i, j: pale if j % 2 else deep, crisp=True, flip=side > 0, gloss=.5)
    wide = 1 + LINE / .47
    plate(m, [(-.47 * wide, side * .48), *((a * wide, side * (top + LINE)) for a, top in zip(x, tooth)),
              (.47 * wide, side * .48)])


def print_ring(m):
    """A swimming ring with a star in it."""
    def disc(r, z, colour, **k):
        m.lathe([(r, z - .02), (r, z), (0, z)], colour, segs=40, **{'gloss': .2, **k})
    disc(.318, .010, INK, gloss=0, glow=1, rim=0)
    for part in range(8):
        rows = []
        for i in range(7):
            a = math.pi / 4 * (part + .5 + i / 6)
            rows.append([((.225 + .070 * math.cos(b)) * math.cos(a), (.225 + .070 * math.cos(b)) * math.sin(a),
                          .012 + .040 * math.sin(b)) for b in (math.pi * q / 8 for q in range(9))])
        m.patch(rows, 'white' if part % 2 else 'coral', flip=True, gloss=.6, glow=.15)
    disc(.160, .026, INK, gloss=0, glow=1, rim=0)
    star = outline(star_points(.150, .62), 40)
    emblem(m, star, .030, .035, STAR, 'gold_deep', glow=.35)


def card_pack(tone):
    """A puffy foil pack, 1 m wide and 1.4 m high, facing +Y. Clips: Idle, with a light that runs over it, Open,
    DrawCard, Close."""
    main, deep = TONES[tone]
    m = Model()
    with m.skin('Pack'):
        with m.tint(rise(-.7, .7, .12, .05)):
            pouch(m, main, deep)
            seam(m, -1, deep)
        for side in (1, -1):
            with m.at(T(0, .163 * side, .03) @ upright(side > 0)):
                print_ring(m)
    with m.skin('Strip'):
        seam(m, 1, deep)
    with m.skin('Shine'):                                       # at rest inside the pack
        pale = blend(main, 'white', .62)
        for x, wide in ((-.05, .055), (.055, .018)):
            m.patch([[(x + k * wide + .16 * v, foil(0, v).y - .140, .50 * v) for k in (-1, 1)]
                     for v in (q / 6 for q in range(-5, 6))], pale, flip=True, gloss=0, glow=1, rim=0)

    def squash(k):
        return (1 / math.sqrt(k), 1 / math.sqrt(k), k)
    still = (0, 0, 0)
    dark = (still, still, (.01, 1, 1))
    away = lambda t: ((.9 * keyed(t, (0, 0), (.45, 0), (1, 1)), 0, keyed(t, (0, 0), (.45, 0), (.75, .7), (1, .2))),
                      (0, 0, 260 * keyed(t, (0, 0), (.45, 0), (1, 1))),
                      (keyed(t, (0, 1), (.8, 1), (1, .01)),) * 3)
    gone = ((.9, 0, .2), (0, 0, 260), (.01,) * 3)

    def shine(t):
        """From side to side, thin where it comes and goes."""
        way = min(1, t * 4)
        wide = max(.01, math.sin(math.pi * way))
        return (.36 - .72 * way, .153 if wide > .02 else 0, 0), still, (wide, 1, 1)
    clips = dict(
        Idle=(2.0, lambda t: {'Pack': ((0, 0, .02 * sway(t, 1)), (0, 6 * sway(t, 1, .25), 2 * sway(t, 1)),
                                       squash(1 + .012 * sway(t, 2))), 'Strip': (still, still, (1, 1, 1)),
                              'Shine': shine(t)}),
        Open=(.8, lambda t: {'Pack': ((0, 0, 0), (0, 0, 7 * sway(t, 5) * max(0, 1 - t * 2)),
                                      squash(keyed(t, (0, 1), (.4, .84), (.55, 1.16), (.75, .96), (1, 1)))),
                             'Strip': away(t), 'Shine': dark}),
        DrawCard=(.5, lambda t: {'Strip': gone, 'Shine': dark, 'Pack': (
            still, still, squash(keyed(t, (0, 1), (.25, .88), (.5, 1.10), (.75, .98), (1, 1))))}),
        Close=(.5, lambda t: {'Pack': ((0, 0, 0), (0, 0, keyed(t, (0, 0), (1, 40))),
                                       (keyed(t, (0, 1), (.35, 1.15), (1, .01)),) * 3), 'Strip': gone, 'Shine': dark}))
    return lambda path: write_creature(path, 'CardPack', JOINTS, m, clips, [('Card', 'Pack', (0, 0, .35))],
                                       occlusion=0)


MODELS = {}
RIGGED = {f'card_pack_{tone}': card_pack(tone) for tone in TONES}
