// Everything about pictures that works without a window.
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Cover.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/PhotoFile.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/RoundMesh.h"
#include "engine/picture/SlideMesh.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"

#include <gmock/gmock.h>
#include <turbojpeg.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

MeshData Box(Vector3 half) {
    MeshData data;
    for (int i = 0; i < 8; ++i)
        data.vertices.push_back({i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y, i & 4 ? half.z : -half.z});
    data.indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                    2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return data;
}

struct PictureTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Graphics::Start();
        Screen::Set(540, 960);
        Assets::Mount("content");
    }
    void TearDown() override { Loop::Restart(); }
    static Camera& MakeCamera(Vector3 at, Vector3 euler = {}) {
        SceneObject& object = SceneObject::Create("Camera");
        object.SetPlace(at, Quaternion::Euler(euler));
        return object.AddComponent<Camera>();
    }
    static MeshRenderer& MakeBox(Vector3 at) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetPosition(at);
        return MeshRenderer::Add(object, UntilRestart(Mesh::Create("box", Box({1, 1, 1}))),
                                 UntilRestart(Material::Create("toy")));
    }
};

TEST_F(PictureTest, CamerasTurnPlacesIntoScreenPointsAndBack) {
    EXPECT_FALSE(Camera::Main());
    Camera& camera = MakeCamera({10, 5, -3}, {20, 30, 5});
    camera.Owner().SetTag("MainCamera");
    EXPECT_TRUE(Camera::Main().Get() == &camera);
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        const Vector3 middle = camera.Owner().ToWorld({0, 0, 8});
        EXPECT_TRUE(NearlyEqual(camera.WorldToScreen(middle).XY() * 0.001f, Vector2(0.270f, 0.480f)));
        EXPECT_NEAR(camera.WorldToScreen(middle).z, 8, 1e-4f);
        const Vector3 point = camera.Owner().ToWorld({1, 2, 8}), seen = camera.WorldToScreen(point);
        EXPECT_GT(seen.x, 270) << "x grows to the right";
        EXPECT_GT(seen.y, 480) << "y grows upwards";
        EXPECT_LT(Distance(camera.ScreenToWorld(seen), point), 1e-3f);
        const Ray ray = camera.ScreenRay(seen.XY());
        EXPECT_LT(Cross(point - ray.origin, ray.direction).Length(), 1e-3f);
        EXPECT_LT(camera.WorldToScreen(camera.Owner().ToWorld({0, 0, -4})).z, 0);
    }
}

TEST_F(PictureTest, KnowsWhatIsInViewWithoutAWindow) {
    Camera& camera = MakeCamera({0, 0, -10});
    MeshRenderer &ahead = MakeBox({0, 0, 0}), &behind = MakeBox({0, 0, -20}), &filtered = MakeBox({1, 0, 0});
    filtered.Owner().SetLayer(5);
    camera.cullingMask.bits &= ~(1u << 5);
    int shown = 0, hidden = 0;
    ahead.BecameVisible().Add([&] { ++shown; });
    ahead.BecameInvisible().Add([&] { ++hidden; });
    Loop::RunFrames(2);
    EXPECT_TRUE(ahead.IsVisible() && !behind.IsVisible() && !filtered.IsVisible());
    EXPECT_FALSE(Graphics::HasDevice());
    ahead.Owner().SetPosition({500, 0, 0});
    Loop::RunFrames(2);
    EXPECT_FALSE(ahead.IsVisible());
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(hidden, 1);
    ahead.Owner().SetPosition({0, 0, 0});
    ahead.forceOff = true;
    Loop::RunFrame(0.02f);
    EXPECT_FALSE(ahead.IsVisible());
}

