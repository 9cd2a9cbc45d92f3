// Tells of presses and drags while a race may be steered: once a frame, before its physics steps. Deltas are pixels
// since the last frame; zero for down and up.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class TouchManager : public SingletonMB<TouchManager> {
    COMPONENT_TYPE(TouchManager, SingletonMB<TouchManager>)

public:
    engine::Event<engine::Vector2> OnTouchDown, OnTouchDrag, OnTouchUp;
    bool TouchActive = false;  // the race flow allows it
    bool isInputEnabled = true;

protected:
    void OnCreate() override;

private:
    void Read();
    engine::Vector2 lastPosition;
};

}  // namespace flumeway
