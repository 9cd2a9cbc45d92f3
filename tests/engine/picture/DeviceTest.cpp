// What reaches the screen, drawn offscreen.
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Interface.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/LinkedShaders.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Shader.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <regex>

using namespace engine;

// In the place of the driver's own, which they call.
static int refusedTargets = 0, refusedColors = 0, linkedPrograms = 0;

template <class Function>
static Function* OfDriver(Function&, const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
GLenum glCheckFramebufferStatus(GLenum target) {
    return refusedTargets-- > 0 ? GLenum(GL_FRAMEBUFFER_UNSUPPORTED)
                                : OfDriver(glCheckFramebufferStatus, "glCheckFramebufferStatus")(target);
}
void glFramebufferRenderbuffer(GLenum target, GLenum at, GLenum kind, GLuint buffer) {
    if (at == GL_COLOR_ATTACHMENT0 && refusedColors-- > 0) return;
    OfDriver(glFramebufferRenderbuffer, "glFramebufferRenderbuffer")(target, at, kind, buffer);
}
void glLinkProgram(GLuint program) {
    ++linkedPrograms;
    OfDriver(glLinkProgram, "glLinkProgram")(program);
}

namespace {

struct DeviceTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Assets::Mount("content");
        Assets::Mount("tests/engine/picture/content");
        ASSERT_TRUE(Window::Open({.width = 120, .height = 90, .offscreen = true, .waitForDisplay = false}));
        Graphics::Start();
        SceneObject& object = SceneObject::Create("Camera");
        object.SetPosition({0, 0, -10});
        camera = &object.AddComponent<Camera>();
        camera->clear = CameraClear::Color;
        camera->backgroundColor = Color::Hex(0x0000FF);
    }
    void TearDown() override {
        Window::Close();
        Loop::Restart();
    }

    // Faces the camera, in its plain colour.
    static MeshRenderer& Quad(Vector3 at, uint32_t color, const char* shader = "toy", float size = 1,
                              std::vector<Submesh> submeshes = {}) {
        MeshData data;
        data.submeshes = std::move(submeshes);
        data.vertices = {{-size, -size, 0}, {size, -size, 0}, {-size, size, 0}, {size, size, 0}};
        data.indices = {0, 2, 1, 1, 2, 3};
        data.normals.assign(4, Vector3::Back());
        data.uvs = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
        data.surfaces.assign(4, {0, 255, 0, 255});
        Material& material = UntilRestart(Material::Create(shader));
        material.SetMainColor(Color::Hex(color));
        SceneObject& object = SceneObject::Create("Quad");
        object.SetPosition(at);
        return MeshRenderer::Add(object, UntilRestart(Mesh::Create("quad", std::move(data))), material);
    }
    // The colour at a share of the screen.
    static uint32_t Shown(float x = 0.5f, float y = 0.5f) {
        Color32 color;
        Window::ReadPicture([&](const std::vector<Color32>& pixels, int width, int height) {
            color = pixels[size_t(y * float(height)) * size_t(width) + size_t(x * float(width))];
        });
        Loop::RunFrame(1.0f / 60);
        return uint32_t(color.r << 16 | color.g << 8 | color.b);
    }
    static bool IsClose(uint32_t a, uint32_t b) {
        int most = 0;
        for (const int shift : {0, 8, 16}) most = Max(most, Abs(int(a >> shift & 255) - int(b >> shift & 255)));
        return most <= 6;
    }
    Camera* camera = nullptr;
};
#define EXPECT_SHOWN(color, ...)                                         \
    if (const uint32_t seen = Shown(__VA_ARGS__); !IsClose(seen, color)) \
    ADD_FAILURE() << std::hex << seen << " in place of " << color

TEST_F(DeviceTest, DrawsFrontsInTheirColours) {
    MeshRenderer& quad = Quad({}, 0xFF8020);
    EXPECT_SHOWN(0xFF8020);
    EXPECT_SHOWN(0x0000FF, 0.05f, 0.5f);
    quad.Owner().SetLocalEuler({0, 180, 0});
    EXPECT_SHOWN(0x0000FF) << "backs are not drawn";
    quad.Owner().SetLocalEuler({});
    quad.Owner().SetLocalScale({-1, 1, 1});
    EXPECT_SHOWN(0xFF8020) << "mirrored ones keep their fronts";
    quad.Properties().SetColor("_Color", Color::Hex(0x20C040));
    EXPECT_SHOWN(0x20C040) << "a renderer's own values go before the material's";
    quad.SubmeshProperties(0).SetColor("_Color", Color::Hex(0xC02080));
    EXPECT_SHOWN(0xC02080);
    Quad({0, 0, -2}, 0xFFFF00);
    EXPECT_SHOWN(0xFFFF00) << "the nearer hides the further";
}

