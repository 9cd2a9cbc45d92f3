"""Animated figures with small skeletons of their own: shark, spectators, gull, rubber duck."""
import math

from mathutils import Vector

from .clips import wave
from .mesh import Model, R, T, TAU, facing, rad, rise, through_points
from .rig import write_creature
from .simplify import simplified
from .skeleton import smooth

# ------------------------------------------------------------------- shark
BLUE, DEEP, NAVY, BELLY = '#3D8BF7', '#2F76E6', '#1E4FBF', '#F4FAFF'
BODY, HEAD = 'PA_SharkBodyJnt', 'PA_SharkHeadJnt'           # the game looks these joints up by name
SHARK = [(BODY, None, (0, -.2, 1.0)), (HEAD, BODY, (0, .65, 1.0)), ('Jaw', HEAD, (0, .80, .82)),
         ('Tail1', BODY, (0, -1.15, 1.0)), ('Tail2', 'Tail1', (0, -2.05, .98)),
         ('LeftFin', BODY, (-.72, .15, .62)), ('PA_SharkLeftFinTipJnt', 'LeftFin', (-1.75, -.35, .30)),
         ('RightFin', BODY, (.72, .15, .62)), ('PA_SharkRightFinTipJnt', 'RightFin', (1.75, -.35, .30))]


def trunk(p):
    """Weights along the back: tail, body, head."""
    head = smooth(-.1, .6, p.y)
    tail = 1 - smooth(-1.6, -.7, p.y)
    tip = 1 - smooth(-2.4, -1.7, p.y)
    return {k: w for k, w in ((BODY, (1 - head) * (1 - tail)), (HEAD, head), ('Tail1', tail * (1 - tip)),
                              ('Tail2', tail * tip)) if w > 0}


# along it, half its width, half its height, how high its middle is
FORM = [Vector(key) for key in ((-2.68, .05, .07, .98), (-2.3, .21, .27, .98), (-1.7, .46, .50, .98),
                                (-.95, .76, .73, .99), (-.15, .95, .86, 1.0), (.65, 1.0, .88, 1.0))]
FACE, LIP = Vector((1.0, 1.5, .88)), -14                        # half its size; how high the mouth lies, in degrees


def section(t):
    """The shark's form across at t: 0 to 1 from tail to shoulders, on to 2 at the nose."""
    if t <= 1:
        return through_points(FORM, t)
    a = rad(90 * (t - 1))
    return Vector((.65 + FACE.y * math.sin(a), FACE.x * math.cos(a), FACE.z * math.cos(a), 1.0))


def flank(t, degrees, k=1.0):
    """A point of its skin: 0 degrees at its sides, 90 on its back."""
    y, r, h, z = section(t)
    return Vector((r * k * math.cos(rad(degrees)), y, z + h * k * math.sin(rad(degrees))))


def waterline(t):
    """Where blue turns white."""
    if t <= 1:
        return LIP + 17 * math.sin(math.pi * t) - 12 * (1 - t)
    low = math.sin(rad(LIP)) / max(.001, math.cos(rad(90 * (t - 1))))
    return -90 if low <= -1 else math.degrees(math.asin(low))


