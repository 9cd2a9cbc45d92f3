// Makes the bar of the power tiers out of the plain gauge: a segment for each tier, with marks and milestones between.
// It stands upright at the side, as long as there is room; with shark upgrades it lies across the top.
//
// The gauge is authored as a bar along its own x that is turned upright, with the icon at its foot. The bar's backing,
// the icon's backing and the rays stretch with its length. As a tier bar, all of that is mirrored.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/RectTransform.h"
#include "game/features/powertiers/PowerTierUnlocks.h"

namespace flumeway {

class GaugeSlide;
class ProgressBarView;
class SharkGaugeBarSkin;

class PowerTierBar {
public:
    struct Parts {
        engine::Ref<engine::RectTransform> group;  // the gauge's root
        engine::Ref<ProgressBarView> bar;
        engine::Ref<engine::Image> icon;
        engine::Ref<engine::RectTransform> rays;
        engine::Ref<engine::RectTransform> label;
        GaugeSlide* slide = nullptr;
    };

    void Show(const Parts& gauge, PowerTierUnlocks unlocks);
    void Hide();                           // it is the plain gauge again
    void FitTierShape(bool isStickerLit);  // each frame
    void RefreshTierSegments(float fill);  // 0 to 1
    float DrawnFill() const { return _drawnGaugeFill; }
    bool IsSharkSticker() const { return _isSharkBarFlat; }  // it stands in place of the icon and its backing
    bool TryGetSharkBarBottom(float& worldY) const;

private:
    static constexpr size_t TierMarkCount = 2;
    struct Place {
        engine::Vector2 position;
        engine::Vector2 size;
        engine::Quaternion rotation;
        static Place Of(const engine::RectTransform& rect);
        void Restore(engine::RectTransform& rect) const;
    };
    struct Fit {
        float length = -1;       // -1: not fitted
        engine::Vector2 offset;  // of the root, from its authored place
    };
    struct Room {  // all that the upright bar's fit depends on
        engine::Matrix4 space;
        engine::Vector2 container;
        engine::Vector2 screen;
        bool operator==(const Room&) const = default;
    };

    bool HasRoomChanged();  // since it was last asked
    void EnsureTierVisuals();
    void ApplyTierLayout(PowerTierUnlocks unlocks);
    void SetSharkBarFlat(bool isFlat);
    Fit GetTierGaugeLength() const;
    Fit GetSharkBarLayout();
    engine::Vector2 AuthoredRootPlace() const;
    engine::Ref<engine::RectTransform> GetAudioAdSlot();
    engine::RectTransform& IconBg() const;
    engine::RectTransform& FillBg() const;

    Parts parts;
    engine::Ref<engine::Image> _tierMask;
    std::array<engine::Ref<engine::Image>, TierMarkCount + 1> _tierSegments;
    std::array<engine::Ref<engine::Image>, TierMarkCount + 1> _tierSegmentFills;
    std::array<engine::Ref<engine::Image>, TierMarkCount> _tierMarks;
    std::array<engine::Ref<engine::Image>, TierMarkCount> _tierMilestones;
    std::array<engine::Ref<engine::Image>, TierMarkCount> _tierMilestoneIcons;
    engine::Ref<SharkGaugeBarSkin> _sharkBarSkin;
    std::vector<int> _tierSegmentBounds;
    float _drawnGaugeFill = 0;

    bool _isTierShape = false;
    bool _isSharkBarFlat = false;
    Place authoredGroup, authoredFillBg, authoredIconBg, authoredIcon, authoredRays, authoredLabel;
    Fit fit;
    Room fittedRoom;
    float _sharkBarBottomWorldY = 0;
    engine::Ref<engine::RectTransform> _audioAdSlot;
    double _nextAudioAdSlotLookup = 0;  // unscaled seconds
};

}  // namespace flumeway