TEST_F(DeviceTest, GoesOnAfterALostContext) {
    const Color32 pixel{10, 200, 90};
    Texture& texture = UntilRestart(Texture::Create("t", 1, 1, {&pixel, 1}));
    Quad({}, 0xFF8020);
    Graphics::AboutToRender().Add([&] {
        const FlatVertex corners[] = {{{0, 0, 0}, {0, 0}, {}, {}},
                                      {{60, 0, 0}, {1, 0}, {}, {}},
                                      {{0, 90, 0}, {0, 1}, {}, {}},
                                      {{60, 90, 0}, {1, 1}, {}, {}}};
        const uint16_t indices[] = {0, 1, 2, 1, 2, 3};
        Graphics::DrawOverScreen(
            {.vertices = corners, .indices = indices, .texture = &texture, .isClipped = true, .clip = {0, 0, 30, 90}});
    });
    for (int i = 0; i < 2; ++i) {
        EXPECT_SHOWN(0xFF8020);
        EXPECT_SHOWN(0x0AC85A, 0.1f, 0.5f);
        EXPECT_SHOWN(0x0000FF, 0.3f, 0.9f) << "beyond the clip";
        Window::LoseContext();
    }
}

TEST_F(DeviceTest, DrawsOnTheWindowWhereADeviceRefusesTheTarget) {
    LogCapture log;
    Quad({}, 0xFF8020);
    int told = 0;
    for (int* const refused : {&refusedTargets, &refusedColors}) {
        *refused = 1;
        Window::LoseContext();
        for (int i = 0; i < 2; ++i) EXPECT_SHOWN(0xFF8020);
        EXPECT_EQ(log.Count("the window is drawn on instead"), ++told);
        *refused = 0;
        Window::LoseContext();
        EXPECT_SHOWN(0xFF8020);
        EXPECT_EQ(log.Count("the window is drawn on instead"), told) << "a new context gets a new chance";
    }
}

TEST_F(DeviceTest, LaterStartsTakeTheShadersThatAreLinkedAlready) {
    GLint formats = 0;
    glGetIntegerv(GL_NUM_PROGRAM_BINARY_FORMATS, &formats);
    if (formats == 0) GTEST_SKIP() << "this driver gives none away";
    const std::filesystem::path folder = testing::TempDir() + "linked", other = testing::TempDir() + "others";
    for (const auto& one : {folder, other}) std::filesystem::remove_all(one), std::filesystem::create_directories(one);
    Quad({}, 0xFF8020);
    const auto linkedIn = [&](const std::filesystem::path& player) {
        if (Preferences::Folder() != player.string()) {
            Preferences::Close();
            EXPECT_TRUE(Preferences::Open(player.string()));
        }
        linkedPrograms = 0;
        Window::LoseContext();
        EXPECT_SHOWN(0xFF8020);
        return linkedPrograms;
    };
    const int all = linkedIn(folder);
    EXPECT_GT(all, 0);
    LinkedShaders::AllAreReady();
    linkedIn(other);
    EXPECT_EQ(linkedIn(folder), 0);
    linkedIn(other);  // that start ended before all was ready
    EXPECT_EQ(linkedIn(folder), all);
    LinkedShaders::AllAreReady();
    for (const auto& file : std::filesystem::directory_iterator(folder / "shaders"))
        std::fstream(file.path(), std::ios::in | std::ios::out | std::ios::binary).seekp(100) << "damaged";
    EXPECT_EQ(linkedIn(folder), all);
    EXPECT_EQ(linkedIn(folder), 0) << "mended";
}

