"""Photographs every world's finish island for its cup card and the roulette:  python3 art/build_world_pictures.py

It needs the built game and ImageMagick. The pictures are committed."""
import json
import subprocess
import tempfile
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
CUTS = {'roulette': ('600x800+84+120', '384x512'), 'card': ('600x600+84+170', '384x384')}

worlds = [w['_id'] for w in json.loads((ROOT / 'content/environments/Worlds.json').read_text())['_worldSettings']]
worlds = [w for w in worlds if 'skyline' not in w]  # its city stands only round its own tracks
steps = [{'track': 7}, {'look': 100000, 'from': [0, 6, 9], 'at': [0, 4, 82]}]
for world in worlds:
    steps += [{'world': world}, {'wait': .5}, {'picture': world}]
with tempfile.TemporaryDirectory() as folder:
    script = Path(folder, 'steps.json')
    script.write_text(json.dumps(steps))
    subprocess.run([ROOT / 'build/flumeway', '--offscreen', '--size', '768', '1024', '--frame-rate', '10', '--data', folder,
                    '--profile', 'defaults',
                    '--pictures', folder, '--script', script], check=True)
    for world in worlds:
        for name, (cut, size) in CUTS.items():
            subprocess.run(['convert', Path(folder, world + '.png'), '-crop', cut, '+repage', '-resize', size, '-strip', '-posterize', '64',
                            ROOT / 'content/environments' / world / (name + '.png')], check=True)
