// A short text that rises and fades. One that still shows begins anew.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Label.h"

namespace flumeway {

class RisingToast : public engine::Component {
    COMPONENT_TYPE(RisingToast, engine::Component)

public:
    engine::Ref<engine::Label> text;
    float rise = 150;

    void Show(std::string message);  // from where its template has it
    // From a place in the world, but not beyond the sides of a parent that is wider.
    void ShowAt(engine::Vector3 place, std::string message, std::function<void()> onGone = nullptr);
    void Hide() { motion.Complete(); }
    bool IsShown() const { return motion.IsActive(); }

protected:
    void OnDisable() override { Hide(); }

private:
    void Rise(engine::Vector2 from, std::function<void()> onGone);

    engine::TweenHandle motion;
    std::optional<engine::Vector2> rest;
};

}  // namespace flumeway
