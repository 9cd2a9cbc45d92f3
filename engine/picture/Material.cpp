/*
 * Keeps shader values by name in a short list and converts colours between the sRGB that callers
 * use and the linear light that shaders get. Setters go through Put, which finds or adds the entry
 * and raises the version, so a reader can tell from the number alone whether to look again. A
 * material wraps one such block: loading fills it from the maps read from the file, and later
 * changes go to the block and leave the maps as they were.
 */
#include "engine/picture/Material.h"

#include "engine/core/Static.h"
#include "engine/picture/Shader.h"

namespace engine {

FIELDS(Material, shader, queue, FIELD_AS(numbers, "floats"), colors, vectors, textures)

namespace {
Static<PropertyBlock> global;

float ToLinear(float x) {  // goes on above 1, for what glows
    // The sRGB curve, straight near black and a power above: 0.5 becomes about 0.214, and 2 about
    // 4.95.
    return x <= 0.04045f ? x / 12.92f : Pow((x + 0.055f) / 1.055f, 2.4f);
}
// The inverse of ToLinear, so GetColor returns what SetColor was given, up to rounding.
float ToEncoded(float x) { return x <= 0.0031308f ? x * 12.92f : 1.055f * Pow(x, 1 / 2.4f) - 0.055f; }
}  // namespace

// Alpha is a share and not light, so it stays as it is.
Vector4 LinearOf(Color c) { return {ToLinear(c.r), ToLinear(c.g), ToLinear(c.b), c.a}; }

PropertyBlock::Value& PropertyBlock::Put(NameId name, Value::Kind kind) {
    // Rises even when the same value is set again.
    ++version;
    Value* value = const_cast<Value*>(Find(name));
    if (!value) {
        // The reference returned is good until the list next grows or loses an entry, so setters
        // write through it at once.
        value = &values.emplace_back();
        value->name = name;
    }
    // Just the kind changes; a name that once held a matrix keeps its slot number, and SetMatrix
    // can use that slot again.
    value->kind = kind;
    return *value;
}
const PropertyBlock::Value* PropertyBlock::Find(NameId name) const {
    for (const Value& value : values)
        if (value.name == name) return &value;
    return nullptr;
}

void PropertyBlock::SetVector(NameId name, Vector4 value) { Put(name, Value::Kind::Vector).vector = value; }
void PropertyBlock::SetColor(NameId name, Color value) { Put(name, Value::Kind::Color).vector = LinearOf(value); }
void PropertyBlock::SetTexture(NameId name, Ref<Texture> texture) { Put(name, Value::Kind::Texture).texture = texture; }
void PropertyBlock::SetMatrix(NameId name, const Matrix4& matrix) {
    Value& value = Put(name, Value::Kind::Matrix);
    // -1 means that the name has no slot yet. Values refer to matrices by number, so a slot can't
    // be taken out without shifting those behind it.
    if (value.matrix < 0) {
        value.matrix = int(matrices.size());
        matrices.emplace_back();
    }
    matrices[size_t(value.matrix)] = matrix;
}

// A float lives in x of a vector, where SetFloat puts it.
float PropertyBlock::GetFloat(NameId name, float otherwise) const { return GetVector(name, {otherwise, 0, 0, 0}).x; }
Vector4 PropertyBlock::GetVector(NameId name, Vector4 otherwise) const {
    const Value* const value = Find(name);
    return value ? value->vector : otherwise;
}
Color PropertyBlock::GetColor(NameId name, Color otherwise) const {
    const Value* const value = Find(name);
    if (!value) return otherwise;
    const Vector4 v = value->vector;
    // Just values set as colours are encoded back; a vector read as a colour comes out unchanged.
    return value->kind == Value::Kind::Color ? Color(ToEncoded(v.x), ToEncoded(v.y), ToEncoded(v.z), v.w)
                                             : Color(v.x, v.y, v.z, v.w);
}
Ref<Texture> PropertyBlock::GetTexture(NameId name) const {
    const Value* const value = Find(name);
    return value ? value->texture : nullptr;
}
void PropertyBlock::Remove(NameId name) {
    ++version;
    std::erase_if(values, [&](const Value& value) { return value.name == name; });
}
void PropertyBlock::Clear() {
    ++version;
    values.clear();
    matrices.clear();
}

PropertyBlock& ShaderValues::Global() { return *global; }
bool ShaderValues::Exists(std::string_view shader) { return ShaderSource::Find(shader) != nullptr; }

Material& Material::Create(std::string shader, std::string name) {
    auto* const material = new Material;
    // The name has to be set first, because it may be copied from the shader's name, which the
    // next line moves away.
    material->SetName(name.empty() ? shader : std::move(name));
    material->shader = std::move(shader);
    return *material;
}
void Material::SetShader(std::string name) { shader = std::move(name); }

bool Material::HasProperty(NameId name) const {
    if (properties.Has(name)) return true;
    const ShaderSource* const source = ShaderSource::Find(shader);
    return source && source->FindDefault(name);
}

Vector2 Material::TextureScale() const {
    // Without a value the texture is tiled once and not shifted.
    const Vector4 v = properties.GetVector("_MainTex_ST", {1, 1, 0, 0});
    return {v.x, v.y};
}
Vector2 Material::TextureOffset() const {
    const Vector4 v = properties.GetVector("_MainTex_ST", {1, 1, 0, 0});
    return {v.z, v.w};
}
void Material::SetTextureScale(Vector2 value) {
    // Tiling and offset share one vector, so the other half is read first and written back. With
    // an offset of (0.5, 0), a scale of (2, 2) stores (2, 2, 0.5, 0).
    const Vector2 offset = TextureOffset();
    SetVector("_MainTex_ST", {value.x, value.y, offset.x, offset.y});
}
void Material::SetTextureOffset(Vector2 value) {
    const Vector2 scale = TextureScale();
    SetVector("_MainTex_ST", {scale.x, scale.y, value.x, value.y});
}

void Material::OnLoaded() {
    // The order decides when a file gives one name in two maps: the later map wins, so a colour
    // goes before a vector.
    for (const auto& [name, value] : numbers) properties.SetFloat(name, value);
    for (const auto& [name, value] : vectors) properties.SetVector(name, value);
    for (const auto& [name, value] : colors) properties.SetColor(name, value);
    for (const auto& [name, value] : textures) properties.SetTexture(name, value);
}

Material& Copy(const Material& original) {
    Material& copy = Material::Create(original.Shader(), original.Name() + "(Clone)");
    copy.queue = original.queue;
    // Copies the values as they stand now, with changes made since loading. Later changes to one
    // block don't reach the other, but both refer to the same textures.
    copy.Properties() = original.Properties();
    return copy;
}

}  // namespace engine
