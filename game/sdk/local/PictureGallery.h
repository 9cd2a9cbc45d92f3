// The player's own pictures. On this machine a page shows those in the picture folder, the newest first.
#pragma once

#include "engine/async/Task.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Texture.h"

namespace flumeway {

class PictureGallery : public engine::Component {
    COMPONENT_TYPE(PictureGallery, engine::Component)

public:
    using Picked = std::function<void(const std::string& path)>;  // empty: none was picked

    static bool IsBusy();                 // it is open
    static void GetImage(Picked picked);  // nothing while it is open
    static engine::Ref<engine::Texture> LoadImageAtPath(const std::string& path,
                                                        int longest);  // none where it cannot be read
    static std::string Folder();
    static void SetFolder(std::string folder);  // for tests and scripts: {"gallery": "tests/pictures"}

    void Cancel() { Choose(""); }

private:
    engine::Task<> Fill(engine::CancelToken life);
    void Choose(const std::string& path);

    engine::Ref<engine::SceneObject> pictures, cell, message;
    Picked picked;
};

}  // namespace flumeway
