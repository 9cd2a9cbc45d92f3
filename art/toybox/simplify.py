"""Fewer triangles for what is only some dozen pixels tall: edges collapse where the shape changes least."""
import bpy

from .mesh import Model


def simplified(build, share, least=0):
    """A builder for the same thing with that share of its solid triangles, but no fewer than `least`. Water round it
    stays as it is."""
    def simple():
        whole, m = build(), Model()
        solid = [face for face in whole.faces if face[3] == 'toy']
        m.points, m.patches, m.uvs, m.skins = whole.points, whole.patches, whole.uvs, whole.skins
        for corners, (numbers, colours, *rest) in collapsed(whole.points, solid, min(1, max(share, least / whole.triangles()))):
            first = len(m.points)
            m.points += corners
            m.patches += [whole.patches[numbers[0]]] * len(corners)
            m.uvs += [(0.0, 0.0)] * len(corners)
            m.skins += [None] * len(corners)
            colour = tuple(sum(parts) / len(colours) for parts in zip(*colours))
            m.faces.append((list(range(first, len(m.points))), [colour] * len(corners), *rest))
        m.faces += [face for face in whole.faces if face[3] != 'toy']
        return m
    return simple


def collapsed(points, faces, share):
    """The corners of each triangle that is left, and the face that it comes from."""
    mesh = bpy.data.meshes.new('whole')
    mesh.from_pydata(points, [], [face[0] for face in faces])
    mesh.attributes.new('face', 'INT', 'FACE').data.foreach_set('value', range(len(faces)))
    thing = bpy.data.objects.new('whole', mesh)
    bpy.context.collection.objects.link(thing)
    decimate = thing.modifiers.new('fewer', 'DECIMATE')
    decimate.ratio, decimate.use_collapse_triangulate = share, True
    left = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).data
    made = [([left.vertices[n].co.copy() for n in polygon.vertices], faces[source.value])
            for polygon, source in zip(left.polygons, left.attributes['face'].data) if polygon.area > 1e-6]
    bpy.data.objects.remove(thing)
    return made
