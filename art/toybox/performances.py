"""What the riders do: every clip by the name that the game plays it by. Time in seconds."""
from .clips import DIVE, HANG, SIT, STAND, plus, pose, wave

CLIPS = {}


def clip(name, length, keys, loop=True, layer=None, blinks=(), hair=1.0):
    """keys: (time, pose); a loop returns to its first pose by itself. layer(t, pose) adds motion on top, with t
    running from 0 to 1; blinks: times; hair: how much the hair lags behind."""
    CLIPS[name] = dict(length=length, keys=keys, loop=loop, layer=layer, blinks=blinks, hair=hair)


def bob(strength=1.0):
    """Breathing and the ring's gentle rocking; the head counters a little later."""
    def layer(t, p):
        p['move'] = plus(p['move'], 0, 0, .012 * strength * wave(t, 2))
        p['squash'] *= 1 + .014 * strength * wave(t, 2, .1)
        p['body'] = plus(p['body'], 0, 0, 1.8 * strength * wave(t, 1))
        p['head'] = plus(p['head'], 1.6 * strength * wave(t, 2, -.12), 0, -2.4 * strength * wave(t, 1, -.06))
    return layer


def shift(p, field, side, x=0.0, y=0.0, z=0.0):
    p[field + side] = plus(p[field + side], x, y, z)


# ------------------------------------------------------------------- riding the ring
clip('idle', 2.4, [(0, SIT)], layer=bob(), blinks=(.8,))
clip('center', 1.6, [(0, pose(SIT, body=(4, 0, 0), head=(-4, 0, 0), hand=(.58, .16, -.02), elbow=(.60, -.08, .24)))],
     layer=bob(1.2), blinks=(1.1,))
LEFT = pose(SIT, body=(0, -8, -17), bend=(6, -8, -16), head=(-2, -10, 12), brows=.4,
            handl=(.68, .02, -.10), elbowl=(.68, -.14, .10), handr=(.56, .18, .06), elbowr=(.50, -.06, .36),
            footl=(.30, .76, .01), footr=(.22, .80, .12))
RIGHT = pose(SIT, body=(0, 8, 17), bend=(6, 8, 16), head=(-2, 10, -12), brows=.4,
             handr=(.68, .02, -.10), elbowr=(.68, -.14, .10), handl=(.56, .18, .06), elbowl=(.50, -.06, .36),
             footr=(.30, .76, .01), footl=(.22, .80, .12))
clip('left', 1.2, [(0, LEFT)], layer=bob(.8))
clip('right', 1.2, [(0, RIGHT)], layer=bob(.8))


def rattle(t, p):
    """Speed: quick small shakes, the feet flutter."""
    p['move'] = plus(p['move'], .006 * wave(t, 7), 0, .010 * wave(t, 8))
    p['body'] = plus(p['body'], 1.6 * wave(t, 8, .2), 0, 1.8 * wave(t, 4))
    p['head'] = plus(p['head'], 2.4 * wave(t, 8, .05), 0, -2.0 * wave(t, 4))
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'foot', side, z=.035 * wave(t, 8, phase))


clip('boost', 1.0, [(0, pose(SIT, body=(20, 0, 0), bend=(8, 0, 0), head=(-24, 0, 0), hand=(.50, .40, .02),
                             elbow=(.66, .02, .16), mouth=1.45,
                             eyes=1.08, brows=1.0, foot=(.27, .84, .10)))], layer=rattle, hair=1.4)


JOLT = pose(SIT, move=(0, -.04, .06), body=(-26, 0, 10), bend=(-10, 0, 0), head=(26, 0, -10), free=1.0,
            hand=(.70, .10, .72), elbow=(.66, -.06, .34),
            foot=(.34, .72, .34), knee=(.26, .40, .34), eyes=1.15, brows=1.3, mouth=1.6)
BOUNCE = pose(SIT, squash=.88, body=(12, 0, -6), head=(8, 0, 6), hand=(.60, .16, .02), elbow=(.66, -.02, .20), eyes=.2,
              mouth=.7, brows=-.3)
