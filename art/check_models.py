"""Checks content/models/*.glb against what the game relies on (art/README.md). Plain Python, no Blender."""
import json
import struct
import sys
from array import array
from pathlib import Path

MODELS = Path(__file__).resolve().parent.parent / 'content' / 'models'
TOTAL = 40 * 1024 * 1024
# triangles allowed, by the longest matching start of a name
BUDGETS = {'': 800, 'rider_': 3100, 'ring_': 800, 'ring_crab': 830, 'ring_whale': 830, 'ring_bear': 840, 'ring_panda': 840,
           'ring_donut': 1100, 'ring_choco': 1100, 'ring_mint': 1100,
           'glider_': 600, 'coin': 280, 'coin_far': 95,
           'cloud_': 1800, 'shark': 5000, 'spectator_': 1100, 'card_pack_': 4000,
           # single large things of a scene
           'start_gate': 2200, 'finish_arch': 1500, 'start_deck': 3100, 'pool': 6300, 'basin': 5200, 'podium': 2700, 'pedestal_': 1000,
           'pendulum': 1050, 'slide_lip': 900, 'foam': 1350, 'roller': 900,
           'powerup': 1160, 'duck': 1200, 'trophy': 1700, 'ice': 900, 'power_wave': 1400,
           'slingshot': 2700, 'whirlpool': 850, 'splash': 4000, 'league_ring_': 1600,
           'island_small': 3000, 'island_large': 6000, 'island_slide': 5000,
           'island_finish': 15000, 'crowd': 2900, 'shoal': 3600, 'wheel': 1500}
# the same for world_<name>_<kind>, near and far; of a giant with more than 3000 the game shows the far form much earlier
SCENERY = {'giant': (3000, 1400), 'stem': (610, 260), 'start': (4900, 0), 'finish': (17900, 2200), 'islet': (1100, 730),
           'drifter': (2400, 290), 'boat': (500, 150)}
FAR = {'rider_': 850, 'ring_': 270, 'island_': 1200, 'island_finish': 2800, 'tree_': 120, 'cloud_': 730, 'island_slide': 1500,
       'crowd': 1100}  # the same for names ending in _far

JOINTS = ('Hips Spine Spine1 Spine2 Head Hair Eyes Joy Brows Mouth '
          'LeftArm LeftForeArm LeftHand LeftUpLeg LeftLeg LeftFoot '
          'RightArm RightForeArm RightHand RightUpLeg RightLeg RightFoot').split()
MARKS = 'Seat Wing HeadTop Crown LeftGrip RightGrip Body'.split()
LOOPS = ('idle left center right boost glider gliderLeft gliderRight fall diveJump diveCurl diveStar diveKick isDiving swim idleSwim surf '
         'ShowcaseIdle IdleVariation0 IdleVariation1 IdleVariation2 IdleVariation3 IdleVariation4 '
         'PodiumWin PodiumNeutral PodiumLose StandIdle StandWave StandCheer').split()
ONCE = ('standup newStandUp DiveFromSky Hit HitObstacle KoScreenHit SkinChange upgradePower upgradeSpeed '
        'UpgradeIncome').split()
CLIPS = {'pop_clips': ['gone', 'pop', 'leave'], 'float_clips': ['afloat'], 'rider_clips': LOOPS + ONCE,
         'shark': ['swim', 'Bite', 'Fall', 'Exit'], 'spectator_': ['Dance1', 'Dance2'],
         'gull': ['Fly'], 'card_pack_': ['Idle', 'Open', 'DrawCard', 'Close'], 'riding_booster': ['Idle', 'Boost']}
NODES = {'shark': ['CharAnchor', 'Trail', 'PA_SharkHeadJnt', 'PA_SharkBodyJnt', 'PA_SharkLeftFinTipJnt',
                   'PA_SharkRightFinTipJnt'],
         'blade': ['Post', 'Blade'], 'pendulum': ['Frame', 'Swing'], 'bounce_pad': ['Rim', 'Mat'],
         'pool': ['Rim', 'Water'], 'pool_arch': [], 'pillar': ['Foot', 'Shaft', 'Head'],
         'start_gate': ['Gate', 'Lamp1', 'Lamp2', 'Lamp3'],
         'slingshot': ['Deck', 'LeftPost', 'RightPost', 'Pouch'], 'island_finish': ['Pool']}
MATERIALS = {'toy', 'painted', 'glass', 'cloud', 'pool', 'shallows'}
BYTE, FLOAT = 5121, 5126
ATTRIBUTES = {'POSITION': (FLOAT, 'VEC3', False), 'NORMAL': (FLOAT, 'VEC3', False), 'COLOR_0': (BYTE, 'VEC4', True),
              'COLOR_1': (BYTE, 'VEC4', True)}
SKINNED = {'JOINTS_0': (BYTE, 'VEC4', False), 'WEIGHTS_0': (BYTE, 'VEC4', True)}
TEXTURED = {'TEXCOORD_0': (FLOAT, 'VEC2', False)}


