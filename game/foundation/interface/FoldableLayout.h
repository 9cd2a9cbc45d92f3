// Foldable phones: opened, the game may lie on its side, and every page of the interface is squeezed into a column in
// the middle, above the advertisement banner.
#pragma once

#include "engine/interface/Canvas.h"

#include <map>

namespace flumeway {

// The arithmetic. A column is a rectangle in shares of the screen, from the lower left; (0, 0, 1, 1) is all of it.
struct FoldableLayout {
    static constexpr int HingeUnknown = 0, HingeClosed = 1, HingePartiallyOpen = 2, HingeFullyOpen = 3;
    static constexpr float MaxColumnWidthToHeight = 0.75f, MinColumnHeight = 0.1f;

    struct Scaling {
        engine::Vector2 referenceResolution;
        float match = 0;
        bool operator==(const Scaling&) const = default;
    };
    struct Anchors {
        engine::Vector2 min, max;
    };

    static bool IsHingeOpen(int status) { return status == HingePartiallyOpen || status == HingeFullyOpen; }
    static bool ShouldAllowLandscape(int status, bool allowedNow) {
        return IsHingeOpen(status) || (status != HingeClosed && allowedNow);
    }
    static bool ShouldForceRotation(bool landscapeAllowed, engine::Vector2 screen) {
        return (screen.x > screen.y) != landscapeAllowed;
    }
    static engine::Vector2 GetPortraitSize(engine::Vector2 screen);
    static engine::Rect GetCenteredSafeArea(engine::Vector2 screen, engine::Rect safeArea);
    static engine::Rect GetColumn(engine::Vector2 screen, engine::Rect safeArea, float bannerTop);
    static Anchors RemapAnchors(Anchors authored, engine::Rect column);
    static Scaling GetScaling(Scaling authored, engine::Rect column);
    static bool IsFullScreen(engine::Rect column) { return column == engine::Rect{0, 0, 1, 1}; }
};

// Watches the hinge and lets the game lie on its side while it is open.
class FoldableOrientationController : public engine::Component {
    COMPONENT_TYPE(FoldableOrientationController, engine::Component)

public:
    static constexpr float PollInterval = 0.25f;  // unscaled seconds
    static bool IsFoldable();                     // from the first time that the hinge was known
    static int GetHingeStatus();                  // unknown: no device here tells
    void ApplyHingeStatus(int status);

protected:
    void OnFrame() override;

private:
    double _nextPollTime = 0;
    bool _isLandscapeAllowed = false, _isForcingOrientation = false;
};

// Squeezes the canvases of foldable devices, always from what was authored.
class FoldableCanvasColumn : public engine::Component {
    COMPONENT_TYPE(FoldableCanvasColumn, engine::Component)

public:
    static constexpr float PollInterval = 0.2f;
    void Apply();

protected:
    void OnLateFrame() override;

private:
    double _nextPollTime = 0;
    engine::Rect _lastColumn;
    std::map<engine::Ref<engine::RectTransform>::Key, FoldableLayout::Anchors> _originalAnchors;
    std::map<engine::Ref<engine::CanvasScaler>::Key, FoldableLayout::Scaling> _originalScaling;
};

}  // namespace flumeway
