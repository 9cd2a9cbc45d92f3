#include "engine/picture/Shader.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/picture/JoinedMeshes.h"
#include "engine/picture/LinkedShaders.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <deque>
#include <map>
#include <regex>
#include <sstream>
#include <unordered_map>

namespace engine {
namespace {

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    return text;
}

ShaderSource::Default ReadDefault(std::string_view line) {  // "uniform vec4 _Color;  // = #FF5147"
    ShaderSource::Default made;
    const size_t end = line.find(';'), start = line.rfind(' ', end) + 1;
    made.name = line.substr(start, end - start);
    const size_t equals = line.find("// =");
    const std::string_view value = equals == std::string_view::npos ? "" : Trimmed(line.substr(equals + 4));
    if (line.find("sampler") != std::string_view::npos) {
        made.texture = value.empty() ? "white" : value;
    } else if (value.starts_with('#')) {
        unsigned rgb = 0;
        std::from_chars(value.data() + 1, value.data() + value.size(), rgb, 16);
        made.value = LinearOf(Color::Hex(rgb));
    } else {
        std::istringstream numbers{std::string(value)};
        numbers >> made.value.x >> made.value.y >> made.value.z >> made.value.w;
    }
    return made;
}

// A declaration that says nothing of its precision is of half precision, alike in both stages.
std::string WithPrecision(std::string_view line) {
    for (const std::string_view word : {"uniform ", "out ", "in "}) {
        if (!line.starts_with(word)) continue;
        const std::string_view rest = line.substr(word.size());
        if (rest.starts_with("vec") || rest.starts_with("float "))
            return std::string(word).append("mediump ").append(rest);
    }
    return std::string(line);
}

void ReadFile(ShaderSource& source, const std::string& name) {
    const std::string file = std::to_string(source.files.size());
    source.files.push_back(name);
    source.text += "#line 1 " + file + '\n';
    std::istringstream lines(Assets::Text("shaders/" + name));
    int count = 0;
    for (std::string line; std::getline(lines, line);) {
        ++count;
        const std::string_view trimmed = Trimmed(line);
        if (trimmed.starts_with("#include \"")) {
            ReadFile(source, std::string(trimmed.substr(10, trimmed.size() - 16)));  // without .glsl
            source.text += "#line " + std::to_string(count + 1) + ' ' + file + '\n';
            continue;
        }
        if (trimmed == "#pragma blend alpha") source.blend = ShaderSource::Blend::Alpha;
        else if (trimmed == "#pragma blend add") source.blend = ShaderSource::Blend::Add;
        else if (trimmed == "#pragma blend multiply") source.blend = ShaderSource::Blend::Multiply;
        else if (trimmed == "#pragma cull off") source.cull = false;
        else if (trimmed == "#pragma depth read") source.depthWrite = false;
        else if (trimmed == "#pragma depth off") source.depthWrite = source.depthRead = false;
        else if (trimmed == "#pragma joins") source.joins = true;
        else if (trimmed == "#pragma bones") source.hasBones = true;
        else if (trimmed.starts_with("#pragma edges ")) source.edges = trimmed.substr(14);
        else if (trimmed.starts_with("#pragma turn ")) source.turn = std::atoi(std::string(trimmed.substr(13)).c_str());
        else if (trimmed.starts_with("uniform ") && trimmed.find('{') == std::string_view::npos)
            source.defaults.push_back(ReadDefault(trimmed));
        if (!trimmed.starts_with("#pragma")) source.text += WithPrecision(line);
        source.text += '\n';
    }
}

std::map<std::string, std::unique_ptr<ShaderSource>, std::less<>>& Sources() {
    static auto* const sources = new std::map<std::string, std::unique_ptr<ShaderSource>, std::less<>>;
    return *sources;
}
std::deque<ShaderProgram>& Programs() {
    static auto* const programs = new std::deque<ShaderProgram>;
    return *programs;
}

GLuint CompileStage(GLenum kind, const std::string& text, std::string& problem) {
    const GLuint stage = glCreateShader(kind);
    const char* const start = text.c_str();
    glShaderSource(stage, 1, &start, nullptr);
    glCompileShader(stage);
    GLint good = 0;
    glGetShaderiv(stage, GL_COMPILE_STATUS, &good);
    if (!good) {
        char message[2048] = "";
        glGetShaderInfoLog(stage, sizeof message, nullptr, message);
        problem = message;
    }
    return stage;
}

// Drivers name places as "file:line", the file by its number.
std::string WithFileNames(const std::string& message, const ShaderSource& source) {
    static const std::regex place(R"(\b(\d+):(\d+))");
    std::string told;
    auto from = message.begin();
    for (std::sregex_iterator found(message.begin(), message.end(), place), end; found != end; ++found) {
        const std::smatch& match = *found;
        const size_t file = std::stoul(match[1]);
        if (file >= source.files.size()) continue;
        told.append(from, match[0].first).append(source.files[file]).append(".glsl:").append(match[2]);
        from = match[0].second;
    }
    return told.append(from, message.end());
}

// For shaders that don't compile: plain vertex colours, and always good.
constexpr const char* standIn = R"(
#ifdef VERTEX
layout(location = 0) in vec3 a_position;
layout(location = 3) in vec4 a_color;
layout(location = 7) in vec4 a_place0;
layout(location = 8) in vec4 a_place1;
layout(location = 9) in vec4 a_place2;
layout(std140) uniform Frame { mat4 toClip; };
out vec4 color;
void main() {
    vec4 p = vec4(a_position, 1.0);
    gl_Position = toClip * vec4(dot(a_place0, p), dot(a_place1, p), dot(a_place2, p), 1.0);
    color = a_color;
}
#endif
#ifdef FRAGMENT
in vec4 color;
out vec4 result;
void main() { result = vec4(color.rgb, 1.0); }
#endif
)";

}  // namespace

