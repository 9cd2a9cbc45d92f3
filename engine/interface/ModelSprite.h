// A picture of a model, for cards and portraits, drawn by the game itself when it is first shown. Until then,
// and without a window, it is clear. As a file:
//
//     {"type": "ModelSprite", "model": "models/rider_pip", "clips": "models/rider_clips", "clip": "StandCheer"}
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/Model.h"
#include "engine/picture/Sprite.h"

namespace engine {

class ModelSprite final : public Sprite {
    OBJECT_TYPE(ModelSprite, Sprite)

public:
    Ref<SceneObject> model;
    Ref<ClipSet> clips;
    std::string clip;  // its pose, at that time in seconds
    float time = 0;
    float turn = 0, pitch = 0;  // degrees: of the model, and of the view from above
    std::string focus;          // an object of the model in the middle; none: all of it fills the picture
    Vector2 shift;              // of the view, metres
    float height = 0;           // metres in view; 0: as much as the model needs
    float lowest = -1000;       // metres: what of a model without bones hangs lower is left out
    int pixelWidth = 256, pixelHeight = 288;
    int outline = 0;  // pixels of a line around the figure
    Color outlineColor = Color::Black();

    void Need() override;
    static void DrawNext();  // one picture a frame, before the interface is drawn
    static int Waiting();

protected:
    void OnLoaded() override;

private:
    void Draw();
    bool isWanted = false;
    std::unique_ptr<Texture> drawn;
};

}  // namespace engine