clip('HitObstacle', 1.1, [(0, SIT), (.10, JOLT), (.34, pose(JOLT, body=(-14, 0, -12), head=(10, 0, 14))), (.58, BOUNCE),
                          (.80, pose(SIT, squash=1.04, head=(0, 0, -5))), (1.1, SIT)], loop=False)
clip('Hit', .8, [(0, pose(SIT, move=(0, 0, .10), squash=1.08, free=1.0, hand=(.70, .06, .50), elbow=(.62, -.06, .26),
                          foot=(.28, .70, .20))),
                 (.12, pose(BOUNCE, squash=.80, eyes=.07)),
                 (.34, pose(SIT, squash=1.07, move=(0, 0, .04), head=(-4, 0, 0), mouth=1.4)),
                 (.54, pose(SIT, squash=.98)), (.8, SIT)], loop=False)


# ------------------------------------------------------------------- against the camera's glass, at frame 16
def flail(t, p):
    """Arms and legs whirl until it hits; then only the toes twitch."""
    strength = max(0.0, 1 - t / .5)
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'hand', side, 0, .22 * strength * wave(t, 4, phase), .26 * strength * wave(t, 4, phase + .25))
        shift(p, 'foot', side, 0, .20 * strength * wave(t, 4, phase + .5), .12 * strength * wave(t, 4, phase))


THROWN = pose(STAND, hand=(.62, .20, .66), elbow=(.58, .02, .40), foot=(.34, .16, -.40), knee=(.30, .20, -.20), toe=-20,
              hang=1.0, eyes=1.2, brows=1.3, mouth=1.7, body=(-10, 0, 0), head=(10, 0, 0))
SPLAT = pose(THROWN, squash=.90, hand=(.78, .34, .78), elbow=(.62, .20, .44), foot=(.52, .34, -.34), knee=(.46, .34, -.08),
             toe=-40, body=(8, 0, 0), head=(-6, 0, 10), eyes=.16, brows=-.4, mouth=1.9)
clip('KoScreenHit', 1.0, [(0, THROWN), (.30, pose(THROWN, body=(-4, 0, 10), head=(6, 0, -12))), (16 / 30, SPLAT),
                          (.66, pose(SPLAT, squash=1.04, head=(-4, 0, -6))),
                          (.80, pose(SPLAT, squash=.97, eyes=1.25, brows=1.2, mouth=.8, head=(-6, 0, 14))),
                          (1.0, pose(SPLAT, squash=1.0, eyes=1.25, brows=1.2, mouth=.8, head=(-6, 0, 16)))],
     loop=False, layer=flail)


# ------------------------------------------------------------------- in the air
def swing(t, p):
    """Hanging by the hands: the body swings, the legs follow a quarter later."""
    p['move'] = plus(p['move'], .022 * wave(t, 1), .050 * wave(t, 1, .25), .010 * wave(t, 2))
    p['body'] = plus(p['body'], -9 * wave(t, 1, .22), 0, 5 * wave(t, 1))
    p['head'] = plus(p['head'], 5 * wave(t, 1, .16), 0, -5 * wave(t, 1, -.05))
    for side, phase in (('l', 0), ('r', .08)):
        shift(p, 'foot', side, y=-.13 * wave(t, 1, .02 + phase), z=.02 * wave(t, 2, phase))
        shift(p, 'knee', side, y=-.05 * wave(t, 1, .1 + phase))


clip('glider', 2.0, [(0, HANG)], layer=swing, blinks=(1.3,))
BANK = pose(HANG, body=(8, 0, -16), bend=(0, 0, -8), head=(-4, 0, 14))
clip('gliderLeft', 2.0, [(0, pose(BANK, body=(8, -6, 20), bend=(0, 0, 8), head=(-4, -8, -22), move=(-.10, 0, .02)))],
     layer=swing)
clip('gliderRight', 2.0, [(0, pose(BANK, body=(8, 6, -20), bend=(0, 0, -8), head=(-4, 8, 22), move=(.10, 0, .02)))],
     layer=swing)