TEST_F(PictureTest, TheGroundHidesOnlyWhatLiesWhollyBehindIt) {
    const Camera& camera = MakeCamera({0, 3, 0});
    const Mesh& ground = UntilRestart(Mesh::Create(
        "ground", {.vertices = {{-8, 0, 2}, {8, 0, 2}, {-8, 0, 60}, {8, 0, 60}}, .indices = {0, 2, 1, 1, 2, 3}}));
    Cover cover;
    cover.Begin(camera);
    cover.Add(ground, Matrix4());
    cover.Finish();
    EXPECT_TRUE(cover.Hides({{0, -20, 80}, {3, 3, 3}}));
    for (const Vector3 seen : {Vector3(0, 1, 30), {0, 8, 80}, {0, 1, 80}, {18, -2, 80}, {0, -20, -5}})
        EXPECT_FALSE(cover.Hides({seen, {3, 3, 3}}));
    cover.Begin(camera);
    cover.Add(ground, Matrix4::Transform({0, 6, 0}, {}, Vector3::One()));  // seen from below: it has no back
    cover.Finish();
    EXPECT_FALSE(cover.Hides({{0, 20, 80}, {3, 3, 3}}));
}

TEST_F(PictureTest, ASlidesSheetHidesNearlyAllThatItsShellHidesAndNoMore) {
    std::vector<Vector2> section;
    for (int i = 0; i <= 24; ++i) section.push_back({-Cos(float(i) * Pi / 24) * 4, -Sin(float(i) * Pi / 24) * 3});
    std::vector<SlideRing> rings;
    for (int i = 0; i <= 90; ++i) {  // a bend with a radius of 30 that falls
        const Quaternion turn = Quaternion::Euler({10, float(i) * 1.9f, 15});
        const Vector3 way = Quaternion::Euler({0, float(i) * 1.9f, 0}) * Vector3::Left();
        rings.push_back({way * 30 + Vector3(30, -0.17f * float(i), 0), turn.Right(), turn.Up(), float(i)});
    }
    MeshData shellData, sheetData;
    BuildSlideShell(rings, section, {}, shellData);
    BuildSlideCover(rings, section, {}, sheetData);
    EXPECT_LT(sheetData.indices.size() * 10, shellData.indices.size());
    const Mesh &shell = UntilRestart(Mesh::Create("shell", shellData)),
               &known = UntilRestart(Mesh::Create("shell", std::move(shellData)));
    Cover::SetSheet(known, &UntilRestart(Mesh::Create("sheet", std::move(sheetData))));

    Camera& camera = MakeCamera({});
    Cover byShell, bySheet;
    int hidden = 0, found = 0;
    for (const Vector3 eye : {Vector3(0, 3, -8), {20, 12, -10}, {40, -20, 20}, {3, 1, 12}}) {
        camera.Owner().SetPosition(eye);
        camera.Owner().LookAt({25, -6, 28});
        for (const auto& [cover, mesh] : {std::pair(&byShell, &shell), std::pair(&bySheet, &known)}) {
            cover->Begin(camera);
            cover->Add(*mesh, Matrix4());
            cover->Finish();
        }
        for (int i = 0; i < 12 * 12 * 12; ++i) {
            const Vector3 at(float(i % 12) * 6 - 5, float(i / 12 % 12) * 4 - 35, float(i / 144) * 6 - 5);
            const Bounds thing{at, {0.5f, 0.5f, 0.5f}};
            const bool isFound = bySheet.Hides(thing);
            EXPECT_TRUE(!isFound || byShell.Hides(thing)) << at.x << ' ' << at.y << ' ' << at.z;
            hidden += byShell.Hides(thing);
            found += isFound;
        }
    }
    EXPECT_GT(hidden, 300);
    EXPECT_GT(found * 10, hidden * 8);
}