const ShaderSource::Default* ShaderSource::FindDefault(NameId value) const {
    for (const Default& one : defaults)
        if (one.name == value) return &one;
    return nullptr;
}

const ShaderSource* ShaderSource::Find(std::string_view name) {
    const auto found = Sources().find(name);
    if (found != Sources().end()) return found->second.get();
    std::unique_ptr<ShaderSource> source;
    if (!Assets::Text("shaders/" + std::string(name)).empty()) {
        source = std::make_unique<ShaderSource>();
        source->name = name;
        ReadFile(*source, source->name);
    }
    if (!source) Log::Error("there is no shader '{0}'", name);
    return Sources().emplace(name, std::move(source)).first->second.get();
}

std::vector<std::string> ShaderSource::All() {
    std::vector<std::string> names;
    for (const std::string& address : Assets::AddressesBelow("shaders")) {
        const ShaderSource* const source = Find(address.substr(8));  // with all that it includes
        if (source && source->text.find("void main()") != std::string::npos) names.push_back(source->name);
    }
    return names;
}

ShaderProgram& ShaderProgram::Get(std::string_view name, bool isSkinned) {
    static auto* const known =
        new std::unordered_map<std::string_view, std::array<ShaderProgram*, 2>>;  // ever asked for
    if (const auto found = known->find(name); found != known->end() && found->second[isSkinned])
        return *found->second[isSkinned];
    const ShaderSource* source = ShaderSource::Find(name);
    if (!source) {
        static auto* const missing = new std::map<std::string, ShaderSource, std::less<>>;
        ShaderSource& made = (*missing)[std::string(name)];
        made.name = name;
        made.text = standIn;
        source = &made;
    }
    ShaderProgram& program = Make(*source);
    program.isSkinned = isSkinned;
    (*known)[source->name][isSkinned] = &program;
    return program;
}

ShaderProgram& ShaderProgram::Edges() {
    if (!edges) edges = &Get(source->edges, false);
    return *edges;
}

ShaderProgram& ShaderProgram::Make(const ShaderSource& source) {
    ShaderProgram& program = Programs().emplace_back();
    program.source = &source;
    return program;
}

ShaderProgram& ShaderProgram::Joined() {
    if (joined) return *joined;
    joined = isSkinned ? &Get(source->name, false).Joined() : &Make(*source);
    joined->isJoined = true;
    return *joined;
}

bool ShaderProgram::CompileNext() {
    static const std::vector<std::string> names = ShaderSource::All();
    return std::ranges::any_of(names, [](const std::string& name) { return Get(name, false).WarmUp(); });
}

std::vector<const ShaderProgram*> ShaderProgram::TakeUsed() {
    std::vector<const ShaderProgram*> used;
    for (ShaderProgram& program : Programs()) {
        const bool wasJoined = !program.isSkinned && program.joined && program.joined->wasUsed;
        if (!program.isJoined && (program.wasUsed || wasJoined)) used.push_back(&program);
    }
    for (ShaderProgram& program : Programs()) program.wasUsed = false;
    return used;
}

std::string ShaderProgram::StageText(Stage stage, const std::string& text) const {
    std::string all = "#version 300 es\n";
    // Processors make half precision from single, at great cost.
    if (Device::IsSoftware()) all += "#define mediump highp\n";
    all += "precision highp int;\n";
    all += stage == Stage::Vertex ? "precision highp float;\n#define VERTEX 1\n"
                                  : "precision mediump float;\n#define FRAGMENT 1\n";
    if (isJoined) all += "#define JOINED 1\n";
    else if (isSkinned) all += "#define SKINNED 1\n";
    return all + text;
}