def kick(t, p):
    """Held by the glider, the legs run on."""
    swing(t, p)
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'foot', side, 0, .16 * wave(t, 2, phase + .5), .07 * wave(t, 2, phase + .25))
        shift(p, 'knee', side, 0, .10 * wave(t, 2, phase + .45), .03 * wave(t, 2, phase + .3))


clip('fall', 1.8, [(0, pose(HANG, brows=1.0, mouth=1.5, eyes=1.08))], layer=kick, blinks=(1.1,))


def flutter(t, p):
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'foot', side, 0, .045 * wave(t, 4, phase), 0)
        shift(p, 'hand', side, .012 * wave(t, 4, phase), .018 * wave(t, 4, phase + .2), 0)
    p['body'] = plus(p['body'], 1.5 * wave(t, 2), 0, 2.5 * wave(t, 1))


clip('diveJump', 1.2, [(0, DIVE)], layer=flutter)


def tumble(t, p):
    p['body'] = plus(p['body'], 360 * t, 0, 0)


def spread(t, p):
    p['body'] = plus(p['body'], 6 * wave(t, 1, .25), 0, 16 * wave(t, 1))
    p['head'] = plus(p['head'], 0, 0, -12 * wave(t, 1, -.08))
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'hand', side, 0, 0, .08 * wave(t, 2, phase))
        shift(p, 'foot', side, .05 * wave(t, 2, phase), 0, .05 * wave(t, 2, phase + .25))


def run_on(t, p):
    """The legs run on in the air, the arms row backwards."""
    p['body'] = plus(p['body'], 0, 8 * wave(t, 2), 5 * wave(t, 1))
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'foot', side, 0, .30 * wave(t, 2, phase), .12 * wave(t, 2, phase + .25))
        shift(p, 'knee', side, 0, .16 * wave(t, 2, phase), .05 * wave(t, 2, phase + .25))
        shift(p, 'hand', side, 0, .26 * wave(t, 2, phase + .25), .24 * wave(t, 2, phase))


# Rivals in the last flight, each in its own way.
clip('diveCurl', 1.1, [(0, pose(STAND, hand=(.34, .36, -.08), elbow=(.52, .18, .08), free=1.0, foot=(.17, .40, -.02),
                                knee=(.18, .42, .22), toe=-10, hang=1.0, bend=(28, 0, 0), head=(18, 0, 0), eyes=.12, mouth=1.2))],
     layer=tumble)
clip('diveStar', 1.6, [(0, pose(STAND, hand=(.80, .06, .66), elbow=(.60, .0, .42), free=1.0, foot=(.50, .02, -.36),
                                knee=(.34, .06, -.18), toe=-30, hang=1.0, body=(6, 0, 0), joy=1.0, mouth=1.7))], layer=spread)
clip('diveKick', 1.0, [(0, pose(STAND, hand=(.64, .10, .56), elbow=(.60, .0, .34), free=1.0, foot=(.19, .10, -.40),
                                knee=(.19, .18, -.18), toe=-20, hang=1.0, body=(-8, 0, 0), head=(6, 0, 0), eyes=1.15, brows=1.2,
                                mouth=1.7))], layer=run_on)
# The game itself turns a diving rider head down.
clip('isDiving', .8, [(0, pose(DIVE, body=(-8, 0, 0), bend=(-6, 0, 0), head=(-40, 0, 0), hand=(.40, -.16, -.04),
                               elbow=(.46, -.14, .14), mouth=1.0,
                               eyes=.72, brows=-.5))], layer=flutter, hair=1.5)
TUCK = pose(STAND, hand=(.30, .34, .02), elbow=(.50, .16, .20), foot=(.16, .34, -.10), knee=(.17, .40, .20), toe=-10,
            hang=1.0, bend=(26, 0, 0),
            head=(16, 0, 0), eyes=.12, mouth=.9)