TEST_F(DeviceTest, SmallMeshesThatArePaintedAlikeShareACall) {
    MeshRenderer& left = Quad({-4, 0, 0}, 0xFF8020);
    MeshRenderer& right = Quad({4, 0, 0}, 0);
    MeshRenderer& twin = Quad({0, 4, 0}, 0xFF8020);
    right.materials = left.materials;
    twin.mesh = left.mesh;
    right.Properties().SetColor("_Color", Color::Hex(0x20C040));
    right.Properties().SetFloat("_ReadByNoShader", 1);
    right.Properties().SetColor("_EmissionColor", Color::Black());  // as it is anyway

    // Half way between a bone that stays and one that moves.
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject::Create("Stays", &figure);
    SceneObject::Create("Moves", &figure).SetPosition({0, -8, 0});
    auto& skinned = SceneObject::Create("Body", &figure).AddComponent<SkinnedMeshRenderer>();
    skinned.mesh = &UntilRestart(Copy(*left.mesh));
    skinned.mesh->SetSkin({{"Stays", "Moves"}, {{}, {}}, std::vector<BoneWeights>(4, {{0, 1}, {128, 127, 0, 0}})});
    skinned.materials = left.materials;

    const auto expectAll = [&] {
        EXPECT_SHOWN(0xFF8020, 0.24f, 0.5f);
        EXPECT_SHOWN(0x20C040, 0.76f, 0.5f);
        EXPECT_SHOWN(0xFF8020, 0.5f, 0.85f);
        EXPECT_SHOWN(0xFF8020, 0.5f, 0.15f);
        EXPECT_SHOWN(0x0000FF);
        EXPECT_EQ(FrameTimings::Latest().drawCalls, 1);
    };
    expectAll();
    Window::LoseContext();
    expectAll();
    for (int i = 0; i < 60; ++i) {  // more corners come and go than there is room for
        right.mesh = &UntilRestart(Copy(*left.mesh));
        right.mesh->Edit().vertices.resize(1000);
        right.mesh->Edit().surfaces.resize(1000);
        EXPECT_SHOWN(0x20C040, 0.76f, 0.5f);
    }
    expectAll();
    for (Vector3& corner : right.mesh->Edit().vertices) corner.x -= 4;
    EXPECT_SHOWN(0x20C040) << "a changed mesh shows at once";
    twin.GetMaterial()->SetColor("_EmissionColor", Color::White());
    EXPECT_SHOWN(0xFF8020, 0.5f, 0.85f);
    EXPECT_EQ(FrameTimings::Latest().drawCalls, 2) << "one shader draws them, with other values";
}

TEST_F(DeviceTest, DrawsSomethingForWhatIsBroken) {
    LogCapture log;
    Quad({-2, 0, 0}, 0xFFFFFF, "broken");
    Quad({2, 0, 0}, 0xFFFFFF, "missing");
    for (int i = 0; i < 3; ++i) {
        EXPECT_SHOWN(0xFFFFFF, 0.36f, 0.5f);
        EXPECT_SHOWN(0xFFFFFF, 0.64f, 0.5f);
    }
    EXPECT_EQ(log.Count("'broken' doesn't compile: broken.glsl:4"), 1);
    EXPECT_EQ(log.Count("there is no shader 'missing'"), 1);
}

TEST_F(DeviceTest, CamerasDrawIntoTexturesAndOverEachOther) {
    RenderTexture& texture = UntilRestart(RenderTexture::Create("r", 32, 32));
    MeshRenderer& far = Quad({0, 0, 50}, 0x20C040, "toy", 20);
    far.Owner().SetLayer(7);
    Camera& inner = SceneObject::Create("Inner").AddComponent<Camera>();
    inner.target = &texture;
    inner.cullingMask = {1u << 7};
    camera->cullingMask.bits &= ~(1u << 7);
    EXPECT_SHOWN(0x0000FF);
    texture.Read();
    EXPECT_EQ(texture.Pixels()[16 * 32 + 16].g, 0xC0);

    MeshRenderer& screen = Quad({}, 0xFFFFFF, "particle");  // shows the texture in the same frame
    screen.GetMaterial()->SetMainTexture(&texture);
    EXPECT_SHOWN(0x20C040);

    Quad({0, 0, -5}, 0xFFFF00);
    inner.target = nullptr;
    inner.kind = CameraKind::Overlay;
    EXPECT_SHOWN(0xFFFF00) << "an overlay camera draws only in a stack";
    camera->stack = {&inner};
    EXPECT_SHOWN(0x20C040) << "over everything, however far away";
}