def shark_mesh():
    m, centre = Model(), Vector((0, .65, 1.0))
    along, across = [i / 10 for i in range(1, 11)], 20
    face = [1 + i / 8 for i in range(1, 7)] + [1 + (90 + LIP) / 90, 1.93]

    def rows(stations, low, high, count=across):
        return [[flank(t, low(t) + (high(t) - low(t)) * j / count) for j in range(count + 1)] for t in stations]
    with m.skin(trunk):
        with m.tint(rise(.5, 1.95, .22, .05)):
            m.patch([[flank(0, 0, 0)], *rows(along + face, waterline, lambda t: 180 - waterline(t)), [flank(2, 0)]],
                    BLUE, gloss=.45, flip=True)
        m.patch([[flank(0, 0, 0)], *rows(along, lambda t: 180 - waterline(t), lambda t: 360 + waterline(t), 14),
                 [flank(1.12, 180 + 180 * j / 14, .93) for j in range(15)]], BELLY, gloss=.4, flip=True)

        def stroke(t, lean, degrees, widths, n=5):
            """A line painted on the skin, from one of the angles to the other, further forward in its middle."""
            low, high = degrees
            m.tube([flank(t + lean * math.sin(math.pi * i / 6), low + (high - low) * i / 6) for i in range(7)], widths,
                   NAVY, n=n, sides=5, caps=1, flat=.4, up=(0, 1, 0), gloss=.1)
        for t, low in ((.24, 42), (.42, 30), (.60, 24)):          # a tiger's stripes
            stroke(t, .07, (low, 180 - low), (.012, .07, .115, .07, .012), 13)
        for t in (.86, .93, 1.0):                                 # gills
            for side in (0, 1):
                stroke(t, -.02, (180 - 44 if side else 44, 180 if side else 0), (.03, .06, .03))

    def at(a, e, k=1.0):
        a, e = rad(a), rad(e)
        return centre + Vector((FACE.x * math.sin(a) * math.cos(e) * k, FACE.y * math.cos(a) * math.cos(e) * k,
                                FACE.z * math.sin(e)))
    around = range(-90, 91, 10)
    with m.skin(HEAD):
        m.patch([[at(a, LIP) for a in around], [at(a, LIP, .5) + Vector((0, 0, .10)) for a in around]], 'mouth',
                gloss=.1)
    with m.skin('Jaw'):
        m.patch([[at(a, e, 1.0) for a in around] for e in (LIP, -24, -36, -50, -68)] + [[at(0, -90)]],
                BELLY, gloss=.4)
        m.patch([[at(a, LIP) for a in around], [at(a, LIP - 4, .78) - Vector((0, 0, .10)) for a in around],
                 [(0, .7, .68)]], 'mouth', flip=True, gloss=.1)
        m.ball((0, 1.35, .66), (.42, .50, .11), 'tongue', segs=14, rings=6, gloss=.3)
    for a in range(-84, 85, 14):                                # teeth in both rows, back to the corners of the jaw
        for joint, e, dz, k in ((HEAD, LIP, -.21, .965), ('Jaw', LIP, .17, .95)):
            p = at(a + (7 if dz > 0 else 0), e, k)
            tip = Vector((.13 * math.sin(rad(a)) ** 5 if dz > 0 else 0, 0, dz))       # those at the sides stand out
            with m.skin(joint):
                m.sweep([p, p + tip * .5, p + tip], [.100, .068, .010], 'white', sides=5,
                        caps=0, gloss=.3, glow=.25)
    with m.skin(HEAD):
        for s in (-1, 1):
            e = at(45 * s, 19)
            with m.at(facing(e - centre, e)):
                m.ball((0, 0, 0), (.22, .25, .10), 'ink', segs=16, rings=7, gloss=.3)
            out = (e - centre).normalized()
            m.ball(e + out * .075 + Vector((-.05, 0, .10)), .072, 'white', segs=10, rings=6, glow=1)
            m.ball(e + out * .080 + Vector((.05, 0, -.10)), .034, '#7FC4FF', segs=8, rings=5, glow=.8)
            m.tube([at(20 * s, 30, 1.03), at(42 * s, 41, 1.07), at(66 * s, 40, 1.05)], [.06, .115, .05], NAVY, n=8,
                   sides=8, caps=2, gloss=.3)
    with m.skin(BODY), m.tint(rise(1.5, 2.8, .25, .05)):
        m.tube([(0, -.62, 1.55), (0, -.98, 2.16), (0, -1.62, 2.72)], [.62, .40, .06], DEEP, n=8, sides=12, caps=2,
               flat=.36, up=(1, 0, 0), gloss=.4)
    with m.skin('Tail1'):                                       # a plaster: somebody bit back
        p = flank(.53, 48)
        out = (flank(.53, 52) - p).cross(flank(.57, 48) - p)
        for turn in (30, -60):
            with m.at(facing(out if out.z > 0 else -out, p) @ R('Z', turn)):
                m.sweep([(-.22, 0, 0), (0, 0, .03), (.22, 0, 0)], .10, '#FFDDB0', sides=10, caps=3, flat=.45, gloss=.1)
    for side, s in (('Left', -1), ('Right', 1)):
        fin, tip = side + 'Fin', f'PA_Shark{side}FinTipJnt'
        with m.skin(lambda p: {fin: 1 - smooth(1.0, 1.7, abs(p.x)), tip: smooth(1.0, 1.7, abs(p.x))}):
            m.tube([(.68 * s, .30, .66), (1.30 * s, .05, .50), (1.95 * s, -.52, .30)], [.46, .33, .06], DEEP, n=7,
                   sides=10, caps=1, flat=.28, gloss=.4)
        with m.skin('Tail2'):
            m.tube([(0, -2.42, .98), (0, -2.92, .98 + .50 * s), (0, -3.38, .98 + (1.12 if s > 0 else -.72))],
                   [.20, .27, .05], DEEP, n=8, sides=12, caps=2, flat=.38, up=(1, 0, 0), gloss=.4)
    return m