bool ShaderProgram::Compile(const std::string& text) {
    const std::string vertexText = StageText(Stage::Vertex, text), fragmentText = StageText(Stage::Fragment, text);
    const LinkedShaders::Key key = LinkedShaders::KeyOf(vertexText, fragmentText);
    program.Take(LinkedShaders::Fetch(key));
    if (program.Exists()) return true;

    std::string problem;
    program.Take(glCreateProgram());
    const GLuint vertex = CompileStage(GL_VERTEX_SHADER, vertexText, problem);
    const GLuint fragment = CompileStage(GL_FRAGMENT_SHADER, fragmentText, problem);
    glAttachShader(program.Name(), vertex);
    glAttachShader(program.Name(), fragment);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    if (problem.empty()) {
        glProgramParameteri(program.Name(), GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
        glLinkProgram(program.Name());
        GLint good = 0;
        glGetProgramiv(program.Name(), GL_LINK_STATUS, &good);
        if (good) {
            LinkedShaders::Keep(key, program.Name());
            return true;
        }
        char message[2048] = "";
        glGetProgramInfoLog(program.Name(), sizeof message, nullptr, message);
        problem = message;
    }
    Log::Error("the shader '{0}' doesn't compile: {1}", source->name, WithFileNames(problem, *source));
    return false;
}

void ShaderProgram::FindUniforms() {
    uniforms.clear();
    GLint count = 0;
    glGetProgramiv(program.Name(), GL_ACTIVE_UNIFORMS, &count);
    glUseProgram(program.Name());
    int units = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[128] = "";
        GLint size = 0;
        GLenum kind = 0;
        glGetActiveUniform(program.Name(), GLuint(i), sizeof name, nullptr, &size, &kind, name);
        const GLint location = glGetUniformLocation(program.Name(), name);
        if (location < 0) continue;  // in a block
        if (std::string_view(name) == "seats") {
            glUniform1i(location, JoinedMeshes::TextureUnit);
            continue;
        }
        Uniform& uniform = uniforms.emplace_back();
        uniform.name = name;
        uniform.location = location;
        uniform.isMatrix = kind == GL_FLOAT_MAT4;
        uniform.otherwise = source->FindDefault(uniform.name);
        if (kind == GL_SAMPLER_2D) {
            uniform.unit = units++;
            glUniform1i(location, uniform.unit);
        }
    }
    for (const auto& [name, binding] : {std::pair("Frame", 0u), std::pair("Bones", 1u)}) {
        const GLuint block = glGetUniformBlockIndex(program.Name(), name);
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(program.Name(), block, binding);
    }
}

bool ShaderProgram::Prepare() {
    if (program.Exists()) return false;
    if (!Compile(source->text)) Compile(standIn);
    FindUniforms();
    return true;
}

bool ShaderProgram::WarmUp() {
    return Prepare() || (source->joins && Joined().Prepare()) ||
           (source->hasBones && Get(source->name, true).Prepare());
}

void ShaderProgram::Use() {
    Prepare();
    wasUsed = true;
    glUseProgram(program.Name());
}

Texture& ShaderProgram::DefaultTexture(Uniform& uniform) const {
    if (!uniform.defaultTexture) {
        const bool isPlain = !uniform.otherwise || uniform.otherwise->texture == "white";
        if (!isPlain) uniform.defaultTexture = Assets::Get<Texture>(uniform.otherwise->texture);
        if (!uniform.defaultTexture) uniform.defaultTexture = &Texture::White();
    }
    return *uniform.defaultTexture;
}

void ShaderProgram::SetValues(std::initializer_list<const PropertyBlock*> blocks, Texture* mainTexture) {
    static const NameId mainTextureName("_MainTex");
    for (Uniform& uniform : uniforms) {
        const PropertyBlock::Value* value = nullptr;
        const PropertyBlock* from = nullptr;
        for (const PropertyBlock* const block : blocks) {
            if (!block || !(value = block->Find(uniform.name))) continue;
            from = block;
            break;
        }
        if (!value && (value = ShaderValues::Global().Find(uniform.name))) from = &ShaderValues::Global();

        if (uniform.unit >= 0) {
            Texture* texture = mainTexture && uniform.name == mainTextureName ? mainTexture
                               : value                                        ? value->texture.Get()
                                                                              : nullptr;
            if (!texture) texture = &DefaultTexture(uniform);
            glActiveTexture(GLenum(GL_TEXTURE0 + uniform.unit));
            glBindTexture(GL_TEXTURE_2D, texture->OnDevice().texture.Name());
        } else if (uniform.isMatrix) {
            const Matrix4 matrix = value && value->matrix >= 0 ? from->MatrixOf(*value) : Matrix4();
            glUniformMatrix4fv(uniform.location, 1, false, matrix.m);
        } else {
            const Vector4 wanted = value ? value->vector : uniform.otherwise ? uniform.otherwise->value : Vector4();
            if (uniform.wasSent && uniform.sent == wanted) continue;
            uniform.sent = wanted;
            uniform.wasSent = true;
            glUniform4f(uniform.location, wanted.x, wanted.y, wanted.z, wanted.w);
        }
    }
}

}  // namespace engine
