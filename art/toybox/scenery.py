"""The fifteen worlds' land, from one table. For each world `<name>`:

  world_<name>_giant_1 to 3   a landmark on its cap of land, with the cap's underside at the origin
  world_<name>_stem           what carries a low giant: from the origin 100 m down to the sea; the game stretches it
  world_<name>_stem_low       the same for the lowest, whose colours and windows bear being squashed
  world_<name>_finish         the island round the pool, whose middle is above the origin; the slide comes from -Y
  world_<name>_start          land that floats below the first 96 m of the track, its top at the origin
  world_<name>_islet_1, 2     far neighbours on the sea
  world_<name>_drifter, _boat where the world has its own"""
import itertools
import math
import random
from dataclasses import dataclass

from . import beach, landmarks as L, worlds
from .land import cushion, palm, pine, shallows
from .mesh import Model, R, S, T, TAU, rise
from .palette import blend, rgb
from .simplify import simplified
from .worlds import crown_tree, fir, lollipop


@dataclass
class World:
    shore: tuple        # its colour, and its wet edge's
    land: tuple         # the same
    plant: object       # (model, place, height, lean, seed, near)
    stem: object        # draws into a model; from afar one row for each `step`; a low one is squashed in the game
    giants: tuple       # three landmarks
    drifter: object = None
    boat: object = None
    roof: bool = False  # giants stand on flat roofs, not on land
    haze: str = '#D8F2F5'  # that stems fade into, down to the sea
    calm: object = None  # in place of the first landmark on islets
    neighbour: object = None  # the same, only close by
    undergrowth: float = 1  # height of the others round an islet's first plant


# ------------------------------------------------------------------- stems
def waist(t, thin):
    """Radius at the share t of the way up: a wide foot, and slim where it goes into the rock below the cap, whose edge
    would be torn if both were as steep."""
    return thin + (14 - thin) * (1 - t) ** 4


def carries(draw, *rock):
    """A stem, and the colours of the rock below the land that it carries: high up it floats on that alone."""
    draw.rock = rock
    return draw


def cliff(colour, deep, thin=6.0, glow=0.0):
    """Smooth rock with a few soft bulges, richer below its cap."""
    def draw(m, step, low=False):
        segs, count = {1: (24, 10), 2: (8, 7), 4: (8, 3)}[step]  # near, its corners are where the rock above has them
        bulge = .3 if low else 1                                 # the rock above rests on a low one where that is still wide
        rows = []
        for i in range(count + 1):
            t = i / count
            rows.append([(q * math.cos(a), q * math.sin(a), -100.5 + 101 * t) for a in (TAU * j / segs for j in range(segs))
                         for q in [waist(t, thin) * (1 + min(bulge, 8 * t, 2 - 2 * t) * (.07 * math.sin(a * 2 + t * 9) + .05 * math.sin(a * 3 - t * 14)))]])
        m.patch(rows, lambda i, j: blend(colour, deep, (i / count) ** 5), close=True, gloss=.08, rim=.4, glow=glow)
    return carries(draw, colour, deep)


def column(paint, rock, thin=5.5, segs=16, count=12, twist=0.0, **k):
    """Smooth and round: trunks, stalks, sticks of candy. paint: (row, column) -> colour."""
    def draw(m, step, low=False):
        high, across = count // step, min(step, 2)
        rows = [[(waist(i / high, thin) * math.cos(TAU * (j + twist * across * i) / segs),
                  waist(i / high, thin) * math.sin(TAU * (j + twist * across * i) / segs), -100.5 + 101 * i / high)
                 for j in range(0, segs, across)] for i in range(high + 1)]
        m.patch(rows, lambda i, j: paint(i, j * across), close=True, crisp=True, **{'gloss': .1, 'rim': .4, **k})
    return carries(draw, *rock)