class File:
    def __init__(self, path):
        raw = path.read_bytes()
        magic, version, length, size = struct.unpack_from('<4sIII', raw)
        assert magic == b'glTF' and version == 2 and length == len(raw), 'not a glTF binary'
        self.doc, self.data = json.loads(raw[20:20 + size]), raw[28 + size:]

    def values(self, number):
        a = self.doc['accessors'][number]
        view = self.doc['bufferViews'][a['bufferView']]
        out = array({5121: 'B', 5123: 'H', 5125: 'I', 5126: 'f'}[a['componentType']])
        out.frombytes(self.data[view['byteOffset']:view['byteOffset'] + view['byteLength']])
        width = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}[a['type']]
        assert len(out) == a['count'] * width, 'an accessor and its view disagree'
        return out, width


def longest(table, name, default=None):
    fits = [key for key in table if name.startswith(key)]
    return table[max(fits, key=len)] if fits else default


def check(name, path):
    """Yields what is wrong with one file."""
    file = File(path)
    doc, triangles = file.doc, 0
    nodes = [n['name'] for n in doc['nodes']]
    if len(doc['scenes'][0]['nodes']) != 1:
        yield 'more than one root'
    for node in doc['nodes']:
        if 'mesh' not in node:
            continue
        for p in doc['meshes'][node['mesh']]['primitives']:
            material = doc['materials'][p['material']]['name']
            wanted = {**ATTRIBUTES, **(SKINNED if 'skin' in node else {}),
                      **(TEXTURED if material in ('pool', 'shallows') else {})}
            got = {}
            for key, number in p['attributes'].items():
                a = doc['accessors'][number]
                got[key] = (a['componentType'], a['type'], a.get('normalized', False))
            if got != wanted:
                yield f'{node["name"]}: attributes {got}'
            if material not in MATERIALS:
                yield f'{node["name"]}: unknown material {material}'
            indices, _ = file.values(p['indices'])
            triangles += len(indices) // 3
            if max(indices) >= doc['accessors'][p['attributes']['POSITION']]['count']:
                yield f'{node["name"]}: an index beyond the vertices'
            normals, _ = file.values(p['attributes']['NORMAL'])
            if any(abs(x * x + y * y + z * z - 1) > .01 for x, y, z in zip(normals[::3], normals[1::3], normals[2::3])):
                yield f'{node["name"]}: a normal is not of length 1'
            if 'skin' in node:
                weights, _ = file.values(p['attributes']['WEIGHTS_0'])
                joints, _ = file.values(p['attributes']['JOINTS_0'])
                sums = {sum(weights[i:i + 4]) for i in range(0, len(weights), 4)}
                if sums != {255} or max(joints) >= len(doc['skins'][node['skin']]['joints']):
                    yield f'{node["name"]}: bad weights'
    far = name.endswith(('_far', '_distant')) and longest(FAR, name)
    budget = far or longest(BUDGETS, name)
    if name.startswith('world_'):
        budget = SCENERY[name.split('_')[2]][name.endswith(('_far', '_distant'))]
    if triangles > budget:
        yield f'{triangles} triangles, {budget} allowed'
    missing = [n for n in longest(NODES, name, []) if n not in nodes]
    if name.startswith('rider_'):
        missing += [n for n in JOINTS + (MARKS if name != 'rider_clips' else []) if n not in nodes]
    if missing:
        yield f'missing nodes: {" ".join(missing)}'
    clips = {a['name']: a for a in doc.get('animations', [])}
    if set(clips) != set(longest(CLIPS, name, [])):
        yield f'clips differ: {" ".join(sorted(set(clips) ^ set(longest(CLIPS, name, []))))}'
    for clip, a in clips.items():
        for channel in a['channels']:
            sampler = a['samplers'][channel['sampler']]
            (times, _), (values, width) = file.values(sampler['input']), file.values(sampler['output'])
            if len(times) * width != len(values) or times[0] != 0 or any(x >= y for x, y in zip(times, times[1:])):
                yield f'{clip}: bad keys'
            ends = values[:width], values[-width:]
            jump = min(max(abs(x - s * y) for x, y in zip(*ends))
                       for s in ((1, -1) if channel['target']['path'] == 'rotation' else (1,)))
            if clip in LOOPS and jump > .004:
                yield f'{clip}: {nodes[channel["target"]["node"]]} jumps by {jump:.3f} where the clip starts again'


def main():
    faults, files = 0, sorted(MODELS.glob('*.glb'))
    for path in files:
        for fault in check(path.stem, path):
            print(f'{path.stem}: {fault}')
            faults += 1
    size = sum(p.stat().st_size for p in files)
    if size > TOTAL:
        print(f'all models together have {size / 2 ** 20:.1f} MB')
        faults += 1
    print(f'{len(files)} models, {size / 2 ** 20:.1f} MB, {faults} faults')
    return bool(faults)


if __name__ == '__main__':
    sys.exit(main())