clip('DiveFromSky', 1.5, [(0, pose(STAND, hand=(.60, .0, .80), elbow=(.62, 0, .45), hang=1.0, toe=-30, mouth=1.4,
                                   body=(-10, 0, 0))),
                          (.25, pose(TUCK, body=(50, 0, 0))), (.55, pose(TUCK, body=(230, 0, 0))),
                          (.85, pose(TUCK, body=(385, 0, 0), eyes=.9)),
                          (1.08, pose(DIVE, body=(442, 0, 0), hand=(.36, .18, 1.04))),
                          (1.5, pose(DIVE, body=(430, 0, 0)))], loop=False)

# ------------------------------------------------------------------- in the pool, its water .65 above the origin
TREAD = pose(STAND, seat=(0, 0, .40), hand=(.66, .22, .20), elbow=(.58, .04, .20), foot=(.17, .05, -.40),
             knee=(.18, .16, -.20), toe=-20,
             hang=1.0, body=(-4, 0, 0), mouth=1.2)


def crawl(t, p):
    """Arms circle over and under, the body rolls towards the reaching arm, the feet flutter."""
    for side, phase, s in (('l', 0, -1), ('r', .5, 1)):
        u = t + phase
        p['hand' + side] = (.40 + .06 * wave(u, 1, .25), .10 + .24 * wave(u, 1, .5), .66 + .46 * wave(u, 1, .25))
        p['elbow' + side] = (.66, .02 + .20 * wave(u, 1, .5), .42 + .18 * wave(u, 1, .25))
        shift(p, 'foot', side, 0, .07 * wave(t, 3, phase), 0)
    p['body'] = plus(p['body'], 0, 7 * wave(t, 1, .25), 0)
    p['bend'] = plus(p['bend'], 0, 9 * wave(t, 1, .25), 0)
    p['head'] = plus(p['head'], 0, -12 * wave(t, 1, .2), 0)
    p['move'] = plus(p['move'], 0, 0, .015 * wave(t, 2))


def rejoice(t, p):
    """Waist high out of the water, bouncing, the fists pump in turn."""
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'hand', side, .03 * wave(t, 2, phase), 0, .10 * wave(t, 2, phase))
    p['move'] = plus(p['move'], 0, 0, .09 * wave(t, 4, .1))
    p['squash'] *= 1 + .03 * wave(t, 4, .2)
    p['body'] = plus(p['body'], 0, 0, 6 * wave(t, 2))
    p['head'] = plus(p['head'], 0, 7 * wave(t, 1, -.1), -5 * wave(t, 2, -.08))


clip('idleSwim', 2.4, [(0, pose(TREAD, seat=(0, .58, 1.04), body=(26, 0, 0), hand=(.66, .10, .84), elbow=(.66, .02, .38),
                                joy=1.0, mouth=1.7, brows=.8))], layer=rejoice)
clip('swim', 1.2, [(0, pose(DIVE, seat=(0, -.25, .56), body=(62, 0, 0), bend=(-12, 0, 0), head=(-40, 0, 0),
                            mouth=1.1))], layer=crawl)


# ------------------------------------------------------------------- on their feet
def breathe(t, p):
    p['squash'] *= 1 + .014 * wave(t, 2)
    p['head'] = plus(p['head'], 1.5 * wave(t, 2, -.15), 0, 2.5 * wave(t, 1))
    p['bend'] = plus(p['bend'], 0, 0, -2 * wave(t, 1, .1))
    for side in 'lr':
        shift(p, 'hand', side, .012 * wave(t, 2, -.1), 0, .010 * wave(t, 2))


clip('StandIdle', 2.8, [(0, STAND)], layer=breathe, blinks=(1.0, 2.3))


def surfing(t, p):
    p['move'] = plus(p['move'], .03 * wave(t, 1), 0, .025 * wave(t, 2))
    p['body'] = plus(p['body'], 3 * wave(t, 2), 0, 7 * wave(t, 1, .05))
    p['head'] = plus(p['head'], 0, 0, -8 * wave(t, 1))
    for side, s in (('l', -1), ('r', 1)):
        shift(p, 'hand', side, 0, 0, .09 * s * wave(t, 1, -.1))


