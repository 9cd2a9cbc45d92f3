"""Builds the skyline cup's kit and decks:  blender -b --factory-startup -P art/build_skyline.py

Where sizes have changed, tools/bake_skyline must lay the cities out anew."""
import hashlib
import json
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE))
sys.dont_write_bytecode = True

from toybox import city, glb  # noqa: E402
from toybox.mesh import Model, T  # noqa: E402
from toybox.simplify import simplified  # noqa: E402

WORLD = 'environments/00_skyline'
OUT = HERE.parent / 'content' / WORLD


def write(name, model):
    file = glb.Glb()
    file.node(name, mesh=file.mesh(name, model.arrays()))
    file.write(OUT / 'models' / f'{name}.glb')


def standing(model):
    return Model().add(model, T(0, 0, -city.extent(model)[0].z))


def main():
    (OUT / 'models').mkdir(parents=True, exist_ok=True)
    entries = []
    for name, (kind, build, *far) in city.KIT.items():
        model = standing(build())
        write(name, model)
        for coarse in far:
            write(name + '_far', standing(coarse()))
        if name in city.SIMPLIFIED:
            write(name + '_distant', simplified(lambda: standing((far or [build])[0]()), .45)())
        low, high = city.extent(model)
        size = [2 * max(-low.x, high.x), high.z, 2 * max(-low.y, high.y)]
        entries.append(dict(_id=name, _kitClass=kind, _mesh=f'{WORLD}/models/{name}', _triangleCount=model.triangles(),
                            _size=[round(v, 2) for v in size],
                            _recipeHash=hashlib.sha1((OUT / 'models' / f'{name}.glb').read_bytes()).hexdigest()[:8]))
        print(f'{name:20}{model.triangles():6}')
    for name, build in city.DECKS.items():
        write(name, build())
    lines = ',\n'.join('    ' + json.dumps(entry) for entry in entries)
    (OUT / 'kit.json').write_text(f'{{\n  "type": "SkylineKit",\n  "_material": "{WORLD}/towers",\n  "_entries": [\n{lines}\n  ]\n}}\n')


main()
