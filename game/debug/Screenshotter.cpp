#include "game/debug/Screenshotter.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Window.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/debug/StageParts.h"
#include "game/race/riders/HumanoidController.h"

#include <filesystem>
#include <fstream>

namespace flumeway {

using namespace engine;

FIELDS(Screenshotter, width, height, camera, canvas, left, right, up, down)

namespace {

Task<> TakeIcons(Json step) {
    const Ref<SceneObject> stage = &SceneObject::Create("Icons");
    HideAllBut(*stage);
    for (const Json& name : step["icons"].Elements()) {
        const std::string address = "riders/skins/" + name.AsText();
        if (!Assets::Exists(address)) throw std::runtime_error("there is no rider " + name.ToText());
        Copy(*Assets::Template(address), stage.Get()).SetName(name.AsText());
    }
    const Ref<Screenshotter> studio =
        Copy(*Assets::Template("riders/IconStudio"), stage.Get()).GetComponent<Screenshotter>();
    co_await NextFrame();
    studio->TakeAll();
}

}  // namespace

void Screenshotter::AddSteps() { Script::AddStep("icons", TakeIcons, "list"); }

void Screenshotter::OnCreate() {
    for (const Ref<HumanoidController>& figure : Scenes::FindComponents<HumanoidController>())
        targets.push_back(&figure->Owner());
}

void Screenshotter::OnStart() {
    for (const Ref<Animator>& animator : Scenes::FindComponents<Animator>()) animator->SetEnabled(false);
}

void Screenshotter::OnFrame() {
    if (canvas) canvas->SetEnabled(false);
    const Vector2 half = Vector2(float(width), float(height)) / 2;
    if (left) left->SetAnchoredPosition({-half.x, 0});
    if (right) right->SetAnchoredPosition({half.x, 0});
    if (up) up->SetAnchoredPosition({0, half.y});
    if (down) down->SetAnchoredPosition({0, -half.y});
    if (!Input::IsKeyDown(Key::S)) return;
    Log::Info("<color=cyan>[Screenshotter:Update] GRAB INPUT</color>");
    TakeAll();
}

void Screenshotter::TakeAll() {
    constexpr int Samples = 8;
    Window::ReadPicture([](auto&&...) {});  // without a window, nothing is drawn unless a picture is wanted
    RenderTexture& picture = RenderTexture::Create("icon", width, height, Samples);
    const Ref<RenderTexture> targetBefore = std::exchange(camera->target, &picture);
    camera->clear = CameraClear::Color;
    camera->backgroundColor = Color::Clear();
    for (const Ref<SceneObject>& target : targets) target->SetActive(false);
    for (const Ref<SceneObject>& target : targets) {
        target->SetActive(true);
        Log::Info("<color=magenta>[Screenshotter:Grabbing] {0}</color>", target->Name());
        camera->Render();
        Save(picture, target->Name());
        target->SetActive(false);
    }
    camera->target = targetBefore;
    Destroy(&picture);
}

void Screenshotter::Save(RenderTexture& picture, const std::string& nameOfTarget) const {
    Log::Info("<color=cyan>[Screenshotter:OnPostRender] </color>");
    picture.Read();
    const std::vector<uint8_t> png = picture.ToPng();
    const std::filesystem::path file =
        Format("{0}/Img/CharacterIcons/{1}_icon.png", Preferences::Folder(), nameOfTarget);
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    Log::Info("<color=red>[Screenshotter:OnPostRender] {0}</color>", file.string());
}

}  // namespace flumeway