clip('surf', 1.6, [(0, pose(STAND, move=(0, 0, -.12), body=(10, 62, 0), bend=(6, -14, 0), head=(-6, -44, 0),
                            hand=(.70, .04, .38), elbow=(.56, -.04, .34),
                            footl=(.06, .30, -.45), footr=(.06, -.30, -.45), kneel=(.20, .30, -.10),
                            kneer=(.26, -.26, -.10), mouth=1.4))],
     layer=surfing)

FLAT = pose(STAND, move=(0, -.10, -.40), body=(84, 0, 0), head=(-8, 0, 6), hand=(.62, .04, .62), elbow=(.60, 0, .40),
            foot=(.20, -.02, -.50), knee=(.19, .02, -.28),
            toe=-60, hang=1.0, eyes=.07, mouth=.6)
UP = pose(STAND, move=(0, -.06, -.22), body=(40, 0, 0), head=(-10, 0, -10), free=1, hand=(.40, .40, -.02),
          elbow=(.50, .16, .10), foot=(.18, -.02, -.45),
          knee=(.20, .26, -.18), eyes=.6, mouth=.8)
DIZZY = pose(STAND, body=(0, 0, 8), head=(4, 0, 14), hand=(.56, .10, .12), elbow=(.52, -.02, .24), eyes=.72, mouth=1.5,
             brows=.7)


def reel(t, p):
    """The head draws circles while the body sways."""
    k = min(1, max(0, (t - .42) * 5)) * min(1, (1 - t) * 6)
    p['head'] = plus(p['head'], 10 * k * wave(t, 4, .25), 0, 12 * k * wave(t, 4))
    p['bend'] = plus(p['bend'], 5 * k * wave(t, 4, .1), 0, 6 * k * wave(t, 4, -.15))


clip('newStandUp', 2.6, [(0, FLAT), (.35, pose(FLAT, head=(-20, 0, -6), eyes=.4)), (.75, UP),
                         (1.05, pose(DIZZY, squash=1.05)), (1.5, pose(DIZZY, body=(0, 0, -6))),
                         (2.0, DIZZY), (2.6, STAND)], loop=False, layer=reel, blinks=(2.3,))
clip('standup', 1.1, [(0, FLAT), (.38, UP), (.66, pose(STAND, squash=1.08, head=(-8, 0, 0), mouth=1.4)),
                      (.85, pose(STAND, squash=.97)), (1.1, STAND)], loop=False)

# ------------------------------------------------------------------- showcases, seated on the ring
WAVE = pose(SIT, body=(-4, 4, -4), head=(2, -4, 7), handr=(.74, .12, .66), elbowr=(.58, .0, .14), freer=1.0, mouth=1.4,
            brows=.5)


def greet(t, p, on=lambda t: 1.0):
    k = on(t)
    shift(p, 'hand', 'r', .10 * k * wave(t, 4), 0, -.03 * k * abs(wave(t, 4)))
    p['wristr'] = (0, 0, 24 * k * wave(t, 4, -.06))


def showcase(t, p):
    bob()(t, p)
    greet(t, p, lambda t: max(0.0, min(1.0, (t - .42) * 9, (.80 - t) * 9)))


clip('ShowcaseIdle', 4.8, [(0, SIT), (1.6, pose(SIT, head=(2, 14, 4))), (2.1, WAVE), (3.7, WAVE),
                           (4.2, pose(SIT, head=(4, -6, 0)))], layer=showcase,
     blinks=(.7, 1.5, 4.3))
clip('IdleVariation0', 3.2, [(0, SIT)], layer=bob(1.1), blinks=(.9, 2.4))
clip('IdleVariation1', 3.2, [(0, WAVE)], layer=lambda t, p: (bob(.8)(t, p), greet(t, p)), blinks=(1.7,))
clip('IdleVariation2', 3.2, [(0, pose(SIT, head=(0, -28, -4), bend=(0, -8, 0), brows=.4)),
                             (1.1, pose(SIT, head=(0, -26, 4), bend=(0, -8, 0), brows=.4)),
                             (1.7, pose(SIT, head=(-4, 28, 4), bend=(0, 8, 0), brows=.6)),
                             (2.7, pose(SIT, head=(0, 26, -4), bend=(0, 8, 0)))],
     layer=bob(.8), blinks=(1.35, 2.9))


