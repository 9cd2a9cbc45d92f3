// Stands for the phone's rating dialog, its toasts and the store's sheet for reviews.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace flumeway {

struct LocalRating {
    static void Add();
};

class SimulatedRatingDialog : public engine::Component {
    COMPONENT_TYPE(SimulatedRatingDialog, engine::Component)

public:
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> message;
    engine::Ref<engine::SceneObject> stars;  // its children are buttons, each with a child that is lit
    engine::Ref<engine::Button> submit;      // once a star is chosen
    engine::Ref<engine::Button> later;

protected:
    void OnCreate() override;

private:
    void Choose(int count);
    void Answer(const char* method, const std::string& text);
    int rating = 0;
};

}  // namespace flumeway
