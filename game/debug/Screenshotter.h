// A tool for making icons: with the S key its camera takes one picture of each target alone, on a clear background.
#pragma once

#include "engine/picture/Camera.h"

namespace flumeway {

class Screenshotter : public engine::Component {
    COMPONENT_TYPE(Screenshotter, engine::Component)

public:
    int width = 512, height = 512;  // pixels
    engine::Ref<engine::Camera> camera;
    std::vector<engine::Ref<engine::SceneObject>> targets;

    void TakeAll();  // as Img/CharacterIcons/<name>_icon.png below the folder of stored files

protected:
    void OnFrame() override;
};

}  // namespace flumeway