TEST_F(PictureTest, MaterialsAreSharedAndBlocksStay) {
    MeshRenderer& box = MakeBox({});
    Material& shared = *box.GetMaterial();
    shared.SetMainColor(Color::Hex(0xFF5147));
    EXPECT_EQ(Color32(shared.MainColor()), Color32(0xFF, 0x51, 0x47));
    shared.SetTextureOffset({0.5f, 0});
    EXPECT_EQ(shared.GetVector("_MainTex_ST"), Vector4(1, 1, 0.5f, 0));
    box.Properties().SetFloat("_ScrollSpeed", 2);
    Material& own = box.OwnMaterial();
    EXPECT_TRUE(&own != &shared && &box.OwnMaterial() == &own && box.GetMaterial().Get() == &own);
    EXPECT_EQ(own.GetVector("_MainTex_ST"), shared.GetVector("_MainTex_ST"));
    own.SetFloat("_Value", 3);
    EXPECT_FALSE(shared.HasProperty("_Value"));
    EXPECT_EQ(box.Properties().GetFloat("_ScrollSpeed"), 2);
    const Ref<Material> gone = &own, kept = &shared;
    const Ref<MeshRenderer> copy = Copy(box.Owner()).GetComponent<MeshRenderer>();
    EXPECT_TRUE(copy->GetMaterial() && copy->GetMaterial() != gone);
    EXPECT_FALSE(box.HasSubmeshProperties(0));
    box.SubmeshProperties(0).SetFloat("_PatternHeight", 1);
    EXPECT_TRUE(box.HasSubmeshProperties(0));
    Destroy(&box.Owner());
    Loop::RunFrame(0.02f);
    EXPECT_TRUE(!gone && kept && copy->GetMaterial()->GetFloat("_Value") == 3);
    LogCapture log;
    EXPECT_FALSE(ShaderValues::Exists("../../etc/passwd"));
}

TEST_F(PictureTest, FarSlidesAreCoarserButMeetFineOnesWithoutAGapAndKeepTheirWater) {
    std::vector<Vector2> section;
    for (int i = 0; i <= 16; ++i) section.push_back({-Cos(float(i) * Pi / 16) * 4, -Sin(float(i) * Pi / 16) * 3});
    std::vector<SlideRing> rings;
    for (int i = 0; i <= 60; ++i) rings.push_back({{0, 0, float(i)}, Vector3::Right(), Vector3::Up(), float(i)});
    const Bounds box = BoxAlong(rings, section);
    Mesh *meshes[3], *waters[3];
    for (const SlideDetail detail : {SlideDetail::Near, SlideDetail::Far, SlideDetail::Distant}) {
        std::vector<SlideRing> kept = rings;
        ThinOut(kept, detail);
        EXPECT_TRUE(kept.front().distance == 0 && kept.back().distance == 60);
        MeshData shell, water;
        BuildSlideShell(kept, section, {.closedEnds = false, .detail = detail}, shell);
        BuildSlideWater(kept, section, {.detail = detail}, water);
        EXPECT_EQ(water.submeshes.size(), detail == SlideDetail::Near ? 2u : 0u);
        for (size_t i = 0; i < section.size() && detail != SlideDetail::Distant; ++i)
            EXPECT_TRUE(NearlyEqual(shell.vertices[i], Vector3(section[i])));
        StretchTo(box, shell);
        StretchTo(box, water);
        meshes[int(detail)] = &UntilRestart(Mesh::Create("slide", std::move(shell)));
        waters[int(detail)] = &UntilRestart(Mesh::Create("water", std::move(water)));
    }
    const auto triangles = [&](int i) { return meshes[i]->Data().indices.size() / 3; };
    EXPECT_TRUE(triangles(0) > triangles(1) * 2 && triangles(1) > triangles(2) * 2);
    for (Mesh** const finer : {&meshes[0], &meshes[1], &waters[0], &waters[1]}) {
        const bool isNear = finer == &meshes[0] || finer == &waters[0];
        SetFarSlide(*finer[0], *finer[1], isNear ? SlideDetail::Far : SlideDetail::Distant, box);
    }

    // Coarse water on a fine wall, or the other way round, would let the wall show through.
    struct Chosen : Renderer {
        static const Mesh* By(const Renderer& renderer, const DrawList& list, const Camera& camera) {
            return (renderer.*&Chosen::ByDistance)(*renderer.DrawnMesh(), list, camera);
        }
    };
    const DrawList list;
    Material& material = UntilRestart(Material::Create("toy"));
    const Renderer &wall = MeshRenderer::Add(SceneObject::Create("Wall"), *meshes[0], material),
                   &water = MeshRenderer::Add(SceneObject::Create("Water"), *waters[0], material);
    Camera& camera = MakeCamera({});
    int seen = 0;
    for (float z = 60; z > -500; z -= 0.1f) {
        camera.Owner().SetPosition({1, 4, z});
        const auto stage = std::ranges::find(meshes, Chosen::By(wall, list, camera)) - meshes;
        EXPECT_EQ(std::ranges::find(waters, Chosen::By(water, list, camera)) - waters, stage) << z;
        EXPECT_TRUE(stage == 0 || z < -50);  // fine all along, for whoever rides there
        seen |= 1 << stage;
    }
    EXPECT_EQ(seen, 7);
}