def swim(t):
    s = wave(t, 1)
    return {BODY: ((0, 0, .05 * wave(t, 2)), (1.5 * wave(t, 2, .1), 4 * s, 3 * wave(t, 1, .25))),
            HEAD: ((0, 0, 0), (0, -7 * wave(t, 1, -.05), 0)),
            'Jaw': ((0, 0, 0), (15 + 4 * wave(t, 1), 0, 0)), 'Tail1': ((0, 0, 0), (0, 14 * wave(t, 1, -.12), 0)),
            'Tail2': ((0, 0, 0), (0, 26 * wave(t, 1, -.25), 0)),
            'LeftFin': ((0, 0, 0), (0, 0, 8 * wave(t, 1, .3))), 'RightFin': ((0, 0, 0), (0, 0, 8 * wave(t, 1, .3)))}


def keyed(t, *keys):
    """Smooth value through (time, value) keys."""
    for (a, x), (b, y) in zip(keys, keys[1:]):
        if t <= b:
            return x + (y - x) * smooth(a, b, t)
    return keys[-1][1]


def bite(t):
    jaw = keyed(t, (0, 15), (.34, 56), (.50, -2), (.64, 24), (.78, 6), (1, 15))
    rear = keyed(t, (0, 0), (.34, -20), (.52, 9), (.75, -3), (1, 0))
    lunge = keyed(t, (0, 0), (.30, -.22), (.50, .55), (.75, .1), (1, 0))
    return {BODY: ((0, lunge, .10 * max(0, -rear / 20)), (rear * .5, 0, 0)), HEAD: ((0, 0, 0), (rear, 0, 0)),
            'Jaw': ((0, 0, 0), (jaw, 0, 0)),
            'Tail1': ((0, 0, 0), (rear * .6, 10 * wave(t, 2), 0)),
            'Tail2': ((0, 0, 0), (rear * .8, 18 * wave(t, 2, -.1), 0)),
            'LeftFin': ((0, 0, 0), (0, 0, -rear)), 'RightFin': ((0, 0, 0), (0, 0, rear))}


def tumble(t):
    """Falling: the mouth open, the fins beat like wings."""
    f = 24 * wave(t, 2)
    return {BODY: ((0, 0, .06 * wave(t, 2, .25)), (-8 + 4 * wave(t, 1), 0, 7 * wave(t, 1, .2))),
            HEAD: ((0, 0, 0), (-10, 5 * wave(t, 1), 0)), 'Jaw': ((0, 0, 0), (36 + 6 * wave(t, 2), 0, 0)),
            'Tail1': ((0, 0, 0), (-10, 16 * wave(t, 2), 0)), 'Tail2': ((0, 0, 0), (-8, 28 * wave(t, 2, -.15), 0)),
            'LeftFin': ((0, 0, 0), (0, 0, 12 + f)), 'RightFin': ((0, 0, 0), (0, 0, -12 - f))}


def leave(t):
    """Down from under its rider, up again ahead of him, and away."""
    up = keyed(t, (0, 0), (.28, -2.2), (.45, -1.5), (.66, -.9), (1, -4.2))
    on = keyed(t, (.16, 0), (.9, 9))
    pitch = keyed(t, (.50, -6), (.72, 8), (1, 34))
    size = keyed(t, (0, 1), (.85, 1), (1, .55))
    return {BODY: ((0, on, up), (pitch, 0, 0), size), HEAD: ((0, 0, 0), (pitch * .25, 0, 0)),
            'Jaw': ((0, 0, 0), (keyed(t, (0, 15), (.3, 4)), 0, 0)), 'Tail1': ((0, 0, 0), (0, 14 * wave(t, 3), 0)),
            'Tail2': ((0, 0, 0), (0, 26 * wave(t, 3, -.1), 0)), 'LeftFin': ((0, 0, 0), (0, 0, 0)),
            'RightFin': ((0, 0, 0), (0, 0, 0))}


