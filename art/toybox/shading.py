"""The game's toy shader as Blender materials, for previews. Materials only emit a computed colour, so each formula
reads like the fragment shader of the game. Light: a clear day."""
import bpy
from mathutils import Vector

from .palette import rgb

DAY = dict(dir=(-0.35, -0.60, 0.72), sun=(1.14, 1.10, 1.02), shade=(0.66, 0.56, 0.80), bounce=(0.02, 0.20, 0.24),
           rim='#CFF4FF', rim_k=0.35, glint='#FFFFFF')


class X:
    """A shader value. Arithmetic on X builds nodes."""
    tree = None

    def __init__(self, socket, vector):
        self.socket, self.vector = socket, vector

    @staticmethod
    def node(kind, operation, inputs, vector_in, vector_out, clamp=False):
        n = X.tree.nodes.new(kind)
        n.operation = operation
        if clamp:
            n.use_clamp = True
        for i, a in enumerate(inputs):
            if isinstance(a, X):
                X.tree.links.new(a.socket, n.inputs[i])
            elif vector_in:
                n.inputs[i].default_value = a if hasattr(a, '__len__') else (a, a, a)
            else:
                n.inputs[i].default_value = a
        return X(next(o for o in n.outputs if o.enabled), vector_out)

    def _with(self, other, operation, swap=False):
        vector = self.vector or (other.vector if isinstance(other, X) else hasattr(other, '__len__'))
        pair = (other, self) if swap else (self, other)
        return X.node('ShaderNodeVectorMath' if vector else 'ShaderNodeMath', operation, pair, vector, vector)

    def __add__(s, o): return s._with(o, 'ADD')
    def __radd__(s, o): return s._with(o, 'ADD')
    def __sub__(s, o): return s._with(o, 'SUBTRACT')
    def __rsub__(s, o): return s._with(o, 'SUBTRACT', True)
    def __mul__(s, o): return s._with(o, 'MULTIPLY')
    def __rmul__(s, o): return s._with(o, 'MULTIPLY')

    def axis(self, i):
        n = X.tree.nodes.new('ShaderNodeSeparateXYZ')
        X.tree.links.new(self.socket, n.inputs[0])
        return X(n.outputs[i], False)


def scalar(operation, *a, clamp=False): return X.node('ShaderNodeMath', operation, a, False, False, clamp)
def sat(a): return scalar('ADD', a, 0.0, clamp=True)
def power(a, b): return scalar('POWER', a, b)
def absolute(a): return scalar('ABSOLUTE', a)
def dot(a, b): return X.node('ShaderNodeVectorMath', 'DOT_PRODUCT', (a, b), True, False)
def normalize(a): return X.node('ShaderNodeVectorMath', 'NORMALIZE', (a,), True, True)


def smoothstep(low, high, a):
    n = X.tree.nodes.new('ShaderNodeMapRange')
    n.interpolation_type = 'SMOOTHSTEP'
    X.tree.links.new(a.socket, n.inputs[0])
    n.inputs[1].default_value, n.inputs[2].default_value = low, high
    return X(n.outputs[0], False)


def mix(a, b, t):
    n = X.tree.nodes.new('ShaderNodeMixRGB')
    for i, v in ((0, t), (1, a), (2, b)):
        if isinstance(v, X):
            X.tree.links.new(v.socket, n.inputs[i])
        else:
            n.inputs[i].default_value = v if i == 0 else (*rgb(v), 1)
    return X(n.outputs[0], True)


def attribute(name): return _output('ShaderNodeAttribute', 'Vector', name)
def position(): return _output('ShaderNodeNewGeometry', 'Position')
def to_eye(): return _output('ShaderNodeNewGeometry', 'Incoming')


def _output(kind, output, name=None, vector=True):
    n = X.tree.nodes.new(kind)
    if name:
        n.attribute_name = name
    return X(n.outputs[output], vector)


