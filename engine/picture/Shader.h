// Inside the picture room: the files in content/shaders. One file holds both stages, between `#ifdef VERTEX`
// and `#ifdef FRAGMENT`, may `#include "common.glsl"`, and says how it is drawn:
//
//     #pragma blend alpha | add | multiply      (none: solid)
//     #pragma cull off
//     #pragma depth read | off                  (none: read and written)
//     #pragma turn 2                            solid things: lower ones are drawn first and hide the later (none: 0);
//                                               blended ones: below 0 for what lies on the ground, below all others
//     #pragma edges shore                       draws a mesh's second part, where the renderer has no material for it
//     #pragma bones                             is drawn on figures too, and so made ready for them in advance
//     #pragma joins                             small meshes may share a call, see JoinedMeshes.h
//     uniform vec4 _FoamColor;  // = #FFFFFF    the default: a colour, numbers, or a texture's address
//
// Phones' chips count twice as fast in half precision, but lose it all where they must turn values back and forth. So
// colours, normals and shares of a whole are `mediump` in both stages, as are uniforms, `in` and `out` by themselves;
// places, times, phases and texture coordinates say `highp` wherever they stand.
#pragma once

#include "engine/picture/Device.h"
#include "engine/picture/Material.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

struct ShaderSource {
    enum class Blend : uint8_t { Off, Alpha, Add, Multiply };
    struct Default {
        NameId name;
        Vector4 value;
        std::string texture;  // of samplers: an address, or "white"
    };
    std::string name, text, edges;
    std::vector<std::string> files;  // that the text came from, in the order of its #line numbers
    Blend blend = Blend::Off;
    bool cull = true, depthRead = true, depthWrite = true;
    bool joins = false, hasBones = false;
    int turn = 0;
    std::vector<Default> defaults;

    const Default* FindDefault(NameId value) const;
    static const ShaderSource* Find(std::string_view name);  // null where there is no such file
    static std::vector<std::string> All();
};

// A compiled shader. One that doesn't compile is reported once and drawn in its vertex colours instead.
class ShaderProgram {
public:
    static ShaderProgram& Get(std::string_view name, bool isSkinned);
    ShaderProgram& Edges();                               // that its source names
    ShaderProgram& Joined();                              // the same for joined meshes, with or without bones
    static bool CompileNext();                            // one that nothing has used yet; false when there is none
    static std::vector<const ShaderProgram*> TakeUsed();  // since the last call, in order of their first use in the run

    const ShaderSource& Source() const { return *source; }
    enum class Stage : uint8_t { Vertex, Fragment };
    std::string TextOf(Stage stage) const { return StageText(stage, source->text); }  // as the device gets it
    bool IsSkinned() const { return isSkinned; }
    bool Prepare();  // compiles it; false when it is ready already
    bool WarmUp();   // the same, and at the next calls for joined meshes and for figures
    void Use();      // makes it the current one
    // Values from the first block that has them, then from the global ones, then the defaults. Null blocks are
    // skipped; a given texture is "_MainTex" before all.
    void SetValues(std::initializer_list<const PropertyBlock*> blocks, Texture* mainTexture = nullptr);

private:
    struct Uniform {
        NameId name;
        int location = -1, unit = -1;  // unit: of a sampler
        bool isMatrix = false;
        Vector4 sent;
        bool wasSent = false;
        const ShaderSource::Default* otherwise = nullptr;
        Ref<Texture> defaultTexture;
    };
    static ShaderProgram& Make(const ShaderSource& source);
    std::string StageText(Stage stage, const std::string& text) const;
    bool Compile(const std::string& text);
    Texture& DefaultTexture(Uniform& uniform) const;
    void FindUniforms();

    const ShaderSource* source = nullptr;
    ShaderProgram *joined = nullptr, *edges = nullptr;
    bool isSkinned = false, isJoined = false, wasUsed = false;
    DeviceObject program{DeviceObject::Kind::Program};
    std::vector<Uniform> uniforms;
};

Vector4 LinearOf(Color color);  // as shaders get it

}  // namespace engine