def shark(path):
    """Carries a rider: give `CharAnchor` a rider in its seated clips."""
    clips = dict(swim=(.9, swim), Bite=(.7, bite), Fall=(.8, tumble), Exit=(1.2, leave))
    return write_creature(path, 'Shark', SHARK, shark_mesh(), clips,
                          [('CharAnchor', BODY, (0, -.22, 1.34)), ('Crown', HEAD, (0, .95, 1.84)),
                           ('Trail', None, (0, -.4, 0))])


# ------------------------------------------------------------------- spectators
CROWD = [('Hips', None, (0, 0, .50)), ('Head', 'Hips', (0, 0, .92)), ('LeftArm', 'Hips', (-.20, 0, .84)),
         ('RightArm', 'Hips', (.20, 0, .84))]
LOOKS = dict(a=('skin2', 'coral', 'hair_brown', 'sun'), b=('skin4', 'sun', 'hair_black', 'sky'),
             c=('skin1', 'mint', 'hair_blond', 'berry'), d=('skin3', 'grape', 'hair_ginger', 'white'))


def spectator_mesh(skin, shirt, hair, extra):
    m = Model()
    body = lambda p: {'Hips': 1 - smooth(.86, .98, p.z), 'Head': smooth(.86, .98, p.z)}
    with m.skin(body), m.tint(rise(0, .9, .3, .05)):
        m.lathe([(.0, .02), (.15, .025), (.18, .06), (.19, .20), (.25, .42), (.26, .58), (.22, .80), (.11, .94)],
                lambda i, j: extra if i < 4 else shirt, segs=14, crisp=True, gloss=.15)
    with m.skin('Head'):
        m.ball((0, .01, 1.24), (.37, .34, .34), skin, segs=16, rings=10, gloss=.15)
        with m.tint(rise(.95, 1.6, .4, .08)):
            rows = []
            for e, off in ((0, 1.06), (6, 1.12), (22, 1.13), (40, 1.13), (56, 1.13), (73, 1.13)):
                row = []
                for j in range(18):
                    a = TAU * j / 18 + TAU / 4
                    low = 26 * math.sin(a) - (18 if math.sin(a) < 0 else 0)
                    q = rad(low + (90 - low) * e / 90)
                    row.append((.37 * off * math.cos(a) * math.cos(q), .01 + .34 * off * math.sin(a) * math.cos(q),
                                1.24 + .34 * off * math.sin(q)))
                rows.append(row)
            m.patch([*rows, [(0, .01, 1.24 + .34 * 1.12)]], hair, close=True, gloss=.15)
        for s in (-1, 1):
            m.ball((.135 * s, .310, 1.225), (.048, .035, .070), 'ink', segs=10, rings=6, gloss=.4)
        smile = [(x, 1.055 + 5 * x * x) for x in (-.095, -.055, 0, .055, .095)]
        m.sweep([(x, .01 + .34 * math.sqrt(1 - (x / .37) ** 2 - ((z - 1.24) / .34) ** 2), z) for x, z in smile],
                [.010, .022, .028, .022, .010], 'mouth', sides=6, caps=1)
    for side, s in (('Left', -1), ('Right', 1)):
        with m.skin(side + 'Arm'):
            m.sweep([(.19 * s, 0, .84), (.36 * s, 0, .80), (.55 * s, 0, .80)], [.075, .068, .085],
                    lambda t, a: shirt if t < .4 else skin, sides=8, caps=2, crisp=True, gloss=.15)
    return m


def dance1(t):
    """Jumping with both arms up."""
    up = abs(wave(t, 1)) ** .8
    squash = .90 + .15 * up
    return {'Hips': ((0, 0, .22 * up - .05), (0, 0, 4 * wave(t, 1)),
                     (1 / math.sqrt(squash), 1 / math.sqrt(squash), squash)),
            'Head': ((0, 0, 0), (-8 * up, 0, -8 * wave(t, 1))),
            'LeftArm': ((0, 0, 0), (0, 0, 58 + 16 * up)), 'RightArm': ((0, 0, 0), (0, 0, -58 - 16 * up))}


def dance2(t):
    """Swaying, one arm waving high, then the other."""
    s = wave(t, 1)
    return {'Hips': ((.05 * s, 0, .03 * abs(wave(t, 1, .25))), (0, 10 * s, 10 * s), (1, 1, 1 + .03 * wave(t, 2))),
            'Head': ((0, 0, 0), (0, -8 * s, -14 * wave(t, 1, -.06))),
            'LeftArm': ((0, 0, 0), (0, 0, 20 - 48 * s + 6 * wave(t, 4))),
            'RightArm': ((0, 0, 0), (0, 0, -20 - 48 * s + 6 * wave(t, 4)))}