def high_rise(wall, window, band, glow, edge=None):
    """Broad windows, which bear being stretched."""
    def draw(m, step, low=False):
        floors = (6, 6, 3)[step // 2] if low else 18 // step
        outline = ((11, -11), (11, 11), (-11, 11), (-11, -11))
        m.patch([[(x, y, z) for x, y in outline] for z in (-100.5, -50, .5)], wall, close=True, facet=True, gloss=.3, rim=.3)
        for turn in range(4):
            with m.at(R('Z', 90 * turn)):
                if edge:                                         # where the sky is as dark as the wall
                    m.patch([[(11.2, 10.3, z), (11.2, 11.2, z), (10.3, 11.2, z)] for z in (-100.5, .5)], edge, facet=True, glow=.4, rim=0)
                for i, x in itertools.product(range(floors), (-9.3, .9)):
                    top, low = (-100 * ((i + share) / floors) ** 1.1 - .6 for share in (0, .7))
                    pane = band if (i * 3 + turn + 2 * (x > 0)) % 7 < 2 else window
                    panes = ((x, 3.9), (x + 4.5, 3.9)) if step == 1 and i < 8 else ((x, 8.4),)    # slides pass high up
                    for left, width in panes:
                        m.patch([[(11.4, left, z), (11.4, left + width, z)] for z in (low, top)],
                                lambda i, j: blend(pane, wall, .3 * (1 - i)), glow=glow, gloss=.4, rim=0)
        m.lathe([(19, -100.5), (19, -99), (0, -99)], '#E4E0F0', segs=max(8, 20 // step), crisp=True)
    return draw


def small_tower(*pairs):
    """Houses in place of trees."""
    def plant(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
        wall, window, glow = pairs[seed % len(pairs)]
        w, h = h * .17, h * (.85 + .22 * (seed % 3))
        with m.at(T(*at)):
            with m.at(R('Z', 45)):
                m.lathe([(w * 1.41, -1), (w * 1.41, h * .86), (w * 1.55, h * .86), (w * 1.55, h * .9), (0, h * (.9, 1.12)[seed % 2])],
                        lambda i, j: wall if i == 0 else ('white', 'coral')[seed % 2], segs=4, crisp=True, facet=True, gloss=.3)
            columns, floors = ((-.72, -.14), (.14, .72)) if near else ((-.7, .7),), 5 if near else 3 if near is False else 0
            for turn, floor, (left, right) in itertools.product(range(0, 360, 90), range(floors), columns):
                with m.at(R('Z', turn)):
                    m.patch([[(w * 1.04, w * y, h * .8 * (floor + z) / floors) for y in (left, right)] for z in (.35, .9)],
                            window, gloss=.5, glow=glow + .2)
    return plant


def mixed(*plants):
    return lambda m, at=(0, 0, 0), h=9.0, lean=(0, 0), seed=0, near=True: plants[seed % len(plants)](m, at, h, lean, seed, near)


def shard(m, at=(0, 0, 0), h=9.0, lean=(0, 0), seed=0, near=True):
    with m.at(T(*at)):
        with m.at(R('Y', lean[0] * 40)):
            m.lathe([(h * .13, -1), (h * .18, h * .6), (0, h * .85)], ('ruby', 'gem', 'gold')[seed % 3], segs=5, facet=True,
                    gloss=.7, glow=.6)
        if near:                                                # breaks out of dark rock: before the pale one it would seem to hang
            m.lathe([(h * .38, -h * .35), (h * .32, h * .1), (h * .25, h * .19), (h * .1, h * .22)], '#46305E', segs=12, gloss=0)


def grove(plant, height):
    return L.several((L.tree(plant, height), T(0, -2, 0)), (L.tree(plant, height * .62, 1), T(-8, 5, 0)),
                     (L.tree(plant, height * .5, 2), T(8, 6, 0)))


cherry = crown_tree(('#FF9CC8', '#FFB9D8', '#FF86BB'), 'white', (17, 10))
maple = crown_tree(('#F2701D', '#FF9A2E', '#E24B2B', '#FFC23A'), tall=(15, 8))
jungle = crown_tree(('#1FA855', '#3CC24E', '#128A52'), 'coral')
toadstools = mixed(*(L.glow_cap(c) for c in ('#35E8E0', '#FF5CC8', '#B6F24A')))
corals = mixed(*(L.coral_tree(c) for c in ('#FF6F91', '#FFB13A', '#B58CFF', '#FF6F91')))
far = lambda build, matrix=S(1): L.whole(Model.far(build, .6, 1.3), matrix)

WORLDS = dict(
    beach=World(('sand', 'sand_wet'), ('grass', 'grass_deep'), palm, cliff('#FFDF9E', '#F2C27B'),
                (L.plain_from_afar(L.whole(beach.lighthouse, T(0, 0, -2) @ S(1.7), 'Lighthouse')), L.whole(beach.castle, S(8.5)), L.beach_day)),
    temple=World(('#E3CF8E', '#B9A565'), ('#35B04A', '#17804A'), mixed(palm, jungle), cliff('#E2CF96', '#C4AC6C'),
                 (L.whole(worlds.temple, S(.88)), L.stone_head, L.ruin_gate), L.balloon('mint', 'sun'), haze='#E6F5D0'),
    city=World(('#E4E0F0', '#A9A4C8'), ('#9ADD6A', '#8E8AB4'),
               small_tower(('#6FB7FF', '#E6F6FF', 0), ('#FF9A6B', 'cream', 0), ('#A98BFF', '#F0EAFF', 0), ('#FFD15C', 'white', 0)),
               high_rise('#6C8CE8', '#D6F1FF', '#FFE9A0', .3), (L.spire, L.big_wheel, L.clock_tower), L.blimp('white', 'coral'),
               roof=True, haze='#D8DCFA'),
    winter=World(('#EAF3FF', '#9CC6F5'), ('snow', '#8FB6EC'), L.plain_from_afar(pine), cliff('#B5E5FC', '#8CCDF7', glow=.2),
                 (L.snowman, L.crystals(('#8FE0FF', '#C9F2FF')), L.log_house('snow')), None, far(worlds.longship, S(.6)), haze='#E4F0FD'),
    asia=World(('#FFE6C4', '#EFC08F'), ('#9ADD6A', '#4FB467'), cherry, cliff('#B9AEDB', '#9C8FCB'),
               (L.plain_from_afar(L.whole(worlds.pagoda, S(1.2))), L.plain_from_afar(grove(cherry, 28)), L.whole(worlds.torii, S(1.8))),
               L.sky_lantern, haze='#FFE0EA'),
    pirate=World(('#F2DCA4', '#B99C68'), ('#4FA66A', '#2C6E58'), palm, cliff('#7F86B4', '#5E6498'),
                 (L.skull_rock, L.whole(worlds.pirate_ship, T(0, 0, -1) @ R('Z', 35) @ R('X', 8) @ S(1.45)), L.fort),
                 L.flying_ship, L.whole(worlds.plain_pirate_ship, S(.7)), haze='#35808F'),
    canyon=World(('#F7C57E', '#DE9450'), ('#F09A55', '#C4512F'), L.cactus, cliff('#F08A4E', '#D9582F', thin=8),
                 (L.bandit_cactus, L.rock_arch, L.water_tank), L.balloon('mint', 'cream', 'coral', 'cream'), haze='#FDE6BE'),
    treasure=World(('#7A5A8E', '#FF8A2A'), ('#5B4070', '#3A2850'), shard, cliff('#6A4580', '#46305E', glow=.3),
                   (L.volcano, L.plain_from_afar(L.hoard, .5), L.crystals(('ruby', 'gem', 'gold'), .6)), None, L.whole(worlds.plain_pirate_ship, S(.6)), haze='#E0603F',
                   calm=lambda m: L.volcano(m, False)),
    candy=World(('#FFF0D8', '#F2B36B'), ('#FFA9D6', '#8A4A32'), lollipop,
                column(lambda i, j: ('white', '#FF4F8B')[j // 2 % 2], ('#FFD9A0', '#F2B36B'), 5, count=14, twist=1, gloss=.5),
                (L.whole(worlds.ice_cream, S(1.15)), L.cupcake, grove(lollipop, 32)), L.doughnut, haze='#FFE8F0'),
    forest=World(('#C9DE7A', '#8FAE55'), ('#5CC552', '#2A8F4E'), fir, cliff('#C98350', '#A8633A'),
                 (L.tree_house, grove(fir, 40), L.whole(worlds.mushroom_house, S(1.55))), L.balloon('sun', 'white'), haze='#D8F5D8'),
    timber=World(('#FFE0A6', '#F0AC62'), ('#9BE04E', '#E8823A'), fir, cliff('#FFA552', '#EE7A30'),
                 (L.log_house('#D9482F', '#E8603F'), L.stump_with_axe, L.beaver), None, L.raft, haze='#CFF7E8'),
    woods=World(('#5A6FC0', '#35E8E0'), ('#2F9A9A', '#25507E'), toadstools,
                cliff('#B9B0F2', '#9A8EE0', 4.5, glow=.25),
                (L.plain_from_afar(grove(toadstools, 28)), L.owl, L.plain_from_afar(L.tree(L.glow_cap('#FF5CC8'), 32))), haze='#2A8FA0',
                undergrowth=.55),
    autumn=World(('#F8D79C', '#D9A05C'), ('#E9B63C', '#B8702A'), maple, cliff('#D08A52', '#B06A3C'),
                 (L.windmill, L.plain_from_afar(grove(maple, 29)), L.whole(worlds.pumpkin, S(1.6))), L.balloon('#E24B2B', 'sun'), haze='#FFDCA8'),
    hollywood=World(('#8A5CD0', 'gold'), ('#D9305C', 'gold'),
                    mixed(palm, small_tower(('#5A3BB0', '#FFD96B', .7), ('#8A2F9A', '#7FF0FF', .7))),
                    high_rise('#2A1C66', '#FFD96B', '#FF6FC8', 1, 'gold'), (L.whole(worlds.star_statue, S(1.45)), L.clapperboard,
                                                                   L.plain_from_afar(L.several((L.popcorn, T(-7, 3, 0) @ S(.62)),
                                                                                               (L.film_camera, T(4, -2, 0))))),
                    L.shining_star, roof=True, haze='#8A4AC0'),
    octopus=World(('#FFF0D0', '#FFB9C8'), ('#B58CFF', '#7A55D8'), corals,
                  column(lambda i, j: ('#FF9A86', '#FF7A6B', '#FF7A6B', '#FF7A6B')[j // 2 % 4], ('#FF9A86', '#FF7A6B'), 5.5, count=14, twist=.25, gloss=.45),
                  (L.plain_from_afar(L.whole(worlds.octopus, S(1.15))), grove(corals, 28), L.clam), L.jellyfish, haze='#B9A6F2',
                  neighbour=L.plain_from_afar(L.whole(lambda: worlds.octopus_from_afar(True)))))


# ------------------------------------------------------------------- what is made of a world
def cap(m, world, number, near=True):
    """The land on a giant's head."""
    if world.roof:
        L.box(m, (0, 0, -.5), (28, 28, 4.4), world.land[1], power=14, glow=.3)
        with m.at(T(0, 0, 4.1) @ R('Z', 45)):
            m.lathe([(18, 0), (16.4, 0), (0, 0)], lambda i, j: world.land[0] if i else 'cream', segs=4, crisp=True, glow=.3, outline=True)
    else:
        cushion(m, (0, 0, 0), 17.5, 4, *world.land, number, near, .06, (*world.stem.rock, world.haze))


def beside(world, number, near=()):
    """What grows there, round at those places."""
    def draw(m):
        for i, (x, y) in enumerate(() if world.roof else ((-13.5, 6), (13, -7))):
            if world.plant is corals and number + i < 2 or world.plant is cherry and number == i == 1:
                continue                                        # octopus and groves spread there
            world.plant(m, (x, y, 3), 10, (x * .02, y * .02), i + number, i in near)
    return draw


def giant(world, number):
    def build():
        m = Model()
        cap(m, world, number)
        # Each round begins close beside the first plant of the first, and the second of the next.
        both = world.plant in (toadstools, corals) and number > 0 or world.plant in (cherry, maple) and number != 1
        beside(world, number, (0, 1) if both else (number,))(m)
        with m.at(T(0, 0, 3.8)):
            world.giants[number](m)
        return m
    return build


def giant_far(world, number, distant=False):
    """Its parts are thinned out one by one, or nothing would be left of the small ones."""
    def build():
        m = Model()
        cap(m, world, number, False)
        m.add(from_afar(world.giants[number], .26, 230)(), T(0, 0, 3.8))
        plants = alone(beside(world, number))
        if world.plant in (cherry, maple) and not distant:
            return m.add(Model.far(plants, 1, 0)())
        return m.add(planted(world, plants, 0, 90)()) if plants().faces else m
    plain = hasattr(world.giants[number], 'share_from_afar')
    return simplified(giant(world, number), .22, 340) if world.roof and not plain else build


def solid(build):
    """The same without what nobody sees of it."""
    return lambda: build().drop_unseen()


def stem(world, step=1, low=False):
    height = 40 if low else 100                                  # that it fades over, as the rock above it does
    def build():
        m = Model()
        with m.tint(lambda p, colour: blend(colour, world.haze, .75 * min(1, max(0, -p.z / 100) * height / 100) ** .7)):
            world.stem(m, step, low)
        with m.at(T(0, 0, -100)):
            shallows(m, 13.6, 26, 1, 0, max(8, 24 // step))
        return m
    return build


def stones(m, at, colour, cap):
    """Two stones on the shore; grass, snow or icing lies on the large one."""
    with m.at(at), m.tint(rise(2.7, 5.1, .3, .12)):
        for place, size, paint, rings in (((0, 0, 0), (1.7, 1.4, 1.25), colour, 5), ((0, 0, .36), (1.55, 1.26, 1.04), cap, 5),
                                          ((1.7, .9, -.3), (1, .85, .8), colour, 4)):
            m.ball(place, size, paint, segs=18, rings=rings, gloss=.06, rim=.4)


def finish(world, near):
    """The hills carry giants: on (0, 47, 17), (-33, 27, 9) and (33, 27, 9)."""
    def build():
        m, rng = Model(), random.Random(3)
        with m.at(T(0, 20, 0)):
            cushion(m, (0, 0, 0), 54, 4.2, *world.shore, 3, near, .07)
        m.ground = len(m.faces)                                  # the hills on it open before a camera that comes near
        for (x, y), r, h, seed in (((0, 46), 25, 8, 5), ((-32, 27), 16, 7, 6), ((32, 27), 16, 7, 8)):
            cushion(m, (x, y, 3), r, h, *world.land, seed, near, .07)
        with m.at(T(0, 47, 3) @ R('Z', 180)):                    # follows the outline of the giant's land, whose rock it hides
            cushion(m, (0, 0, 0), 19.8, 15, *world.land, 0, near, .06)
        spots = ((-25, -12, 4), (24, -13, 4), (-14, -22, 3.4), (14, -22, 3.4), (-29, 2, 4), (29, 2, 4), (-45, 8, 3.4), (45, 8, 3.4),
                 (-13, 31.2, 9.6), (14, 29, 9), (-30, 52, 4), (30, 52, 4))
        for i, at in enumerate(spots):
            height = rng.uniform(11, 15) * (.7 if i in (2, 3) else 1)  # who dives comes past the first four, and over two
            world.plant(m, at, height, (math.copysign(rng.uniform(.1, .3), at[0]), -.1), i,
                        near and i < 10 and 'close')
        if near:
            for i, (x, y) in enumerate(((-33, -8), (34, -7), (-21, 14), (21, 14))):
                beach.parasol(m, (x, y, 4), 3, (('coral', 'sun', 'sky', 'berry')[i], 'white'), rng.uniform(-12, 12), 40 * i)
            ground, edge = world.shore
            shines = sum(rgb(edge)) > sum(rgb(ground))           # like a lamp, which no stone does
            paint = (ground, blend(ground, world.land[0], .3)) if shines else (edge, world.land[0])
            for x, y, turn in ((-6, -27, 140), (8, -28, 210)):
                stones(m, T(x, y, 3.6) @ R('Z', turn), *paint)
        with m.at(T(0, 20, 0)):
            shallows(m, 54, 30, 3, .07, 40 if near else 20)
        return m
    return build


def lagoon(m, at, width, length, sand, segs=28):
    """A long pool with winding banks on flat land."""
    def ring(share, z):
        bends = ((TAU * j / segs, share * (1 + .07 * math.sin(3 * TAU * j / segs + 1) + .05 * math.sin(5 * TAU * j / segs)))
                 for j in range(segs if share else 1))
        blunt = lambda x: math.copysign(abs(x) ** .62, x)
        return [(at[0] + width * q * blunt(math.cos(a)), at[1] + length * q * blunt(math.sin(a)), at[2] + z) for a, q in bends]
    m.patch([ring(1.14, -.4), ring(1.04, .16), ring(.98, 0)], lambda i, j: sand[i], close=True, crisp=True)
    steps = (1, .6, 0)
    m.patch([ring(q, .02) for q in steps], 'flow', close=True, uv=lambda i, j: (steps[i], j / segs), material='pool')


def start(world):
    def build():
        m = Model()
        with m.at(T(0, 42, 0) @ S(1, 1.5, 1)):
            cushion(m, (0, 0, -5), 43, 5, *world.land, 2, True, .05)
            with m.tint(rise(-45, -5, .3)):
                m.lathe([(0, -48), (12, -34), (24, -24), (30, -14), (40, -5)], lambda i, j: world.shore[i % 2], segs=14,
                        crisp=True, facet=True, gloss=.05)
        lagoon(m, (0, 44, .3), 8.5, 33, world.shore)
        for i in range(10):
            if world.plant is corals and i in (7, 8):
                continue                                        # two giants stand there, who have arms too
            s = i % 2 * 2 - 1
            is_close = i > 5 and world.plant in (corals, L.cactus) or i == 7 and world.plant is lollipop  # to where rounds begin
            world.plant(m, (s * (13 + i % 3 * 1.5), 14 + 8.4 * i, -.6), 10.5 + i % 3, (s * .2, 0), i // 2 + i % 2, 'close' if is_close else i > 4)
        return m
    return build


def islet(world, number, near=True):
    """The first is wooded, the second has a landmark."""
    def build():
        m, r, seed = Model(), (17, 25)[number], 4 + 5 * number
        cushion(m, (0, 0, 0), r, r * .15, *world.shore, seed, False)
        cushion(m, (1, 1, r * .1), r * .7, r * (.4, .24)[number], *world.land, seed + 1, False)
        for i in range((5, 3)[number]):
            a = TAU * i / (5, 3)[number] + seed
            q, z = ((.4, .46), (.76, .12))[number]
            world.plant(m, (r * q * math.cos(a), r * q * math.sin(a), r * z), 12 * (world.undergrowth if i else 1),
                        (.25 * math.cos(a), .25 * math.sin(a)), i, False)
        shallows(m, r, r * .9, seed, segs=20 if near else 12)
        return m
    return build


# Metres. Where islets stand goes by their height, so another landmark is fitted into it. A new world needs no entry.
ISLET_HEIGHTS = dict(beach=31.2614, temple=28.5128, city=41.3, winter=35.63, asia=40.508, pirate=29.96, canyon=38.8017,
                     treasure=31.4, candy=34.3325, forest=40.985, timber=28.5197, woods=33.2, autumn=39.4179,
                     hollywood=35.405, octopus=34.1041)


def with_landmark(islet, draw, height, triangles):
    def build():
        landmark = from_afar(draw, 0, triangles)()
        top = max(landmark.points[n].z for face in landmark.faces for n in face[0])
        return islet().add(landmark, T(0, 0, 8) @ S((height - 8) / top))
    return build


def alone(draw):
    def build():
        m = Model()
        draw(m)
        return m
    return build


def from_afar(draw, share, triangles):
    if hasattr(draw, 'share_from_afar'):
        return Model.far(alone(draw), draw.share_from_afar, 0)
    return simplified(alone(draw), share, triangles)


def planted(world, build, share, triangles):
    """The same for what is full of the world's plants."""
    return Model.far(build, 1, 0) if hasattr(world.plant, 'share_from_afar') else simplified(build, share, triangles)


MODELS = {}
for name, world in WORLDS.items():
    height, landmark = ISLET_HEIGHTS.get(name, 34), world.calm or world.giants[0]
    made = {'stem': (stem(world), 0), 'start': (solid(start(world)), 4), 'finish': (solid(finish(world, True)), 6),
            'finish_far': (finish(world, False), 0), 'stem_far': (stem(world, 2), 0), 'stem_distant': (stem(world, 4), 0)}
    made |= {f'stem_low{ending}': (stem(world, step, True), 0) for ending, step in (('', 1), ('_far', 2), ('_distant', 4))}
    for number in range(3):
        made[f'giant_{number + 1}'] = solid(giant(world, number)), 4
        made[f'giant_{number + 1}_far'] = giant_far(world, number), 0
    made |= {'islet_1': (islet(world, 0), 0), 'islet_1_far': (planted(world, islet(world, 0, False), .5, 300), 0),
             'islet_2': (with_landmark(islet(world, 1), world.neighbour or landmark, height, 300), 0),
             'islet_2_far': (with_landmark(planted(world, islet(world, 1, False), .5, 200), landmark, height, 150), 0)}
    for kind in ('drifter', 'boat'):
        if getattr(world, kind):
            made[kind] = solid(alone(getattr(world, kind))), 0
            made[f'{kind}_far'] = from_afar(getattr(world, kind), .1, 250 if kind == 'drifter' else 145), 0
    far_forms = {f'giant_{number + 1}': giant_far(world, number, True) for number in range(3)}
    far_forms |= {kind: made[f'{kind}_far'][0] for kind in ('islet_1', 'islet_2')}
    if world.drifter and world.drifter is not L.shining_star:  # that has few anyway
        made['drifter_distant'] = simplified(made['drifter_far'][0], .6, 0, False), 0
    for kind, form in far_forms.items():
        # with less, firs lose their green, pagodas their golden eaves, octopuses arms, cabins and lighthouses parts
        shares = {'asia giant_1': 1, 'asia islet_2': 1, 'asia giant_2': .42, 'autumn giant_2': .42, 'timber islet_2': 1, 'beach giant_1': 1, 'beach islet_2': 1, 'octopus giant_1': .75, 'pirate giant_2': .65, 'octopus islet_2': .75}
        share = 1 if name == 'winter' else shares.get(f'{name} {kind}', .55)
        made[f'{kind}_distant'] = simplified(form, share, 170, False), 0
    MODELS.update({f'world_{name}_{kind}': job for kind, job in made.items()})
