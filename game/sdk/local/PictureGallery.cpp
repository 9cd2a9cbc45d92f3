#include "game/sdk/local/PictureGallery.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/PhotoFile.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "game/foundation/texts/Translate.h"

#include <algorithm>
#include <filesystem>

namespace flumeway {

using namespace engine;

FIELDS(PictureGallery, pictures, cell, message)
METHODS(PictureGallery, Cancel)

namespace {

namespace fs = std::filesystem;

Static<Ref<PictureGallery>> openGallery;
Static<std::string> chosenFolder;

std::vector<std::string> NewestPictures() {
    constexpr size_t Most = 60;
    constexpr std::string_view kinds[] = {".png", ".jpg", ".jpeg", ".PNG", ".JPG", ".JPEG"};
    std::vector<std::pair<fs::file_time_type, std::string>> found;
    std::error_code error;
    for (const fs::directory_entry& file : fs::directory_iterator(PictureGallery::Folder(), error)) {
        std::error_code unreadable;
        if (std::ranges::count(kinds, file.path().extension().string()) && file.is_regular_file(unreadable))
            found.emplace_back(file.last_write_time(unreadable), file.path().string());
    }
    std::ranges::sort(found, std::greater());
    std::vector<std::string> paths;
    for (const auto& [time, path] : found)
        if (paths.size() < Most) paths.push_back(path);
    return paths;
}

}  // namespace

std::string PictureGallery::Folder() {
    if (!chosenFolder->empty()) return *chosenFolder;
    const char* const home = std::getenv("HOME");
    return home ? std::string(home) + "/Pictures" : "";
}
void PictureGallery::SetFolder(std::string folder) { *chosenFolder = std::move(folder); }

bool PictureGallery::IsBusy() { return bool(*openGallery); }

void PictureGallery::GetImage(Picked picked) {
    const Ref<SceneObject> look = IsBusy() ? nullptr : Assets::Template("ui/panels/gallery");
    if (!look) return;
    PictureGallery& page = *Copy(*look).FindBelow<PictureGallery>();
    *openGallery = &page;
    page.picked = std::move(picked);
    page.message->SetActive(false);
    page.Fill(CancelToken::LifeOf(page));
}

Task<> PictureGallery::Fill(CancelToken) {
    constexpr int CellPixels = 256;
    message->GetComponent<Label>()->SetText(Translate("GALLERY_EMPTY", Folder()));
    bool hasAny = false;
    for (const std::string& path : NewestPictures()) {
        const auto load = OnWorker([path]() -> std::optional<PictureFile> {
            try {
                return ReadPhoto(path, CellPixels);
            } catch (const std::runtime_error&) { return std::nullopt; }
        });
        const std::optional<PictureFile> picture = co_await load;
        if (!picture) continue;
        hasAny = true;
        SceneObject& shown = Copy(*cell, pictures.Get());
        Texture& texture = OwnedBy(shown, Texture::Create(path, picture->width, picture->height, picture->pixels));
        const Ref<Image> image = shown.FindBelow("Picture")->GetComponent<Image>();
        const float side = float(std::min(picture->width, picture->height));
        image->SetSprite(&OwnedBy(shown, Sprite::Create(texture, {(float(picture->width) - side) / 2,
                                                                  (float(picture->height) - side) / 2, side, side})));
        shown.SetActive(true);
        shown.GetComponent<Button>()->Clicked.AddOwned(this, [this, path] { Choose(path); });
    }
    message->SetActive(!hasAny);
}

void PictureGallery::Choose(const std::string& path) {
    const Picked tell = std::exchange(picked, nullptr);
    if (!tell) return;
    *openGallery = nullptr;
    Destroy(&Owner().Root());
    tell(path);
}

Ref<Texture> PictureGallery::LoadImageAtPath(const std::string& path, int longest) {
    try {
        const PictureFile picture = ReadPhoto(path, longest);
        return &Texture::Create(path, picture.width, picture.height, picture.pixels);
    } catch (const std::runtime_error&) { return nullptr; }
}

}  // namespace flumeway
