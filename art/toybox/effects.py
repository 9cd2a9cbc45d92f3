"""Things that power-ups, the slingshot and the card shop put on the stage."""
import math
import random

from mathutils import Vector

from .clips import wave as sway
from .creatures import keyed
from .mesh import Model, R, T, TAU, rise
from .obstacles import ARROWS, arrow, floor
from .palette import blend
from .rig import write_creature


def ice():
    """A clear block round a frozen rider and its ring, snow on top, icicles below. Origin as a rider's."""
    m = Model()
    with m.at(T(0, .05, .86)):
        m.pillow((2.45, 2.45, 2.05), '#62B8FF', power=5, segs=20, rings=10, material='glass', alpha=.58)
    for x, y, r in ((0, 0, .62), (.42, .25, .42), (-.45, .10, .46), (.10, -.45, .40)):
        m.ball((x, y + .05, 1.84), (r, r, .17), 'white', segs=15, rings=4, gloss=.3, rim=.4)
    for i in range(9):
        a = TAU * i / 9
        p = Vector((1.16 * math.cos(a), 1.16 * math.sin(a) + .05, -.02))
        m.sweep([p + Vector((0, 0, .02)), p - Vector((0, 0, .18 + .14 * (i % 3)))], [.11, .012], '#D9F6FF', sides=5,
                caps=1, gloss=.7, glow=.2)
    return m


def whirlpool():
    """A flat funnel with foam arms, 3.6 m across; turn it about Z."""
    m, segs = Model(), 30
    rings = [(1.80, .06), (1.45, .02), (1.10, -.03), (.76, -.10), (.42, -.22), (.14, -.40)]
    rows = [[(r * math.cos(TAU * j / segs + i * .42), r * math.sin(TAU * j / segs + i * .42),
              z) for j in range(segs)] for i, (r, z) in enumerate(rings)]
    m.patch(rows, lambda i, j: 'white' if j % 10 in (0, 1) else 'flow_light' if j % 10 in (2, 3,
        4) else 'flow' if i < 3 else 'flow_deep', close=True, crisp=True, gloss=.3, glow=.45)
    for i in range(12):
        a = TAU * i / 12
        m.ball((1.82 * math.cos(a), 1.82 * math.sin(a), .08), (.22, .17, .11), 'white', segs=7, rings=4, glow=.4,
               gloss=.2)
    return m


def spark():
    """A ball of electricity with four bolts; turn and flicker it."""
    m = Model()
    m.ball((0, 0, 0), .30, '#FFF6B8', segs=16, rings=7, glow=1)
    m.ball((0, 0, 0), .46, '#B44CFF', segs=24, rings=10, material='glass', alpha=.35, glow=1)
    for i in range(5):
        with m.at(R('Y', 72 * i) @ R('X', 25 * (i % 2))):
            m.sweep([(0, 0, .30), (.13, 0, .52), (-.07, .05, .66), (.06, 0, .98)], [.085, .080, .070, .010],
                    lambda t, a: 'white' if t < .3 else ('sun', '#C46BFF')[i % 2], sides=5, caps=0, glow=1)
    return m


def splash():
    """A crown of water round somebody who falls in, radius 1.6: a wall that leans outwards, its edge hung between fingers
    that end in drops. Low in front (+Y), where the face is, and only wavy. The game raises it and lets it sink."""
    m, n, rng = Model(), 9, random.Random(2)
    across = (-1, -.84, -.66, -.48, -.31, -.15, 0, .15, .31, .48, .66, .84)    # of half the way to the next finger: closer where it rises
    tall = [rng.uniform(.82, 1.12) for _ in range(n)]

    def height(a):
        return 1 - .84 * max(0, math.sin(a)) ** .7

    def finger(j, u):
        return (1 - abs(u)) ** 1.8 if height(TAU * j / n) >= .5 else (1 + math.cos(math.pi * u)) / 4

    def place(a, q, thick=0.0):
        """The point at the height q of the wall in the direction a, or so far inside it."""
        low = height(a)
        r = 1.6 * (1 + (.10 * q + .34 * abs(q) ** 3) * low) - thick
        return Vector((r * math.cos(a), r * math.sin(a), 1.9 * q * low))
    columns = [(TAU * (j + u / 2) / n, .46 + .54 * finger(j, u) * tall[j]) for j in range(n) for u in across]
    wall = [(-.12, 0, '#37CDF6'), (.22, 0, '#45D3F8'), (.5, 0, '#86E9FF'), (.74, 0, '#BDF4FF'), (.92, 0, '#EDFCFF'), (1, .03, 'white'),
            (.93, .1, '#EDFCFF'), (.6, .13, '#A4EEFF'), (-.12, .16, '#37CDF6')]
    m.patch([[place(a, t * top if t > 0 else t, thick) for a, top in columns] for t, thick, _ in wall], lambda i, j: wall[i][2],
            close=True, gloss=.35, glow=.4)
    for j in range(n):
        a, top = TAU * j / n, .46 + .54 * tall[j]
        w = height(a)
        if w < .5:
            continue
        tip, out = place(a, top), Vector((math.cos(a), math.sin(a), 0))
        up = Vector((0, 0, w))
        m.tube([place(a, .87 * top, .07), place(a, .95 * top, .04), tip, tip + out * .15 + up * .19, tip + out * .28 + up * .3, tip + out * .34 + up * .34],
               [.03 * w, .08 * w, .09 * w, .08 * w, .155 * w, .17 * w], lambda t, _: blend('white', '#D3F5FF', t), n=11, sides=14, caps=(0, 4),
               gloss=.6, glow=.4)
    return m


