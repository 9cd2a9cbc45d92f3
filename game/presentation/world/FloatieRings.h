// Rings that spread on the water round a swimming ring at rest. Materials draw them from shared shader values.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MainMenuPreviewManager;

class FloatieRings : public engine::Component {
    COMPONENT_TYPE(FloatieRings, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr float MinRadius = 0.001f;
    static constexpr float MovingSpeed = 2;  // metres a second: from there it makes no rings
    static constexpr float FadeSpeed = 3;
    static constexpr const char* KeywordName = "_FLOATIE_RINGS";

    Object target;
    bool autoTargetFloatie = true;                       // of the menu's preview
    engine::Ref<MainMenuPreviewManager> previewManager;  // none: among the parents
    bool radiusFromTarget = true;
    float radius = 1;  // metres, where the target has none
    float radiusScale = 0.4f;
    int ringCount = 3;
    float frequency = 0.2f;  // rounds a second
    // In radii.
    float travel = 1.52f, width = 0.323f, startDistance = 1.05f, noiseScale = 2.78f, noiseDistortion = 0.16f;
    float fadeIn = 0.5f;  // share of the way
    float delay = 0.65f;  // seconds at rest before the first
    engine::Color color = engine::Color::White();
    float opacity = 1, threshold = 0.538f, softness = 0.005f, noiseBreakup = 1, noiseScroll = 1.75f;

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override { Stop(); }

private:
    void Follow(engine::Vector2 at);
    void Send(engine::Vector2 at) const;
    float MeasureRadius() const;
    void Stop();

    bool m_active = false;
    Object m_trackedTarget;
    float m_measuredRadius = 0, m_stillTime = 0, m_intensity = 0;
    engine::Vector2 m_lastPosition;
};

}  // namespace flumeway