def kick(t, p):
    bob(.8)(t, p)
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'foot', side, y=-.02 * wave(t, 6, phase), z=.04 + .10 * wave(t, 6, phase))
    p['body'] = plus(p['body'], 0, 3 * wave(t, 6), 0)


clip('IdleVariation3', 3.2, [(0, pose(SIT, body=(-14, 0, 0), head=(-4, 0, 5), hand=(.58, -.12, .0),
                                      elbow=(.52, -.26, .16), joy=1.0, mouth=1.5, foot=(.25, .76, .12)))],
     layer=kick)


def pump(t, p):
    up = max(0.0, wave(t, 4))
    p['move'] = plus(p['move'], 0, 0, .05 * up)
    p['squash'] *= 1 + .07 * wave(t, 4)
    for side in 'lr':
        shift(p, 'hand', side, -.03 * up, 0, .17 * up)
        shift(p, 'foot', side, 0, 0, .09 * up)
    p['head'] = plus(p['head'], -6 * up, 0, 6 * wave(t, 2))
    p['body'] = plus(p['body'], 0, 0, 5 * wave(t, 2))


CHEER = pose(SIT, body=(-4, 0, 0), head=(-4, 0, 0), hand=(.66, .10, .84), elbow=(.66, .02, .38), free=1.0,
             foot=(.30, .76, .12), knee=(.24, .46, .26),
             joy=1.0, mouth=1.7, brows=.8)
clip('IdleVariation4', 3.2, [(0, CHEER)], layer=pump)
clip('PodiumWin', 1.6, [(0, CHEER)], layer=lambda t, p: pump(t * .5, p))


def clap(t, p):
    bob(1.4)(t, p)
    for side in 'lr':
        shift(p, 'hand', side, .09 * abs(wave(t, 3)) ** .7, 0, 0)


CLAP = pose(SIT, hand=(.085, .46, .34), elbow=(.50, .16, .16), free=1.0, mouth=1.3, head=(2, 0, 5))
clip('PodiumNeutral', 1.8, [(0, CLAP)], layer=clap, blinks=(1.0,))


def sigh(t, p):
    p['squash'] *= 1 + .035 * wave(t, 1)
    p['head'] = plus(p['head'], -5 * wave(t, 1, -.1), 5 * wave(t, 1, .3), 0)
    for side in 'lr':
        shift(p, 'elbow', side, 0, 0, .03 * wave(t, 1))


clip('PodiumLose', 3.0, [(0, pose(SIT, body=(2, 0, 0), bend=(12, 0, 0), head=(15, 0, 5), hand=(.40, .42, .03),
                                  elbow=(.52, .18, .10), eyes=.66, mouth=.45,
                                  brows=.9))], layer=sigh, blinks=(1.2,))

SPIN = pose(SIT, move=(0, 0, .42), body=(0, 0, 0), free=1.0, hand=(.64, .06, .86), elbow=(.64, 0, .42), hang=1.0,
            foot=(.15, .04, -.40), knee=(.15, .08, -.22),
            toe=-30, joy=1.0, mouth=1.6, squash=1.10)
clip('SkinChange', 1.3, [(0, pose(SIT, squash=.97)), (.14, pose(SIT, squash=.82, head=(10, 0, 0), eyes=.1)),
                         (.40, pose(SPIN, body=(0, 130, 0))),
                         (.62, pose(SPIN, body=(0, 300, 0))),
                         (.80, pose(SIT, body=(-6, 360, 0), squash=.84, joy=1.0, mouth=1.6)),
                         (1.0, pose(SIT, body=(-6, 360, 0), squash=1.05, mouth=1.5)),
                         (1.3, pose(SIT, body=(-6, 360, 0)))], loop=False)

FLEX = pose(SIT, body=(-8, 0, 0), head=(-2, 0, 0), hand=(.50, .08, .62), elbow=(.86, .0, .30), free=1.0, eyes=.85,
            brows=-.4, mouth=1.2)
