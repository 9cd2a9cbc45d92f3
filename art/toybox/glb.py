"""Writes glTF binaries with exactly the attributes that the game's loader reads (see art/README.md).

Positions arrive with X right, Y forward, Z up and leave as glTF's X left, Y up, Z forward, which is a turn,
not a mirror: winding and quaternions stay right-handed.
"""
import json
import struct

import numpy as np

BYTE, SHORT, INT, FLOAT = 5121, 5123, 5125, 5126
KINDS = {1: 'SCALAR', 2: 'VEC2', 3: 'VEC3', 4: 'VEC4', 16: 'MAT4'}


def point(p):
    return [-p[0], p[2], p[1]]


def turn(q):
    """Blender quaternion (w, x, y, z) -> glTF (x, y, z, w)."""
    return [-q[1], q[3], q[2], q[0]]


class Glb:
    def __init__(self):
        self.nodes, self.meshes, self.skins, self.animations, self.materials = [], [], [], [], []
        self.accessors, self.views, self.data = [], [], bytearray()

    def accessor(self, values, component, width, normalised=False, bounds=False, target=None):
        kind = {BYTE: np.uint8, SHORT: np.uint16, INT: np.uint32, FLOAT: np.float32}[component]
        array = np.ascontiguousarray(values, dtype=kind).reshape(-1, width)
        self.data += b'\0' * (-len(self.data) % 4)
        view = dict(buffer=0, byteOffset=len(self.data), byteLength=array.nbytes)
        if target:
            view['target'] = target
        self.data += array.tobytes()
        self.views.append(view)
        entry = dict(bufferView=len(self.views) - 1, componentType=component, count=len(array), type=KINDS[width])
        if normalised:
            entry['normalized'] = True
        if bounds:
            entry['min'], entry['max'] = array.min(0).tolist(), array.max(0).tolist()
        self.accessors.append(entry)
        return len(self.accessors) - 1

    def node(self, name, parent=None, at=(0, 0, 0), **more):
        entry = dict(name=name, **more)
        if any(abs(v) > 1e-9 for v in at):
            entry['translation'] = [round(float(v), 6) for v in point(at)]
        self.nodes.append(entry)
        number = len(self.nodes) - 1
        if parent is not None:
            self.nodes[parent].setdefault('children', []).append(number)
        return number

    def material(self, name):
        for i, m in enumerate(self.materials):
            if m['name'] == name:
                return i
        entry = dict(name=name, pbrMetallicRoughness=dict(metallicFactor=0, roughnessFactor=.5))
        if name != 'toy':
            entry['alphaMode'] = 'BLEND'
        self.materials.append(entry)
        return len(self.materials) - 1

    def mesh(self, name, arrays, joints=None):
        """arrays: what Model.arrays gives; joints: joint names in skin order, for skinned models."""
        primitives = []
        for material, a in arrays.items():
            position = np.array([point(p) for p in a['position']], np.float32)
            normal = np.array([point(n) for n in a['normal']], np.float32)
            attributes = dict(
                POSITION=self.accessor(position, FLOAT, 3, bounds=True, target=34962),
                NORMAL=self.accessor(normal, FLOAT, 3, target=34962),
                COLOR_0=self.accessor(a['colour'], BYTE, 4, True, target=34962),
                COLOR_1=self.accessor(a['surface'], BYTE, 4, True, target=34962))
            if any(uv != (0.0, 0.0) for uv in a['uv']):
                attributes['TEXCOORD_0'] = self.accessor(a['uv'], FLOAT, 2, target=34962)
            if joints:
                numbers, weights = skin_bytes(a['skin'], joints)
                attributes['JOINTS_0'] = self.accessor(numbers, BYTE, 4, target=34962)
                attributes['WEIGHTS_0'] = self.accessor(weights, BYTE, 4, True, target=34962)
            wide = INT if len(position) > 65535 else SHORT
            primitives.append(dict(attributes=attributes, indices=self.accessor(a['triangles'], wide, 1, target=34963),
                                   material=self.material(material)))
        self.meshes.append(dict(name=name, primitives=primitives))
        return len(self.meshes) - 1

    def skin(self, joints, places):
        """joints: node numbers; places: their rest positions (all rest rotations are none)."""
        binds = []
        for p in places:
            x, y, z = point(p)
            binds.append([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -x, -y, -z, 1])
        self.skins.append(dict(joints=joints, skeleton=joints[0], inverseBindMatrices=self.accessor(binds, FLOAT, 16)))
        return len(self.skins) - 1

    def animation(self, name, tracks):
        """tracks: (node, 'translation' | 'rotation' | 'scale', times, values in glTF axes)."""
        samplers, channels, times_seen = [], [], {}
        for node, path, times, values in tracks:
            key = tuple(round(t, 5) for t in times)
            if key not in times_seen:
                times_seen[key] = self.accessor(key, FLOAT, 1, bounds=True)
            output = self.accessor(values, FLOAT, 4 if path == 'rotation' else 3)
            samplers.append(dict(input=times_seen[key], output=output, interpolation='LINEAR'))
            channels.append(dict(sampler=len(samplers) - 1, target=dict(node=node, path=path)))
        self.animations.append(dict(name=name, samplers=samplers, channels=channels))

    def write(self, path):
        children = {c for n in self.nodes for c in n.get('children', [])}
        roots = [i for i in range(len(self.nodes)) if i not in children]
        document = dict(asset=dict(version='2.0', generator='Flumeway toybox'), scene=0, scenes=[dict(nodes=roots)],
                        nodes=self.nodes, accessors=self.accessors, bufferViews=self.views,
                        buffers=[dict(byteLength=len(self.data) + -len(self.data) % 4)])
        for key in ('meshes', 'skins', 'animations', 'materials'):
            if getattr(self, key):
                document[key] = getattr(self, key)
        text = json.dumps(document, separators=(',', ':')).encode()
        text += b' ' * (-len(text) % 4)
        data = bytes(self.data) + b'\0' * (-len(self.data) % 4)
        with open(path, 'wb') as f:
            f.write(struct.pack('<III', 0x46546C67, 2, 12 + 8 + len(text) + 8 + len(data)))
            f.write(struct.pack('<II', len(text), 0x4E4F534A) + text)
            f.write(struct.pack('<II', len(data), 0x004E4942) + data)


def skin_bytes(skins, joints):
    """The four strongest joints of each vertex; the weights add up to exactly 255."""
    order = {name: i for i, name in enumerate(joints)}
    numbers, weights = [], []
    for skin in skins:
        best = sorted(((w, order[j]) for j, w in skin if w > 0.004), reverse=True)[:4]
        total = sum(w for w, _ in best)
        bytes_ = [round(255 * w / total) for w, _ in best]
        bytes_[0] += 255 - sum(bytes_)
        numbers.append([j for _, j in best] + [0] * (4 - len(best)))
        weights.append(bytes_ + [0] * (4 - len(best)))
    return numbers, weights
