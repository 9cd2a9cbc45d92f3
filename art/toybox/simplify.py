"""Fewer triangles for what is only some dozen pixels tall: edges collapse where the shape changes least."""
import bpy
from mathutils.kdtree import KDTree

from .mesh import Model


def simplified(build, share, least=0, outlines=True):
    """A builder for the same thing with that share of its triangles, but no fewer than `least`. Water round it stays
    as it is, and so does what keeps its outline."""
    def simple():
        whole, m = Model.to_thin(build), Model()                # or a dictionary of them
        if isinstance(whole, dict):
            return {part: simplified(lambda: thing, share, least, outlines)() for part, thing in whole.items()}
        if isinstance(whole, tuple):                            # (model or None, place)
            return whole[0] and simplified(lambda: whole[0], share, least, outlines)(), whole[1]
        m.points, m.patches, m.uvs, m.skins, m._patch = whole.points, whole.patches, whole.uvs, whole.skins, whole._patch
        m.outlined = whole.outlined
        water = [face for face in whole.faces if face[3] != 'toy']
        kept, free = [], []
        for face in whole.faces:
            if face[3] == 'toy':
                (kept if outlines and whole.patches[face[0][0]] in whole.outlined else free).append(face)
        count = lambda faces: sum(len(face[0]) - 2 for face in faces)
        left = max(share, least / whole.triangles()) * (count(free) + count(kept)) - count(kept)
        places = places_by_patch(whole) if any(whole.skins) else {}
        points, faces = collapsed(whole.points, free, min(1, max(.05, left / max(1, count(free)))))
        numbers_of = {}                                         # in m, of the points that are left
        for corners, (numbers, colours, *rest) in faces:
            patch = whole.patches[numbers[0]]
            for n in corners:
                if n not in numbers_of:
                    numbers_of[n] = len(m.points)
                    m.points.append(points[n])
                    m.patches.append(patch)
                    m.uvs.append((0.0, 0.0))
                    m.skins.append(places and whole.skins[places[patch].find(points[n])[1]])
            colour = tuple(sum(parts) / len(colours) for parts in zip(*colours))
            m.faces.append(([numbers_of[n] for n in corners], [colour] * len(corners), *rest))
        m.faces += kept + water
        return m
    return simple


def collapsed(points, faces, share):
    """The points that are left, and of each triangle its corners' numbers and the face that it comes from."""
    mesh = bpy.data.meshes.new('whole')
    mesh.from_pydata(points, [], [face[0] for face in faces])
    mesh.attributes.new('face', 'INT', 'FACE').data.foreach_set('value', range(len(faces)))
    thing = bpy.data.objects.new('whole', mesh)
    bpy.context.collection.objects.link(thing)
    decimate = thing.modifiers.new('fewer', 'DECIMATE')
    decimate.ratio, decimate.use_collapse_triangulate = share, True
    group = thing.vertex_groups.new(name='free')              # where colours meet, edges go last
    group.add(range(len(points)), .5, 'REPLACE')
    group.add(without_stripes(len(points), faces), 1, 'REPLACE')
    decimate.vertex_group, decimate.vertex_group_factor = group.name, 2
    left = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).data
    made = [vertex.co.copy() for vertex in left.vertices], [
        (list(polygon.vertices), faces[source.value])
        for polygon, source in zip(left.polygons, left.attributes['face'].data) if polygon.area > 1e-6]
    bpy.data.objects.remove(thing)
    return made


def places_by_patch(m):
    """Finds the point of a patch that is nearest to a place."""
    trees, numbers = {}, {}
    for n, patch in enumerate(m.patches):
        numbers.setdefault(patch, []).append(n)
    for patch, inside in numbers.items():
        tree = trees[patch] = KDTree(len(inside))
        for n in inside:
            tree.insert(m.points[n], n)
        tree.balance()
    return trees


def without_stripes(count, faces, least=.2):
    """Points round which all faces have about one colour."""
    low, high = [(9, 9, 9)] * count, [(-9, -9, -9)] * count
    for numbers, colours, *_ in faces:
        colour = [sum(parts) / len(colours) for parts in zip(*colours)]
        for n in numbers:
            low[n], high[n] = tuple(map(min, low[n], colour)), tuple(map(max, high[n], colour))
    return [n for n in range(count) if max(b - a for a, b in zip(low[n], high[n])) < least]
