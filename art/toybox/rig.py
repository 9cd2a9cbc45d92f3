"""Writes skeletons, skinned meshes and clips. Joints are (name, parent's name or None, rest place in the model);
a clip's frame is {joint: (translation from its parent or None, rotation, scale or None)}."""
import math

from mathutils import Quaternion, Vector

from . import glb

RATE = 30


def add_joints(file, root, joints):
    """{joint name: node number}."""
    place, nodes = {}, {}
    for name, parent, at in joints:
        place[name] = Vector(at)
        nodes[name] = file.node(name, nodes[parent] if parent else root,
                                place[name] - place[parent] if parent else place[name])
    return nodes


def add_body(file, root, name, arrays, joints, nodes):
    names = [j[0] for j in joints]
    skin = file.skin([nodes[n] for n in names], [j[2] for j in joints])
    file.node('Body', root, mesh=file.mesh(name, arrays, names), skin=skin)


def thin(times, values, tolerance):
    """Drop the keys that lie on the line between their neighbours."""
    keep = [0]
    while keep[-1] < len(times) - 1:
        a = keep[-1]
        b = a + 1
        while b + 1 < len(times):
            c = b + 1
            fits = all(abs(values[a][n] + (values[c][n] - values[a][n]) * (times[k] - times[a]) / (times[c] - times[a])
                           - values[k][n]) < tolerance
                       for k in range(a + 1, c) for n in range(len(values[a])))
            if not fits:
                break
            b = c
        keep.append(b)
    if len(keep) == 2 and all(abs(x - y) < tolerance for x, y in zip(values[0], values[-1])):
        keep = [0]
    return [times[k] for k in keep], [values[k] for k in keep]


def sample_times(length):
    count = max(2, round(length * RATE) + 1)
    return [length * i / (count - 1) for i in range(count)]


def animate(file, nodes, name, times, frames):
    tracks = []
    for joint in frames[0]:
        moves, turns, sizes = ([f[joint][k] for f in frames] for k in range(3))
        if moves[0] is not None:
            tracks.append((nodes[joint], 'translation', *thin(times, [glb.point(m) for m in moves], .0015)))
        values, last = [], None
        for q in turns:
            q = glb.turn(q.normalized())
            if last and sum(a * b for a, b in zip(q, last)) < 0:
                q = [-v for v in q]                          # neighbours on the same side: no long way round
            values.append(q)
            last = q
        tracks.append((nodes[joint], 'rotation', *thin(times, values, .0020)))
        if sizes[0] is not None:
            tracks.append((nodes[joint], 'scale', *thin(times, [(s[0], s[2], s[1]) for s in sizes], .004)))
    if all(track[2][-1] < times[-1] for track in tracks):    # a clip is as long as its last key
        node, path, _, values = tracks[0]
        tracks[0] = (node, path, [0.0, times[-1]], [values[0], values[0]])
    file.animation(name, tracks)


def turned(lean=0.0, turn=0.0, tilt=0.0):
    """Rotation in degrees: lean forwards, turn and tilt to the figure's right."""
    q = Quaternion((0, 0, 1), math.radians(-turn)) @ Quaternion((1, 0, 0), math.radians(-lean))
    return q @ Quaternion((0, 1, 0), math.radians(tilt))


def write_creature(path, name, joints, model, clips, marks=(), occlusion=.5):
    """A skinned model with clips of its own.

    clips: {name: (length, motion)}; motion(t), t from 0 to 1, gives {joint: (move, (lean, turn, tilt)[, scale])}, the
    move relative to the rest place. marks: attachment nodes (name, joint or None, place in the model's space)."""
    file = glb.Glb()
    root = file.node(name)
    nodes = add_joints(file, root, joints)
    place = {j: Vector(at) for j, _, at in joints}
    rest = {j: place[j] - (place[parent] if parent else Vector()) for j, parent, _ in joints}
    for mark, joint, at in marks:
        file.node(mark, nodes[joint] if joint else root, Vector(at) - (place[joint] if joint else Vector()))
    add_body(file, root, name, model.arrays(occlusion=occlusion), joints, nodes)
    for clip, (length, motion) in clips.items():
        times, frames = sample_times(length), []
        moving = {j for i in range(9) for j in motion(i / 8)}
        scaled = {j for i in range(9) for j, m in motion(i / 8).items() if len(m) > 2}
        for t in times:
            now, frame = motion(t / length), {}
            for joint in (j for j, _, _ in joints if j in moving):
                move, angles, *size = now.get(joint, ((0, 0, 0), (0, 0, 0)))
                size = size[0] if size else 1.0
                size = Vector((size,) * 3) if not hasattr(size, '__len__') else Vector(size)
                frame[joint] = (rest[joint] + Vector(move), turned(*angles), size if joint in scaled else None)
            frames.append(frame)
        animate(file, nodes, clip, times, frames)
    file.write(path)
    return model.triangles()
