"""Builds content/models/*.glb:  blender -b --factory-startup -P art/build_models.py [-- name ...]"""
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE))
sys.dont_write_bytecode = True

from toybox import afloat, beach, clips, creatures, effects, glb, gliders, land, obstacles, performances, pickups, riders, rings, worlds  # noqa: E402, F401

OUT = HERE.parent / 'content' / 'models'
# file name: (builder, reach of the baked shade in metres[, bend of the normals]).
# A builder gives one Model, or {node name: Model or (Model or None, place)}.
THINGS = {
    **{f'ring_{n}': (f, .5) for n, f in rings.RINGS.items()},
    **{f'glider_{n}': (f, .5) for n, f in gliders.GLIDERS.items()},
    **{f.__name__: (f, reach) for f, reach in (
        (pickups.coin, 0), (pickups.coin_far, 0), (pickups.slingcoin, 0), (pickups.gem, 0), (pickups.race_gem, .3), (pickups.key, .3), (pickups.star, 0),
        (pickups.turbo, .3), (pickups.powerup, .4), (pickups.magnet, .4), (pickups.crown, .3), (pickups.dizzy_stars, 0), (pickups.trophy, .6), (pickups.chest, .5),
        (obstacles.blade, .5), (obstacles.pendulum, .8), (obstacles.side_obstacle, .8), (obstacles.roller, .5), (obstacles.bounce_pad, .5), (obstacles.air_ring, .5),
        (obstacles.air_booster, .5), (obstacles.air_obstacle, .5), (obstacles.booster, 0), (obstacles.finish_arch, 1.5), (obstacles.start_gate, 1.5),
        (obstacles.pillar, 0), (obstacles.lantern, 0))},
    'duck': (creatures.duck, .5),
    **{f.__name__: (f, reach) for f, reach in (
        (effects.ice, 0), (effects.whirlpool, 0), (effects.spark, 0), (effects.power_wave, 0), (effects.shield, 0), (effects.rocket, .4), (effects.slingshot, 1.5))},
    **{name: (f, .8) for name, f in beach.resort_props().items()},
    **{f.__name__: (f, reach) for f, reach in (
        (beach.castle, .6), (beach.beach_ball, 0), (beach.surfboards, .5), (beach.flagpole, 0), (beach.bunting, 0), (beach.lighthouse, 2), (beach.watchtower, 1.2),
        (beach.pool_arch, 1.2), (beach.podium, 1.5), (beach.start_deck, 2), (afloat.buoy, 0), (afloat.floe, 0))},
    'pool': (beach.pool(), 1.2), 'pool_sun': (beach.pool(rim=('sun', 'white'), lanes=False), 1.2), 'pool_lime': (beach.pool(rim=('lime', 'white'), lanes=False), 1.2),
    'pool_grape': (beach.pool(rim=('grape', 'white'), lanes=False), 1.2),
    **{f'boat_{c}': (afloat.sailing_boat(c), .8) for c in ('coral', 'sun', 'berry')},
    'balloon_coral': (afloat.balloon(), 0), 'balloon_sky': (afloat.balloon(('sky', 'white', 'berry', 'white')), 0),
    **{f'cloud_{i}{"_far" * (not near)}': (afloat.cloud(seed, near), 0, afloat.soft) for i, seed in ((1, 1), (2, 2), (3, 7)) for near in (True, False)},
    'palm': (land.single(land.palm, True), 1.2), 'palm_far': (land.single(land.palm, False), 0),
    'pine': (land.single(land.pine, True), 1.2), 'pine_far': (land.single(land.pine, False), 0),
    **{f.__name__: (f, 2) for f in worlds.LANDMARKS},
    **{f'tower_{i + 1}{"_far" * (not near)}': (lambda f=f, near=near: f(near), 0) for i, f in enumerate(worlds.TOWERS) for near in (True, False)},
}
for theme, look in {'': land.SUMMER, '_snow': land.WINTER, **{f'_{k}': v for k, v in worlds.THEMES.items()}}.items():
    for near in (True, False):
        end = theme + '_far' * (not near)
        for size, r, seed, trees in (('small', 9, 4, 2), ('medium', 15, 11, 4), ('large', 26, 9, 6)):
            if size != 'small' or theme in ('', '_snow'):
                THINGS[f'island_{size}{end}'] = (land.islet(r, seed, trees, near, look), r * .3 * near)
        THINGS[f'island_finish{end}'] = (beach.finish_island(near, look), 6 * near)
        if theme not in ('', '_snow'):
            THINGS[f'tree{end}'] = (land.single(look[4], near), 1.2 * near)


def write(name, build, reach, bend_normals=None):
    made = build()
    parts = made if isinstance(made, dict) else {name: made}
    file = glb.Glb()
    root = file.node(name) if len(parts) > 1 else None
    triangles = 0
    for part, model in parts.items():
        model, at = model if isinstance(model, tuple) else (model, (0, 0, 0))
        if model is None:                                     # a mere place
            file.node(part, root, at)
            continue
        file.node(part, root, at, mesh=file.mesh(part, model.arrays(occlusion=reach, bend_normals=bend_normals)))
        triangles += model.triangles()
    file.write(OUT / f'{name}.glb')
    return triangles


def main(wanted):
    OUT.mkdir(parents=True, exist_ok=True)
    jobs = {f'rider_{who}': lambda who=who: riders.write(who, OUT / f'rider_{who}.glb') for who in riders.RIDERS}
    jobs['rider_clips'] = lambda: clips.write(OUT / 'rider_clips.glb')
    jobs['shark'] = lambda: creatures.shark(OUT / 'shark.glb')
    jobs.update({f'card_pack_{tone}': lambda tone=tone: effects.card_pack(tone)(OUT / f'card_pack_{tone}.glb') for tone in effects.TONES})
    jobs['gull'] = lambda: creatures.gull(OUT / 'gull.glb')
    jobs.update({f'spectator_{k}': lambda k=k: creatures.spectator(k)(OUT / f'spectator_{k}.glb') for k in creatures.LOOKS})
    jobs.update({name: lambda name=name, t=thing: write(name, *t) for name, thing in THINGS.items()})
    for name, job in jobs.items():
        if not wanted or name in wanted:
            triangles = job()
            print(f'{name:28}{triangles or "":>7}{(OUT / f"{name}.glb").stat().st_size / 1024:9.0f} KB', flush=True)


main(sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else [])
