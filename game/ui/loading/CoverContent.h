// What stands on the loading cover: it pops up when the water has nearly closed, and goes before it opens. The game's
// time doesn't matter to it.
#pragma once

#include "engine/interface/Canvas.h"

namespace flumeway {

class CircularTransition;

class CoverContent : public engine::Component {
    COMPONENT_TYPE(CoverContent, engine::Component)

public:
    engine::Ref<CircularTransition> wipe;
    engine::Ref<engine::SceneObject> ring;  // turns and bobs
    float shownBelow = 0.2f;                // the wipe's value

protected:
    void OnEnable() override { Show(); }
    void OnLateFrame() override { Show(); }

private:
    void Show();
};

}  // namespace flumeway