TEST_F(DeviceTest, ProjectorsPaintWhatStandsInTheirBox) {
    const MeshRenderer& wall = Quad({}, 0xFFFFFF, "toy", 3);
    SceneObject& object = SceneObject::Create("Projector");
    object.SetPosition({0, 0, -3});
    Projector& projector = object.AddComponent<Projector>();
    projector.orthographicSize = 1;
    projector.material = &UntilRestart(Material::Create("projector"));
    projector.material->SetMainColor(Color::Hex(0xFF0000));
    EXPECT_SHOWN(0xFF0000);
    EXPECT_SHOWN(0xFFFFFF, 0.66f, 0.5f);
    projector.farPlane = 2;
    EXPECT_SHOWN(0xFFFFFF);
    // Of water both its middle and its blended edges, here the upper right half.
    projector.farPlane = 4;
    wall.Owner().SetActive(false);  // its paint would show through the edges
    Quad({0, 0, -0.5f}, 0xFFFFFF, "water", 3, {{0, 3}, {3, 3}});
    for (const float at : {0.48f, 0.52f}) EXPECT_SHOWN(0xFF0000, at, at);
}

TEST_F(DeviceTest, FollowsTheWindowsSize) {
    Quad({}, 0xFF8020);
    for (const auto& [width, height] : {std::pair(400, 300), {90, 210}, {11, 11}}) {
        Window::Resize(width, height);
        EXPECT_EQ(Screen::Width(), width);
        EXPECT_SHOWN(0xFF8020, 0.5f, 0.5f);
    }
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_MINIMIZED;
    Window::ReportPlatformEvent(&event);
    Loop::RunFrame(0.02f);
    EXPECT_EQ(FrameTimings::Latest().drawCalls, 0);
}

TEST_F(DeviceTest, NothingIsDrawnBehindAnOpaquePage) {
    Interface::Start();
    MeshRenderer& quad = Quad({}, 0xFF8020);
    RectTransform& page = RectTransform::Create("Page", nullptr);
    page.Owner().AddComponent<Canvas>();
    RectTransform& sheet = RectTransform::Create("Sheet", &page.Owner());
    sheet.Stretch();
    Image& image = sheet.Owner().AddComponent<Image>();
    image.SetColor(Color::Hex(0x20C040));
    EXPECT_SHOWN(0x20C040);
    EXPECT_EQ(FrameTimings::Latest().drawCalls, 1);
    EXPECT_TRUE(quad.IsVisible()) << "what moves only in view goes on";
    image.SetAlpha(0);
    EXPECT_SHOWN(0xFF8020) << "faded out";
    image.SetAlpha(1);
    sheet.Stretch(0, 0, 0, 10);
    EXPECT_SHOWN(0x0000FF, 0.5f, 0.99f) << "still on its way in";
    EXPECT_EQ(FrameTimings::Latest().drawCalls, 2);
}

// Drivers on desktops let much pass that phones refuse.
TEST(DeviceShaders, AreValidOnPhones) {
    Loop::Restart();
    Assets::Mount("content");
    const std::filesystem::path folder = testing::TempDir() + "shaders";
    std::filesystem::create_directories(folder);
    std::string command = "cd " + folder.string() + " && exec > log 2>&1";
    const auto add = [&](const ShaderProgram& program, const std::string& name) {
        std::ofstream(folder / (name + ".vert")) << program.TextOf(ShaderProgram::Stage::Vertex);
        std::ofstream(folder / (name + ".frag")) << program.TextOf(ShaderProgram::Stage::Fragment);
        command += " && glslangValidator -l " + name + ".vert " + name + ".frag";
        static const std::regex edges(R"(smoothstep\((-?[\d.]+), (-?[\d.]+),)");
        const std::string text = program.TextOf(ShaderProgram::Stage::Fragment);
        for (std::sregex_iterator i(text.begin(), text.end(), edges), end; i != end; ++i)
            EXPECT_LT(std::stod((*i)[1]), std::stod((*i)[2])) << name << ": the result is undefined";
    };
    for (const std::string& shader : ShaderSource::All()) {
        const std::string name = shader.substr(shader.rfind('/') + 1);
        add(ShaderProgram::Get(shader, false), name);
        const ShaderSource& source = *ShaderSource::Find(shader);
        if (source.hasBones) add(ShaderProgram::Get(shader, true), name + "_bones");
        if (source.joins) add(ShaderProgram::Get(shader, false).Joined(), name + "_joined");
    }
    const int failed = std::system(command.c_str());
    std::ifstream log(folder / "log");
    EXPECT_EQ(failed, 0) << std::string(std::istreambuf_iterator(log), {});
    std::filesystem::remove_all(folder);
}

}  // namespace
