"""Builds content/models/*.glb:  blender -b --factory-startup -P art/build_models.py [-- name ...]"""
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE))
sys.dont_write_bytecode = True

from toybox import clips, glb, land, riders, toys  # noqa: E402

OUT = HERE.parent / 'content' / 'models'
# file name: (builder, reach of the baked shade in metres)
THINGS = {
    'ring_donut': (toys.donut, .5),
    'coin': (toys.coin, 0),
    'palm': (land.single_palm, 1.2),
    'island_small': (land.islet, 3.0),
}


def write(name, build, reach):
    m = build()
    file = glb.Glb()
    file.node(name, mesh=file.mesh(name, m.arrays(occlusion=reach)))
    file.write(OUT / f'{name}.glb')
    return m.triangles()


def main(wanted):
    OUT.mkdir(parents=True, exist_ok=True)
    jobs = {f'rider_{who}': lambda who=who: riders.write(who, OUT / f'rider_{who}.glb') for who in riders.RIDERS}
    jobs['rider_clips'] = lambda: clips.write(OUT / 'rider_clips.glb')
    jobs.update({name: lambda name=name, t=thing: write(name, *t) for name, thing in THINGS.items()})
    for name, job in jobs.items():
        if not wanted or name in wanted:
            triangles = job()
            print(f'{name:28}{triangles or "":>7}{(OUT / f"{name}.glb").stat().st_size / 1024:9.0f} KB', flush=True)


main(sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else [])
