"""Reads a glTF binary the way the game does: nodes, vertex arrays, and posed skins. Plain Python and numpy, so that
previews test what was written and not what the builders meant."""
import json
import struct
from pathlib import Path

import numpy as np

TYPES = {5121: np.uint8, 5123: np.uint16, 5125: np.uint32, 5126: np.float32}
WIDTH = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}


class Reading:
    def __init__(self, path):
        raw = Path(path).read_bytes()
        size = struct.unpack_from('<I', raw, 12)[0]
        self.doc, self.data = json.loads(raw[20:20 + size]), raw[28 + size:]
        self.nodes = self.doc['nodes']
        self.parent = {c: i for i, n in enumerate(self.nodes) for c in n.get('children', [])}

    def array(self, number):
        a = self.doc['accessors'][number]
        view = self.doc['bufferViews'][a['bufferView']]
        kind, width = TYPES[a['componentType']], WIDTH[a['type']]
        out = np.frombuffer(self.data, kind, a['count'] * width, view['byteOffset']).reshape(-1, width)
        return out / np.float32(np.iinfo(kind).max) if a.get('normalized') else out

    def pose(self, clips=None, name=None, time=0.0):
        """World matrix of every node, with a clip of `clips` (this or another file) applied by node name."""
        local = [dict(translation=n.get('translation', [0, 0, 0]), rotation=n.get('rotation', [0, 0, 0, 1]),
                      scale=n.get('scale', [1, 1, 1])) for n in self.nodes]
        if name:
            numbers = {n['name']: i for i, n in enumerate(self.nodes)}
            clip = next(c for c in clips.doc['animations'] if c['name'] == name)
            for channel in clip['channels']:
                target = numbers.get(clips.nodes[channel['target']['node']]['name'])
                if target is None:
                    continue
                sampler = clip['samplers'][channel['sampler']]
                times, values = clips.array(sampler['input'])[:, 0], clips.array(sampler['output'])
                value = np.array([np.interp(time, times, values[:, k]) for k in range(values.shape[1])])
                local[target][channel['target']['path']] = value
        world = {}

        def matrix(i):
            if i not in world:
                x, y, z, w = np.array(local[i]['rotation']) / np.linalg.norm(local[i]['rotation'])
                turn = np.array([[1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)],
                                 [2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)],
                                 [2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)]])
                m = np.eye(4)
                m[:3, :3] = turn * np.array(local[i]['scale'])
                m[:3, 3] = local[i]['translation']
                world[i] = matrix(self.parent[i]) @ m if i in self.parent else m
            return world[i]
        return [matrix(i) for i in range(len(self.nodes))]

    def meshes(self, world):
        """(node name, material name, arrays) of each primitive, placed and skinned."""
        for i, node in enumerate(self.nodes):
            if 'mesh' not in node:
                continue
            for p in self.doc['meshes'][node['mesh']]['primitives']:
                a = {k: self.array(v) for k, v in p['attributes'].items()}
                a['indices'] = self.array(p['indices'])[:, 0].reshape(-1, 3)
                if 'skin' in node:
                    skin = self.doc['skins'][node['skin']]
                    binds = self.array(skin['inverseBindMatrices']).reshape(-1, 4, 4).transpose(0, 2, 1)
                    palette = np.array([world[j] for j in skin['joints']]) @ binds
                    m = np.einsum('vj,vjab->vab', a['WEIGHTS_0'], palette[a['JOINTS_0']])
                else:
                    m = np.broadcast_to(world[i], (len(a['POSITION']), 4, 4))
                a['POSITION'] = np.einsum('vab,vb->va', m[:, :3, :3], a['POSITION']) + m[:, :3, 3]
                normal = np.einsum('vab,vb->va', m[:, :3, :3], a['NORMAL'])
                a['NORMAL'] = normal / np.maximum(1e-9, np.linalg.norm(normal, axis=1, keepdims=True))
                yield node['name'], self.doc['materials'][p['material']]['name'], a
