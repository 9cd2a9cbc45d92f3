#include "engine/interface/ModelSprite.h"

#include "engine/core/Static.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Window.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"

namespace engine {

FIELDS(ModelSprite, model, clips, clip, time, turn, pitch, focus, shift, height, lowest, pixelWidth, pixelHeight,
       outline, outlineColor)

namespace {

constexpr int studioLayer = 31;

struct Studio {
    std::vector<Ref<ModelSprite>> waiting;
    Ref<Camera> camera;
    Ref<Texture> clear;
};
Static<Studio> studio;

Texture& Clear() {
    const Color32 nothing(0, 0, 0, 0);
    if (!studio->clear) studio->clear = &UntilRestart(Texture::Create("clear", 1, 1, {&nothing, 1}));
    return *studio->clear;
}

Camera& StudioCamera(int width, int height) {
    if (!studio->camera) {
        SceneObject& object = SceneObject::Create("Portrait camera");
        Scenes::KeepAcrossLoads(object);
        Camera& made = object.AddComponent<Camera>();
        made.SetEnabled(false);  // draws only when told
        made.cullingMask = {1u << studioLayer};
        made.clear = CameraClear::Color;
        made.nearPlane = 1;
        made.farPlane = 100;
        studio->camera = &made;
    }
    Camera& camera = *studio->camera;
    if (!camera.target) camera.target = &OwnedBy(camera, RenderTexture::Create("portraits", width, height));
    if (camera.target->Size() != Vector2(float(width), float(height))) camera.target->Resize(width, height);
    return camera;
}

// The picture over its own shape, grown by a disc and filled with that colour. Rows are taken as one long line, so the
// figure must keep that far from the sides.
std::vector<Color32> Outlined(std::span<const Color32> picture, int width, int radius, Color32 color) {
    const int count = int(picture.size()), margin = radius * (width + 1);
    std::vector<uint8_t> shape(size_t(count + 2 * margin)), grown(picture.size());
    std::ranges::transform(picture, shape.begin() + margin, &Color32::a);
    for (int y = -radius; y <= radius; ++y)
        for (int x = -radius; x <= radius; ++x)
            if (x * x + y * y <= radius * (radius + 1))
                std::transform(grown.begin(), grown.end(), shape.begin() + margin + y * width + x, grown.begin(),
                               [](uint8_t a, uint8_t b) { return a > b ? a : b; });
    std::vector<Color32> result(picture.begin(), picture.end());
    for (size_t i = 0; i < result.size(); ++i) {
        Color32& own = result[i];
        if (own.a == 255) continue;
        const auto over = [&](int top, int below) { return (top * own.a + below * (255 - own.a)) / 255; };
        own = {over(own.r, color.r), over(own.g, color.g), over(own.b, color.b), grown[i]};
    }
    return result;
}

void LeaveOutBelow(float lowest, const SceneObject& figure) {
    for (const Ref<MeshRenderer>& renderer : figure.FindAllBelow<MeshRenderer>()) {
        if (!renderer->mesh || renderer->mesh->LocalBounds().Min().y >= lowest) continue;
        renderer->mesh = &OwnedBy(figure, Copy(*renderer->mesh));
        for (Vector3& vertex : renderer->mesh->Edit().vertices) vertex.y = Max(vertex.y, lowest);
    }
}

// What the figure takes up, seen from there: x to the right, y upwards.
Bounds BoundsSeenFrom(const Quaternion& view, const SceneObject& figure) {
    const Quaternion toView = view.Inverse();
    Bounds bounds;
    bool any = false;
    const auto add = [&](Vector3 point) {
        if (std::exchange(any, true)) bounds.Encapsulate(toView * point);
        else bounds = {toView * point, {}};
    };
    for (const Ref<MeshRenderer>& renderer : figure.FindAllBelow<MeshRenderer>())
        if (renderer->mesh)
            for (const Vector3 vertex : renderer->mesh->Data().vertices) add(renderer->Owner().ToWorld(vertex));
    for (const Ref<SkinnedMeshRenderer>& renderer : figure.FindAllBelow<SkinnedMeshRenderer>()) {
        add(renderer->WorldBounds().Min());
        add(renderer->WorldBounds().Max());
    }
    return bounds;
}

// Whatever the world's light is.
void RenderByDay(Camera& camera) {
    const EnvironmentSettings place = Environment::Current();
    EnvironmentSettings day;
    day.fog = false;
    day.sun *= 0.92f;  // white things keep their form
    day.rimStrength *= 0.5f;
    Environment::Apply(day);
    camera.Render();
    Environment::Apply(place);
}

}  // namespace

void ModelSprite::OnLoaded() {
    if (!texture) texture = &Clear();
}

void ModelSprite::Need() {
    if (isWanted || !Graphics::HasDevice()) return;
    isWanted = true;
    studio->waiting.push_back(this);
}
int ModelSprite::Waiting() { return int(studio->waiting.size()); }

void ModelSprite::DrawNext() {
    if (!Window::CanDraw()) return;  // they wait for a frame that is drawn
    while (!studio->waiting.empty()) {
        const Ref<ModelSprite> next = studio->waiting.front();
        studio->waiting.erase(studio->waiting.begin());
        if (!next || !next->model) continue;
        next->Draw();
        if (!Window::IsPictureWanted()) return;  // but a picture that is kept lacks none
    }
}

void ModelSprite::Draw() {
    SceneObject& figure = Copy(*model, Vector3(0, -5000, 0), Quaternion::Euler(0, 180 + turn, 0));
    figure.SetLayerOfTree(studioLayer);
    LeaveOutBelow(lowest, figure);
    const Ref<AnimationClip> pose = clips ? clips->Find(clip) : nullptr;
    if (pose) {
        Animator& animator = figure.AddComponent<Animator>();
        animator.alwaysAnimate = true;
        ClipPlayer player(animator, *pose);
        player.SetTime(time);
        player.Evaluate(0);
    }

    const Quaternion view = Quaternion::Euler(pitch, 0, 0);
    const Bounds bounds = BoundsSeenFrom(view, figure);
    const Ref<SceneObject> middle = focus.empty() ? nullptr : figure.FindBelow(focus);
    const float aspect = float(pixelWidth) / float(pixelHeight);
    constexpr float Room = 1.12f;  // near parts look larger, and their outline needs its place
    const float seen = height > 0 ? height : Max(bounds.Size().y, bounds.Size().x / aspect) * Room;

    // From far away through a narrow lens: figures keep their proportions.
    constexpr float lens = 10;
    Camera& camera = StudioCamera(pixelWidth, pixelHeight);
    camera.fieldOfView = lens;
    const float distance = seen * 0.5f / Tan(lens * 0.5f * DegreesToRadians);
    camera.farPlane = distance * 2 + 20;
    const Vector3 target = (middle ? middle->Position() : view * bounds.center) + view * Vector3(shift);
    camera.Owner().SetPlace(target - view * Vector3::Forward() * distance, view);

    RenderByDay(camera);
    Destroy(&figure);
    camera.target->Read();
    drawn.reset(&Texture::Create(Name(), pixelWidth, pixelHeight,
                                 Outlined(camera.target->Pixels(), pixelWidth, outline, outlineColor),
                                 {.mipmaps = true}));
    texture = drawn.get();
    rect = {};
}

}  // namespace engine