clip('upgradePower', 1.9, [(0, SIT), (.16, pose(SIT, squash=.90, head=(10, 0, 0), hand=(.40, .30, .0),
                                                elbow=(.6, .1, .1), free=1.0)), (.42, pose(FLEX, squash=1.06)),
                           (.60, FLEX), (.85, pose(FLEX, squash=1.05, head=(-2, 22, 4), hand=(.46, .08, .68))),
                           (1.05, pose(FLEX, head=(-2, 22, 4))),
                           (1.30, pose(FLEX, squash=1.05, head=(-2, -22, -4), hand=(.46, .08, .68), joy=1.0,
                                       mouth=1.6)), (1.5, pose(FLEX, head=(0, -10, 0), joy=1.0, mouth=1.6)),
                           (1.9, SIT)], loop=False)


def sprint(t, p):
    k = min(1.0, t * 8, (1 - t) * 6)
    for side, phase in (('l', 0), ('r', .5)):
        shift(p, 'hand', side, 0, .17 * k * wave(t, 7, phase), .10 * k * wave(t, 7, phase))
        shift(p, 'foot', side, 0, 0, .10 * k * wave(t, 7, phase + .5))
    p['body'] = plus(p['body'], 0, 8 * k * wave(t, 7), 0)
    p['head'] = plus(p['head'], 0, -8 * k * wave(t, 7), 0)


RUN = pose(SIT, body=(16, 0, 0), head=(-14, 0, 0), hand=(.42, .22, .16), elbow=(.56, -.14, .06), free=1.0, mouth=1.4,
           brows=-.3)
clip('upgradeSpeed', 1.7, [(0, SIT), (.20, RUN), (1.25, pose(RUN, joy=1.0, mouth=1.7)),
                           (1.45, pose(SIT, squash=1.05, joy=1.0, mouth=1.5)), (1.7, SIT)], loop=False, layer=sprint)

CATCH = pose(SIT, body=(-10, 0, 0), head=(-20, 0, 0), hand=(.34, .40, .44), elbow=(.56, .16, .10), free=1.0, eyes=1.1,
             brows=1.0, mouth=1.6)
clip('UpgradeIncome', 1.9, [(0, SIT), (.25, CATCH), (.50, pose(CATCH, squash=.95, hand=(.32, .40, .34),
                                                               head=(-8, 0, 6))),
                            (.72, pose(CATCH, head=(-20, 10, 0))),
                            (.95, pose(CATCH, squash=.95, hand=(.32, .40, .34), head=(-8, 0, -6))),
                            (1.25, pose(CHEER, squash=1.05)), (1.5, CHEER), (1.9, SIT)], loop=False)


# ------------------------------------------------------------------- podium and crowd, standing
JUMP = pose(STAND, hand=(.62, .08, .90), elbow=(.66, .0, .42), head=(-4, 0, 0), joy=1.0, mouth=1.7, foot=(.19, 0, -.45))


def hop(beats):
    def layer(t, p):
        up = abs(wave(t, beats / 2)) ** .8
        p['squash'] *= .90 + .16 * up
        p['move'] = plus(p['move'], 0, 0, .20 * up - .05)
        for side, s in (('l', -1), ('r', 1)):
            shift(p, 'foot', side, 0, 0, .19 * up)
            shift(p, 'knee', side, .02, .06 * (1 - up), .10 * up)
            shift(p, 'hand', side, 0, 0, .10 * up + .05 * s * wave(t, beats / 2))
            p['toe' + side] = p['toe' + side] - 34 * up
        p['head'] = plus(p['head'], 0, 0, 7 * wave(t, beats / 2))
    return layer


clip('StandCheer', 1.2, [(0, JUMP)], layer=hop(2))
clip('StandWave', 2.4, [(0, pose(STAND, handr=(.62, .10, .66), elbowr=(.60, .0, .16), bend=(0, 0, -5), head=(0, 0, 6),
                                 mouth=1.4))],
     layer=lambda t, p: (breathe(t, p), greet(t, p)), blinks=(1.4,))