def spectator(look):
    return lambda path: write_creature(path, 'Spectator', CROWD, spectator_mesh(*LOOKS[look]),
                                       dict(Dance1=(.9, dance1), Dance2=(1.6, dance2)))


# ------------------------------------------------------------------- gull
GULL = [('Hips', None, (0, 0, 0)), ('LeftWing', 'Hips', (-.14, .05, .06)), ('LeftTip', 'LeftWing', (-.75, .02, .10)),
        ('RightWing', 'Hips', (.14, .05, .06)), ('RightTip', 'RightWing', (.75, .02, .10))]


def gull(path):
    m = Model()
    with m.skin('Hips'), m.tint(rise(-.25, .3, .15)):
        m.tube([(0, -.62, .04), (0, -.25, .02), (0, .25, .02), (0, .52, .13)], [.07, .19, .22, .17], 'white', n=7,
               sides=8, caps=2, gloss=.2)
        m.sweep([(0, .66, .13), (0, .84, .09)], [.065, .012], 'mango', sides=5, caps=1, gloss=.4)
        for s in (-1, 1):
            m.ball((.125 * s, .58, .19), (.032, .035, .045), 'ink', segs=6, rings=3)
            m.sweep([(0, -.60, .04), (.12 * s, -.86, .05)], [.06, .05], 'white', sides=4, caps=1, flat=.4)
    for side, s in (('Left', -1), ('Right', 1)):
        with m.skin(lambda p: {side + 'Wing': 1 - smooth(.6, .9, abs(p.x)), side + 'Tip': smooth(.6, .9, abs(p.x))}):
            m.tube([(.08 * s, .03, .06), (.72 * s, .10, .10), (1.45 * s, -.14, .08)], [.20, .19, .03],
                   lambda t, a: '#5B6B8C' if t > .8 else '#DCE8FA', n=7, sides=6, caps=1, flat=.22,
                   crisp=True, gloss=.15)

    def fly(t):
        f, g = 26 * wave(t, 1), 30 * wave(t, 1, -.16)
        return {'Hips': ((0, 0, -.09 * wave(t, 1, .02)), (0, 0, 0)), 'LeftWing': ((0, 0, 0), (0, 0, f)),
                'LeftTip': ((0, 0, 0), (0, 0, g)), 'RightWing': ((0, 0, 0), (0, 0, -f)),
                'RightTip': ((0, 0, 0), (0, 0, -g))}
    return write_creature(path, 'Gull', GULL, m, dict(Fly=(.7, fly)), occlusion=0)


def duck():
    """The rubber duck that chases rivals; 1.4 m long, origin at its water line."""
    m = Model()
    with m.tint(rise(-.2, 1.3, .30, .06)):
        m.ball((0, -.05, .20), (.52, .66, .42), 'sun', segs=16, rings=9, gloss=.6)
        m.tube([(0, -.50, .36), (0, -.72, .50), (0, -.80, .74)], [.26, .17, .03], 'sun', n=5, sides=8, caps=1, gloss=.6)
        m.ball((0, .30, .82), (.40, .39, .37), 'sun', segs=14, rings=9, gloss=.6)
    m.tube([(0, .60, .78), (0, .82, .74), (0, .98, .80)], [.19, .165, .06], 'mango', n=5, sides=9, caps=2, flat=.45,
           gloss=.5)
    for s in (-1, 1):
        with m.at(T(.46 * s, -.14, .34) @ R('X', 24) @ R('Y', -12 * s)):
            m.ball((0, 0, 0), (.12, .34, .20), '#FFDB55', segs=10, rings=6, gloss=.5)
        m.ball((.27 * s, .575, .93), (.065, .055, .095), 'ink', segs=8, rings=5, gloss=.3)
        m.ball((.27 * s + .018, .625, .965), .028, 'white', segs=6, rings=4, glow=1)
        m.sweep([(.12 * s, .66, 1.055), (.36 * s, .55, 1.09)], .028, 'ink', sides=4,
                caps=1)           # a determined look
    return m


MODELS = dict(duck=(duck, .5), duck_far=(simplified(duck, .4), 0))
RIGGED = dict(shark=shark, gull=gull, **{f'spectator_{look}': spectator(look) for look in LOOKS})
