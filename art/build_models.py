"""Builds content/models/*.glb:  blender -b --factory-startup -P art/build_models.py [-- name 'world_*' ...]

Each module of toybox/ lists what it builds. MODELS: {name: (builder, reach of the baked shade in metres[, bend of the
normals])}, where a builder gives one Model, or {node name: Model or (Model or None, place)}. RIGGED: {name: writer}."""
import fnmatch
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE))
sys.dont_write_bytecode = True

from toybox import (afloat, beach, card_packs, clips, creatures, effects, finale, glb, gliders, league_tower,  # noqa: E402
                    obstacles, performances, pickups, riders, ring_animals, rings, scenery, worlds)

OUT = HERE.parent / 'content' / 'models'


def write(path, build, reach, bend_normals=None):
    made = build()
    parts = made if isinstance(made, dict) else {path.stem: made}
    file = glb.Glb()
    root = file.node(path.stem) if len(parts) > 1 else None
    triangles = 0
    for part, model in parts.items():
        model, at = model if isinstance(model, tuple) else (model, (0, 0, 0))
        if model is None:                                     # a mere place
            file.node(part, root, at)
            continue
        file.node(part, root, at, mesh=file.mesh(part, model.arrays(occlusion=reach, bend_normals=bend_normals)))
        triangles += model.triangles()
    file.write(path)
    return triangles


def main(wanted):
    OUT.mkdir(parents=True, exist_ok=True)
    jobs = {**riders.RIGGED, 'rider_clips': lambda path: clips.write(path, performances.CLIPS),
            'pop_clips': clips.write_pops, 'float_clips': clips.write_floats,
            **creatures.RIGGED, **effects.RIGGED, **card_packs.RIGGED}
    for module in (rings, ring_animals, gliders, pickups, obstacles, effects, creatures, beach, afloat, worlds,
                   scenery, finale, league_tower):
        jobs.update({name: lambda path, thing=thing: write(path, *thing) for name, thing in module.MODELS.items()})
    wanted = [name for word in wanted for name in fnmatch.filter(jobs, word) or [word]]
    unknown = [name for name in wanted if name not in jobs]
    if unknown:
        sys.exit(f'no such model: {" ".join(unknown)}')
    for name in wanted or jobs:
        path = OUT / f'{name}.glb'
        triangles = jobs[name](path)
        print(f'{name:28}{triangles or "":>7}{path.stat().st_size / 1024:9.0f} KB', flush=True)


main(sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else [])
