// How a surface is drawn: a shader by name and values for it. A value that the material doesn't set comes
// from the global ones, then from the shader's own default. A renderer's property block goes before all.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/NameId.h"
#include "engine/picture/Texture.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

// Named values. Colours are sRGB (1 and above glows) and reach the shader as linear light; vectors arrive
// as they are. "_MainTex_ST" is the main texture's tiling (x, y) and offset (z, w).
class PropertyBlock {
public:
    void SetFloat(NameId name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetVector(NameId name, Vector4 value);
    void SetColor(NameId name, Color value);
    void SetMatrix(NameId name, const Matrix4& value);
    void SetTexture(NameId name, Ref<Texture> value);

    bool Has(NameId name) const { return Find(name) != nullptr; }
    float GetFloat(NameId name, float otherwise = 0) const;
    Vector4 GetVector(NameId name, Vector4 otherwise = {}) const;
    Color GetColor(NameId name, Color otherwise = Color::White()) const;
    Ref<Texture> GetTexture(NameId name) const;
    void Remove(NameId name);
    void Clear();  // keeps the memory
    bool IsEmpty() const { return values.empty(); }

    struct Value {
        enum class Kind : uint8_t { Vector, Color, Matrix, Texture };
        NameId name;
        Kind kind = Kind::Vector;
        Vector4 vector;  // as the shader gets it
        Ref<Texture> texture;
        int matrix = -1;
    };
    const Value* Find(NameId name) const;
    const std::vector<Value>& Values() const { return values; }
    const Matrix4& MatrixOf(const Value& value) const { return matrices[size_t(value.matrix)]; }
    uint32_t Version() const { return version; }  // rises with every change

private:
    Value& Put(NameId name, Value::Kind kind);
    std::vector<Value> values;
    std::vector<Matrix4> matrices;
    uint32_t version = 0;
};

// Values that every shader sees: ShaderValues::Global().SetColor("_MenuRimColor", color). A keyword is a
// value that is 1 or 0.
class ShaderValues {
public:
    static PropertyBlock& Global();
    static void SetKeyword(NameId name, bool on) { Global().SetFloat(name, on ? 1.0f : 0.0f); }
    static bool IsKeywordOn(NameId name) { return Global().GetFloat(name) != 0; }
    static bool Exists(std::string_view shader);  // a file in content/shaders
};

// As a file: {"type": "Material", "shader": "toy", "colors": {"_Color": "#FF5147"}, "textures": {"_MainTex":
// "pictures/coin"}}
class Material : public DataAsset {
    OBJECT_TYPE(Material, DataAsset)

public:
    static Material& Create(std::string shader, std::string name = {});

    const std::string& Shader() const { return shader; }
    void SetShader(std::string name);  // values stay; those that the new shader doesn't know wait
    PropertyBlock& Properties() { return properties; }
    const PropertyBlock& Properties() const { return properties; }
    bool HasProperty(NameId name) const;  // set here, or known to the shader

    void SetFloat(NameId name, float value) { properties.SetFloat(name, value); }
    void SetVector(NameId name, Vector4 value) { properties.SetVector(name, value); }
    void SetColor(NameId name, Color value) { properties.SetColor(name, value); }
    void SetMatrix(NameId name, const Matrix4& value) { properties.SetMatrix(name, value); }
    void SetTexture(NameId name, Ref<Texture> value) { properties.SetTexture(name, value); }
    float GetFloat(NameId name) const { return properties.GetFloat(name); }
    Vector4 GetVector(NameId name) const { return properties.GetVector(name); }
    Color GetColor(NameId name) const { return properties.GetColor(name); }
    Ref<Texture> GetTexture(NameId name) const { return properties.GetTexture(name); }

    // "_Color", "_MainTex" and "_MainTex_ST".
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color value) { SetColor("_Color", value); }
    Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(Ref<Texture> value) { SetTexture("_MainTex", value); }
    Vector2 TextureScale() const;
    Vector2 TextureOffset() const;
    void SetTextureScale(Vector2 value);
    void SetTextureOffset(Vector2 value);

    int queue = 0;  // among blended materials: higher is drawn later; equal ones from far to near

protected:
    void OnLoaded() override;

private:
    friend class Renderer;
    bool isOwn = false;  // of one renderer, and goes with it
    std::string shader = "toy";
    PropertyBlock properties;
    std::map<std::string, float> numbers;  // as the file has them
    std::map<std::string, Color> colors;
    std::map<std::string, Vector4> vectors;
    std::map<std::string, Ref<Texture>> textures;
};

Material& Copy(const Material& original);

}  // namespace engine