def lighting(albedo, occlusion, normal, eye, gloss, rim):
    """Half-Lambert ramp, tinted shade, light from the water, rim, one soft highlight."""
    sun = Vector(DAY['dir']).normalized()
    ramp = smoothstep(0.20, 0.74, dot(normal, sun) * 0.5 + 0.5)
    c = albedo * mix(DAY['shade'], DAY['sun'], ramp) * mix((0.52, 0.34, 0.58), (1, 1, 1), occlusion)
    c = c + albedo * albedo * (ramp * (1.0 - ramp) * 0.35)
    warm = sat(albedo.axis(0) - albedo.axis(2)) * (1.0 - ramp) * occlusion
    c = c + albedo * (0.24, 0.05, 0.0) * warm
    c = c + (albedo * 0.6 + 0.25) * DAY['bounce'] * sat(0.5 - normal.axis(2) * 0.5) * occlusion
    edge = power(sat(1.0 - absolute(dot(normal, eye))), 3.0) * sat(normal.axis(2) * 0.6 + 0.5) * occlusion
    c = mix(c, DAY['rim'], edge * rim * DAY['rim_k'])
    spec = smoothstep(0.90, 0.995, dot(normal, normalize(eye + sun))) * gloss * ramp
    return mix(c, DAY['glint'], sat(spec))


def _material(name, build):
    m = bpy.data.materials.get(name)
    if m:
        return m
    m = bpy.data.materials.new(name)
    m.use_nodes = True
    X.tree = tree = m.node_tree
    tree.nodes.clear()
    out, emit = tree.nodes.new('ShaderNodeOutputMaterial'), tree.nodes.new('ShaderNodeEmission')
    colour, alpha = build()
    front = 1.0 - _output('ShaderNodeNewGeometry', 'Backfacing', vector=False)            # the game culls backs too
    tree.links.new(colour.socket, emit.inputs[0])
    clear, both = tree.nodes.new('ShaderNodeBsdfTransparent'), tree.nodes.new('ShaderNodeMixShader')
    tree.links.new((front if alpha is None else sat(alpha)).socket, both.inputs[0])
    tree.links.new(clear.outputs[0], both.inputs[1])
    tree.links.new(emit.outputs[0], both.inputs[2])
    tree.links.new(both.outputs[0], out.inputs[0])
    return m


def toy():
    """Everything solid. Attributes: Col (linear colour), Par (gloss, glow, rim), Extra (occlusion, alpha), Nrm."""
    def build():
        albedo, par = attribute('Col'), attribute('Par')
        lit = lighting(albedo, attribute('Extra').axis(0), normalize(attribute('Nrm')), to_eye(), par.axis(0),
                       par.axis(2))
        return mix(lit, albedo, par.axis(1)), None
    return _material('toy', build)


def glass():
    """Clear plastic: thin in the middle, solid towards the edge, one highlight."""
    def build():
        albedo, normal, eye = attribute('Col'), normalize(attribute('Nrm')), to_eye()
        edge = power(sat(1.0 - absolute(dot(normal, eye))), 1.6)
        sun = Vector(DAY['dir']).normalized()
        spec = smoothstep(0.955, 0.985, absolute(dot(normal, normalize(eye + sun))))
        alpha = attribute('Extra').axis(1) + edge * 0.60 + spec * 0.8
        return mix(albedo, (1, 1, 1), sat(edge * 0.55 + spec)), sat(alpha)
    return _material('glass', build)


def cloud():
    """Soft puffs: one gradient over the whole heap, edges that fade."""
    def build():
        normal, eye = normalize(attribute('Nrm')), to_eye()
        sun = Vector(DAY['dir']).normalized()
        ramp = smoothstep(0.12, 0.92, dot(normal, sun) * 0.30 + normal.axis(2) * 0.26 + 0.45)
        surface = _output('ShaderNodeNewGeometry', 'Normal')
        return mix('#BFD6FF', '#FFFFFF', ramp), smoothstep(0.02, 0.42, absolute(dot(surface, eye)))
    return _material('cloud', build)


def water():
    """Stands in for the water shaders: the vertex colour, half clear."""
    def build():
        return attribute('Col'), attribute('Extra').axis(1) * 0.6
    return _material('water', build)


def flat(colour):
    def build():
        n = X.tree.nodes.new('ShaderNodeRGB')
        n.outputs[0].default_value = (*rgb(colour), 1)
        return X(n.outputs[0], True), None
    return _material(f'flat {colour}', build)
