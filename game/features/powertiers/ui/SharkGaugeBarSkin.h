// The look of the bar with shark upgrades: two tones of purple and gold, and a glow with twinkling dots at the edge of
// the fill. It is made in code, over the tier bar's only segment.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"

namespace flumeway {

class SharkGaugeBarSkin : public engine::Component {
    COMPONENT_TYPE(SharkGaugeBarSkin, engine::Component)

public:
    static SharkGaugeBarSkin& Create(engine::SceneObject& bar, engine::SceneObject& maskArea, engine::Image& track,
                                     engine::Image& fill);
    void SetOn(bool isOn);
    void SetFill(float fill);  // 0 to 1

protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Dot {
        engine::Ref<engine::RawImage> image;
        float alpha = 1;
        float phase = 0;  // radians
    };

    void Build(engine::SceneObject& maskArea);
    void SetEdgeVisible(bool isVisible);
    void FitToThickness();

    engine::Ref<engine::Image> _track;
    engine::Ref<engine::Image> _fill;
    engine::Color _trackColor;  // without the skin, as the next
    engine::Color _fillColor;
    engine::Ref<engine::Image> _trackDark;
    engine::Ref<engine::Image> _fillLight;
    engine::Ref<engine::RectTransform> _glow;
    engine::Ref<engine::RectTransform> _dots;  // below the mask, which cuts them
    std::array<Dot, 12> dots;
    engine::Ref<engine::Texture> _glowTexture;
    engine::Ref<engine::Texture> _dotTexture;
    bool _isOn = false;
    float _thickness = -1;  // that the dots were laid out for
};

// On the message that a tier was reached: fills its two lines.
class PowerTierToastText : public engine::Component {
    COMPONENT_TYPE(PowerTierToastText, engine::Component)

public:
    engine::Ref<engine::Label> nameText;
    engine::Ref<engine::Label> stateText;
    std::string nameKey;
    std::string nameFallback;
    std::string stateKey;
    std::string stateFallback;

protected:
    void OnEnable() override;
};

}  // namespace flumeway
