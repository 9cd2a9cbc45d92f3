// Announces the shark: its icon leaps out of the bar, swells before rays and sparkles above a caption, and flies back.
// It also carries the message of the shark's tutorial. It is made once, in code, and takes no touches.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class SharkModeIntroView : public engine::Component {
    COMPONENT_TYPE(SharkModeIntroView, engine::Component)

public:
    static constexpr int SortingOrder = 30002;  // above a dim and what is lifted out of it

    struct Look {
        engine::Ref<engine::Sprite> rays;
        engine::Ref<engine::Sprite> sparkle;
        engine::Ref<engine::Label> text;  // whose font, style and colour its own texts take
    };
    struct Show {
        engine::Ref<engine::RectTransform> from;  // where the icon is at home; none: the middle
        engine::Ref<engine::Sprite> icon;
        std::string text;
        std::string subText;  // a second line; may be empty
        float seconds = 1;    // of game time
        std::optional<engine::Color> textColor;
        engine::Ref<engine::RectTransform> at;  // none: the middle
        float scale = 1;
    };

    static SharkModeIntroView& Create(engine::Canvas& screen, const Look& look);
    void Play(const Show& show, std::function<void()> onIconHome);  // which comes once, however it ends
    void Finish();
    bool IsPlaying() const { return bool(_onIconHome); }
    void ShowMessage(std::string title, std::string text);
    void HideMessage();

protected:
    void OnFrame() override;

private:
    static constexpr size_t SparkleCount = 12;

    void Build(const Look& look);
    void Burst(engine::Vector2 centre, float delay, float scale);
    engine::Vector2 CentreOf(engine::Ref<engine::RectTransform> rect) const;

    engine::Ref<engine::Image> _rays;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Label> _textLabel;
    engine::Ref<engine::Label> _subTextLabel;
    engine::Color _textColor;
    std::array<engine::Ref<engine::Image>, SparkleCount> _sparkles;
    engine::Ref<engine::SceneObject> _message;
    engine::Ref<engine::Label> _messageTitle;
    engine::Ref<engine::Label> _messageText;
    MotionGroup _motions;
    engine::TweenHandle _messageHandle;
    std::function<void()> _onIconHome;
};

}  // namespace flumeway
