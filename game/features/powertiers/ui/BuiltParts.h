// Pieces of the interface that the powers' views make in code.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/RectTransform.h"

namespace flumeway {

struct BuiltParts {
    static constexpr int DimSortingOrder = 30000;  // above every screen; what is lifted out of it has one more

    // Between these anchors of its parent, without a size of its own.
    static engine::RectTransform& NewRect(std::string name, engine::SceneObject& parent,
                                          engine::Vector2 anchorMin = {0.5f, 0.5f},
                                          engine::Vector2 anchorMax = {0.5f, 0.5f});
    static engine::Image& NewImage(std::string name, engine::SceneObject& parent, engine::Vector2 anchorMin,
                                   engine::Vector2 anchorMax, engine::Color color = engine::Color::White());
    static engine::CanvasGroup& NewLayer(std::string name, engine::SceneObject& parent,
                                         int sortingOrder);  // covers its parent
    static engine::CanvasGroup& NewDim(std::string name, engine::SceneObject& parent,
                                       engine::Color color);   // swallows touches; inactive and clear
    static engine::Canvas& Lift(engine::SceneObject& object);  // above the dims, until its canvas stops overriding
};

}  // namespace flumeway