def chip():
    """Curled paper, 1 m high: confetti."""
    m = Model()
    m.patch([[(-.3, .12 * (1 - i % 2), .5 * i - .5), (.3, .12 * (1 - i % 2), .5 * i - .5)] for i in range(3)], 'white')
    return m


def power_wave():
    """The surf that lifts a rider: a smiling roller across the whole slide, 2.4 m high; the rider stands on top.
    Its parts hang below `Root`, which the game raises and lowers. Origin: the slide's floor."""
    m, n = Model(), 18
    profile = ((-3.6, .02), (-2.7, .30), (-1.7, 1.0), (-.7, 1.90), (.25, 2.35), (.95, 2.25), (1.20, 1.78), (.95, 1.30),
               (.70, .80), (.75, .35), (1.15, .02))
    rows = []
    for y, z in profile:
        row = []
        for j in range(n + 1):
            u = -1 + 2 * j / n
            x = 3.9 * u
            swell = math.sqrt(max(0, 1 - u ** 4)) * (.93 + .07 * math.cos(u * 9))
            row.append((x, y * (1 - .25 * u * u), floor(x) + z * swell))
        rows.append(row)
    colours = ('flow_deep', 'flow', 'flow', 'flow_light', 'white', 'white', '#CFF6FF', 'flow_light', 'flow', 'flow')
    m.patch(rows, lambda i, j: colours[i], crisp=True, gloss=.4, glow=.3)
    for j in range(15):                                         # a lip of foam balls
        u = -.84 + 1.68 * j / 14
        x = 3.9 * u
        m.ball((x, 1.08 * (1 - .25 * u * u), floor(x) + 2.02 * math.sqrt(max(0, 1 - u ** 4))), (.30, .26, .24), 'white',
               segs=7, rings=4, gloss=.3, glow=.4)
    for s in (-1, 1):
        m.ball((.62 * s, .92, 1.28), (.17, .10, .25), 'ink', segs=10, rings=6, gloss=.3)
        m.ball((.62 * s - .05, 1.01, 1.37), .06, 'white', segs=6, rings=4, glow=1)
    m.tube([(-.36, .80, .92), (0, .80, .72), (.36, .80, .92)], [.03, .06, .03], 'ink', n=5, sides=5, caps=1)
    return {'Root': m}


def rocket():
    """A bath-toy rocket, 1.8 m long, nose towards +Y."""
    m = Model()
    with m.at(R('X', -90)):
        m.lathe([(0, -.80), (.24, -.78), (.36, -.45), (.40, .0), (.34, .50), (.19, .86), (0, 1.02)],
                lambda i, j: ('sun', 'white', 'white', 'white', 'coral', 'coral')[i], segs=20, crisp=True, gloss=.6)
        m.lathe([(.21, -.98), (.26, -.76)], 'gold_deep', segs=16, gloss=.5)
        m.tube([(0, 0, -.90), (0, 0, -1.25), (0, 0, -1.70)], [.18, .17, .015], lambda t, a: blend('turbo', 'gold_pale', t ** .7),
               n=7, sides=14, caps=0, glow=1)                   # its tip, which points at the player, is brightest
        for a in range(0, 360, 120):
            with m.at(R('Z', a + 30)):
                m.sweep([(.30, 0, -.28), (.58, 0, -.62), (.64, 0, -.94)], [.20, .15, .04], 'coral', sides=6, caps=1,
                        flat=.35, up=(0, 1, 0), gloss=.5)
    m.ball((0, .18, .37), (.15, .15, .07), 'sky', segs=10, rings=5, gloss=.9)
    return m


