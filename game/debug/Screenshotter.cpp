#include "game/debug/Screenshotter.h"

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"

#include <filesystem>
#include <fstream>

namespace flumeway {

using namespace engine;

FIELDS(Screenshotter, width, height, camera, targets)

void Screenshotter::OnFrame() {
    if (Input::IsKeyDown(Key::S)) TakeAll();
}

void Screenshotter::TakeAll() {
    const std::filesystem::path folder = std::filesystem::path(Preferences::Folder()) / "Img" / "CharacterIcons";
    std::filesystem::create_directories(folder);
    RenderTexture& picture = RenderTexture::Create("icon", width, height);
    const Ref<RenderTexture> targetBefore = std::exchange(camera->target, &picture);
    camera->clear = CameraClear::Color;
    camera->backgroundColor = Color::Clear();
    for (const Ref<SceneObject>& target : targets) target->SetActive(false);
    for (const Ref<SceneObject>& target : targets) {
        target->SetActive(true);
        camera->Render();
        picture.Read();
        const std::vector<uint8_t> png = picture.ToPng();
        const std::filesystem::path file = folder / (target->Name() + "_icon.png");
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
        Log::Info("[Screenshotter] {0}", file.string());
        target->SetActive(false);
    }
    camera->target = targetBefore;
    Destroy(&picture);
}

}  // namespace flumeway
