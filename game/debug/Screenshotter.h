// A tool for making icons: with the S key its camera takes one picture of each figure in the scene alone, on a clear
// background, as Img/CharacterIcons/<name>_icon.png below the folder of stored files.
// A script puts riders into its studio, in place of the game, and takes them: {"icons": ["pip", "dot"]}.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"

namespace flumeway {

class Screenshotter : public engine::Component {
    COMPONENT_TYPE(Screenshotter, engine::Component)

public:
    int width = 512, height = 512;  // pixels
    engine::Ref<engine::Camera> camera;
    engine::Ref<engine::Canvas> canvas;                        // of the guides, hidden while the game runs; may be none
    engine::Ref<engine::RectTransform> left, right, up, down;  // guides at the picture's edges; may be none

    void TakeAll();
    static void AddSteps();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Save(engine::RenderTexture& picture, const std::string& nameOfTarget) const;

    std::vector<engine::Ref<engine::SceneObject>> targets;
};

}  // namespace flumeway
