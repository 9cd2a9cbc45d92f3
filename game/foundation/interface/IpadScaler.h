// Measures and helpers for laying the interface out on tablets. It
// gathers what is marked for that; none of it is moved.
#pragma once

#include "engine/interface/RectTransform.h"

namespace flumeway {

class RectToScale : public engine::Component {  // the mark
    COMPONENT_TYPE(RectToScale, engine::Component)
};

class IpadScaler : public engine::Component {
    COMPONENT_TYPE(IpadScaler, engine::Component)

public:
    static constexpr float IpadScreenK = 1;  // on the sensitivity of the steering

    std::vector<engine::Ref<RectToScale>> m_RectsToScale;  // all three from its second frame on
    engine::Vector3 scaleForIpad;
    engine::Vector2 transformForIpad;

    // The distance of one side from its anchor, inwards.
    static void SetLeft(engine::RectTransform& rect, float x) { rect.SetOffsetMin({x, rect.OffsetMin().y}); }
    static void SetRight(engine::RectTransform& rect, float x) { rect.SetOffsetMax({-x, rect.OffsetMax().y}); }
    static void SetTop(engine::RectTransform& rect, float y) { rect.SetOffsetMax({rect.OffsetMax().x, -y}); }
    static void SetBottom(engine::RectTransform& rect, float y) { rect.SetOffsetMin({rect.OffsetMin().x, y}); }

protected:
    void OnStart() override { StartRoutine(Gather()); }

private:
    engine::Routine Gather();
};

}  // namespace flumeway