TEST_F(PictureTest, ToysSeenCloselyGetRoundOutlines) {
    MeshData ball;
    for (const Vector3 end : {Vector3{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {-1, 0, 0}, {0, -1, 0}, {0, 0, -1}})
        ball.vertices.push_back(end), ball.normals.push_back(end);
    ball.indices = {0, 1, 2, 1, 3, 2, 3, 4, 2, 4, 0, 2, 1, 0, 5, 3, 1, 5, 4, 3, 5, 0, 4, 5};
    Mesh &toy = UntilRestart(Mesh::Create("toy", ball)), &far = UntilRestart(Mesh::Create("far", ball));
    Skin skin{.boneNames = {"a", "b"}, .binds = {{}, {}}, .weights = std::vector<BoneWeights>(6)};
    skin.weights[0].bones[0] = 1;
    toy.SetSkin(skin);
    toy.SetFar(&far, 0.2f);
    EXPECT_TRUE(&RoundWhereLarge(toy, 20) == &toy && &RoundWhereLarge(far, 900) == &far);

    const Mesh& round = RoundWhereLarge(toy, 900);
    EXPECT_EQ(round.Data().indices.size(), ball.indices.size() * 4);
    for (const Vector3& place : round.Data().vertices) EXPECT_GT(place.Length(), 0.85f);  // middles of edges have 0.71
    ASSERT_EQ(round.GetSkin()->weights.size(), round.Data().vertices.size());
    for (const BoneWeights& pull : round.GetSkin()->weights)
        EXPECT_EQ(pull.weights[0] + pull.weights[1] + pull.weights[2] + pull.weights[3], 255);
    toy.Edit().vertices[0] *= 2;
    EXPECT_EQ(RoundWhereLarge(toy, 900).Data().vertices[0].x, 2);
}

TEST_F(PictureTest, StaticBatchesKeepTheirRenderers) {
    SceneObject& root = SceneObject::Create("Root");
    root.SetPosition({0, 0, 7});
    MeshRenderer &a = MakeBox({0, 0, 0}), &b = MakeBox({9, 0, 0});
    b.materials = a.materials;
    b.Owner().SetLocalScale({-2, 1, 1});
    const std::vector<Ref<SceneObject>> objects{&a.Owner(), nullptr, &b.Owner()};
    StaticBatch::Combine(objects, root);
    ASSERT_EQ(root.ChildCount(), 1);
    const Ref<MeshRenderer> joined = root.Child(0)->GetComponent<MeshRenderer>();
    EXPECT_EQ(joined->mesh->VertexCount(), 16);
    EXPECT_TRUE(NearlyEqual(joined->WorldBounds().Min(), Vector3(-1, -1, -1)) &&
                NearlyEqual(joined->WorldBounds().Max(), Vector3(11, 1, 1)));
    EXPECT_TRUE(a.IsInStaticBatch() && b.IsInStaticBatch() && !joined->IsInStaticBatch());
    // Fronts stay fronts, also of what is mirrored.
    const MeshData& data = joined->mesh->Data();
    for (size_t i = 0; i < data.indices.size(); i += 3) {
        const Vector3 p = data.vertices[size_t(data.indices[i])], q = data.vertices[size_t(data.indices[i + 1])],
                      r = data.vertices[size_t(data.indices[i + 2])];
        const Vector3 middle = i < data.indices.size() / 2 ? Vector3(0, 0, -7) : Vector3(9, 0, -7);
        EXPECT_GT(Dot(Cross(q - p, r - p), p - middle), 0);
    }
}

TEST_F(PictureTest, PicturesSurviveTheirFiles) {
    std::vector<Color32> pixels;
    for (int i = 0; i < 12; ++i) pixels.push_back({i * 20, 255 - i, 7, i % 2 ? 255 : 128});
    const Texture& texture = UntilRestart(Texture::Create("t", 4, 3, pixels));
    const std::vector<uint8_t> file = texture.ToPng();
    const std::unique_ptr<const Texture> again(Texture::FromPng("t", file));
    ASSERT_TRUE(again);
    EXPECT_TRUE(again->Width() == 4 && again->Height() == 3 && std::ranges::equal(again->Pixels(), pixels));
    EXPECT_EQ(again->Resampled(1, 1)[0].b, 7);
    LogCapture log;
    EXPECT_FALSE(Texture::FromPng("broken", std::span(file).first(file.size() / 2)));
    EXPECT_FALSE(Texture::FromPng("nothing", {}));
    EXPECT_EQ(log.Count("cannot be read"), 2);
}

TEST(PictureFiles, OnlyColorLevelsAreWeighedByAlphaAndThePixelsStayReadable) {
    const std::vector<Color32> pixels{{200, 100, 50, 128}, {40, 80, 120, 255}};
    for (const auto& [wish, first, last] :
         {std::tuple(PictureFile::ColorLevels, Color32(100, 50, 25, 128), Color32(70, 65, 73, 192)),
          {PictureFile::DataLevels, pixels[0], Color32(120, 90, 85, 192)}})
        for (const int width : {1, 2}) {
            const std::vector<uint8_t> png = EncodePng(pixels, width, 2 / width);
            PictureFile picture = PictureFile::Read({png.begin(), png.end()}, wish);
            EXPECT_EQ(picture.levels, (std::vector<std::vector<Color32>>{{first, pixels[1]}, {last}}));
            picture.Unpack();
            EXPECT_EQ(picture.pixels, pixels);
        }
}

TEST(Photos, ArePngOrJpegOfAnySizeAndNothingElse) {
    const std::string path = testing::TempDir() + "photo-" + std::to_string(getpid());
    const auto read = [&](std::string_view bytes) {
        std::ofstream(path, std::ios::binary) << bytes;
        return ReadPhoto(path, 2);
    };
    const auto asText = [](const auto* bytes, size_t size) {
        return std::string_view(reinterpret_cast<const char*>(bytes), size);
    };
    // Red above, blue below.
    std::vector<Color32> pixels(64 * 32, Color32(0, 0, 250));
    std::fill(pixels.begin() + 64 * 16, pixels.end(), Color32(250, 0, 0));
    const auto expectBoth = [](const PictureFile& photo) {
        ASSERT_EQ(photo.pixels.size(), 2u);
        EXPECT_NEAR(photo.pixels[0].r, 125, 4);
        EXPECT_NEAR(photo.pixels[0].b, 125, 4);
    };
    const std::vector<uint8_t> png = EncodePng(pixels, 64, 32);
    expectBoth(read(asText(png.data(), png.size())));

    const std::unique_ptr<void, decltype(&tjDestroy)> encoder(tjInitCompress(), &tjDestroy);
    unsigned char* jpeg = nullptr;
    unsigned long size = 0;
    ASSERT_EQ(tjCompress2(encoder.get(), reinterpret_cast<const unsigned char*>(pixels.data()), 64, 0, 32, TJPF_RGBA,
                          &jpeg, &size, TJSAMP_444, 95, TJFLAG_BOTTOMUP),
              0);
    const std::unique_ptr<unsigned char, decltype(&tjFree)> owner(jpeg, &tjFree);
    expectBoth(read(asText(jpeg, size)));

    std::string withoutWidth(asText(jpeg, size));
    const size_t frame = withoutWidth.find("\xFF\xC0");
    withoutWidth.replace(frame + 7, 2, 2, '\0');
    const std::string grey = "P5\n9900 9900\n65535\n", light = "#?RADIANCE\n\n-Y 0 +X 0\n";
    for (const std::string& bad : {withoutWidth, grey, light, std::string(asText(png.data(), 40)),
                                   std::string(asText(jpeg, 40)), std::string("\x89PNG"), std::string()})
        EXPECT_THROW(read(bad), std::runtime_error) << testing::PrintToString(bad.substr(0, 20));
    std::filesystem::remove(path);
    EXPECT_THROW(ReadPhoto(path, 2), std::runtime_error);
}

}  // namespace