# ------------------------------------------------------------------- slingshot
def slingshot():
    """A round pool on a tower and two posts, whose meshes run from -1 to 1 so that they can be stretched. Origin: the water."""
    deck, water, posts = Model(), Model(), {}
    with deck.tint(rise(-20, 1, .15, .03)):
        deck.lathe([(2.6, -22), (2.1, -18), (1.9, -6), (4.6, -1.4), (5.5, -.7), (5.85, -.25), (5.75, .12), (5.3, .28),
                    (4.95, .18), (4.85, 0)],
                   lambda i, j: ('coral', 'white', 'cream', 'white')[i] if i < 4
                   else ('coral' if (j // 6) % 2 else 'white'), segs=72, crisp=True, gloss=.4)
    steps, segs = (1, .6, 0), 72                              # of the way from the middle to the rim
    water.patch([[(4.9 * q * math.cos(TAU * j / segs), 4.9 * q * math.sin(TAU * j / segs), .01) for j in range(segs if q else 1)]
                 for q in steps], 'flow', close=True, uv=lambda i, j: (steps[i], j / segs), material='pool')
    cap = [(.50 * math.cos(math.radians(angle)), .79 + .21 * math.sin(math.radians(angle))) for angle in range(0, 90, 15)]  # round once stretched
    for side, s in (('Left', -1), ('Right', 1)):
        post = Model()
        post.lathe([(.62, -1), (.54, -.34), (.48, .30), *cap, (0, 1)],
                   lambda i, j: 'white' if i == 1 else 'grape', segs=24, crisp=True, gloss=.3)
        posts[f'{side}Post'] = (post, (3.0 * s, 2.6, 1))
    pouch = Model()
    pouch.sweep([(-.95, 0, 0), (-.55, -.30, 0), (0, -.42, 0), (.55, -.30, 0), (.95, 0, 0)], [.13, .26, .32, .26, .13],
                'coral', sides=8, caps=2, flat=1.0, gloss=.4)
    return {'Deck': deck, 'Water': water, **posts, 'Pouch': (pouch, (0, -.6, 1.2))}


def riding_booster(path):
    """The booster that rides ahead of the player. Clips: Idle, a wave that runs through the arrows; Boost, they
    dart ahead. They stay on the water: whoever takes them rides over them."""
    m, joints = Model(), [(f'Arrow{i + 1}', None, (0, start + 1.2, 0)) for i, start in enumerate(ARROWS)]
    for (joint, _, _), start in zip(joints, ARROWS):
        with m.skin(joint):
            arrow(m, start)

    def swell(t, i):
        return (0, 0, 0), (0, 0, 0), 1 + .1 * max(0, sway(t, 1, -.22 * i))

    def dart(t, i):
        own = min(1, max(0, t * 1.5 - .25 * i))
        return (0, keyed(own, (0, 0), (.5, 1.6), (1, 0)), 0), (0, 0, 0), keyed(own, (0, 1), (.4, 1.2), (1, 1))
    clips = {name: (length, lambda t, one=one: {joint: one(t, i) for i, (joint, _, _) in enumerate(joints)})
             for name, length, one in (('Idle', .9, swell), ('Boost', .75, dart))}
    return write_creature(path, 'RidingBooster', joints, m, clips, occlusion=0)


def drop():
    """A shining ball of radius 1: water drops, lights."""
    m = Model()
    m.ball((0, 0, 0), 1, 'white', segs=15, rings=9, gloss=.4, glow=.45)
    return m


def drop_far():
    return Model().ball((0, 0, 0), 1.1, 'white', segs=5, rings=3, gloss=.4, glow=.45)


MODELS = dict(ice=(ice, 0), whirlpool=(whirlpool, 0), spark=(spark, 0), power_wave=(power_wave, 0),
              rocket=(rocket, .4), slingshot=(slingshot, 1.5), splash=(splash, 0), drop=(drop, 0), chip=(chip, 0),
              drop_far=(drop_far, 0), whirlpool_far=(Model.far(whirlpool, .5, 0), 0))
RIGGED = {'riding_booster': riding_booster}
