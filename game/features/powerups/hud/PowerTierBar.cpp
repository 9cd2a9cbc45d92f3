#include "game/features/powerups/hud/PowerTierBar.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/interface/Mask.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/ui/BuiltParts.h"
#include "game/features/powertiers/ui/SharkGaugeBarSkin.h"
#include "game/features/powerups/hud/GaugeSlide.h"
#include "game/sdk/AudioAdPositionBehaviour.h"
#include "game/ui/hud/ProgressBarView.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float TierMarkWidth = 4, TierMilestoneGap = 34, TierMilestoneIconSize = 84;
constexpr float TierGaugeMinShare = 0.6f;  // of the authored length
constexpr float TierGaugeTopMargin = 180;  // below the screen's top
constexpr Color TierMarkColor{1, 1, 1, 0.85f}, TierFillColor{1, 0.85f, 0.1f}, TierTrackColor{0.33f, 0.29f, 0.82f},
    TierIconDimColor{1, 1, 1, 0.4f};

// Where the bar may go, in the space of the gauge's parent.
struct BarRoom {
    Rect screen, container;

    explicit BarRoom(const RectTransform& group) {
        const SceneObject& parent = *group.Owner().Parent();
        screen = In(parent, *RectTransform::Of(group.RootCanvas()->Owner()));
        container = In(parent, *RectTransform::Of(*parent.Parent()));
    }
    static Rect In(const SceneObject& space, const RectTransform& rect) {
        const Vector3 low = space.ToLocal(rect.WorldCorners()[0]), high = space.ToLocal(rect.WorldCorners()[2]);
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
};

}  // namespace

PowerTierBar::Place PowerTierBar::Place::Of(const RectTransform& rect) {
    return {rect.AnchoredPosition(), rect.SizeDelta(), rect.Owner().LocalRotation()};
}

void PowerTierBar::Place::Restore(RectTransform& rect) const {
    rect.SetAnchoredPosition(position);
    rect.SetSizeDelta(size);
}

RectTransform& PowerTierBar::IconBg() const { return *RectTransform::Of(*parts.icon->Owner().Parent()); }
RectTransform& PowerTierBar::FillBg() const { return *RectTransform::Of(*parts.bar->Owner().Parent()); }

void PowerTierBar::Show(const Parts& gauge, PowerTierUnlocks unlocks) {
    parts = gauge;
    EnsureTierVisuals();
    _tierMask->Owner().SetActive(true);
    parts.bar->FillBar()->SetAlpha(0);
    ApplyTierLayout(unlocks);
    if (std::exchange(_isTierShape, true)) return;
    authoredGroup = Place::Of(*parts.group);
    authoredFillBg = Place::Of(FillBg());
    authoredIconBg = Place::Of(IconBg());
    authoredIcon = Place::Of(parts.icon->GetRectTransform());
    authoredRays = Place::Of(*parts.rays);
    authoredLabel = Place::Of(*parts.label);
    FillBg().SetAnchoredPosition(authoredFillBg.position * Vector2(-1, 1));
    FitTierShape(false);
}

void PowerTierBar::Hide() {
    if (!std::exchange(_isTierShape, false)) return;
    _tierMask->Owner().SetActive(false);
    for (const Ref<Image>& milestone : _tierMilestones) milestone->Owner().SetActive(false);
    if (_sharkBarSkin) _sharkBarSkin->SetOn(false);
    parts.bar->FillBar()->SetAlpha(1);
    SetSharkBarFlat(false);
    parts.group->SetSizeDelta(authoredGroup.size);
    authoredFillBg.Restore(FillBg());
    authoredIconBg.Restore(IconBg());
    authoredRays.Restore(*parts.rays);
    authoredLabel.Restore(*parts.label);
    parts.slide->MoveShownPlace(-std::exchange(fit, {}).offset);
}

// Segments.

void PowerTierBar::EnsureTierVisuals() {
    if (_tierMask) return;
    SceneObject& bar = parts.bar->Owner();
    _tierMask = &BuiltParts::NewImage("PowerTierMask", bar, {0, 0}, {1, 1});
    _tierMask->Owner().AddComponent<Mask>().showGraphic = false;
    for (size_t i = 0; i < _tierSegments.size(); ++i) {
        _tierSegments[i] = &BuiltParts::NewImage(Format("PowerTierSegment{0}", i + 1), _tierMask->Owner(), {0, 0},
                                                 {1, 1}, TierTrackColor);
        _tierSegmentFills[i] = &BuiltParts::NewImage(Format("PowerTierSegmentFill{0}", i + 1),
                                                     _tierSegments[i]->Owner(), {0, 0}, {0, 1}, TierFillColor);
    }
    for (size_t i = 0; i < TierMarkCount; ++i) {
        _tierMarks[i] =
            &BuiltParts::NewImage(Format("PowerTierMark{0}", i + 1), _tierMask->Owner(), {0, 0}, {0, 1}, TierMarkColor);
        _tierMarks[i]->GetRectTransform().SetSizeDelta({TierMarkWidth, 0});
        _tierMilestones[i] =
            &BuiltParts::NewImage(Format("PowerTierMilestone{0}", i + 1), bar, {0, 0}, {0, 0}, TierMarkColor);
        _tierMilestones[i]->GetRectTransform().SetPivot({0.5f, 1});
        _tierMilestones[i]->GetRectTransform().SetSizeDelta({TierMarkWidth, TierMilestoneGap});
        Image& icon = BuiltParts::NewImage("Icon", _tierMilestones[i]->Owner(), {0.5f, 0}, {0.5f, 0});
        icon.SetPreserveAspect(true);
        icon.GetRectTransform().SetSizeDelta(Vector2::One() * TierMilestoneIconSize);
        icon.GetRectTransform().SetAnchoredPosition({0, -TierMilestoneIconSize / 2});
        icon.Owner().SetLocalEuler({0, 0, 270});
        _tierMilestoneIcons[i] = &icon;
    }
}

void PowerTierBar::ApplyTierLayout(PowerTierUnlocks unlocks) {
    _tierSegmentBounds = unlocks.GetSegmentBounds();
    const size_t segments = _tierSegmentBounds.size() - 1;
    const auto share = [this](size_t bound) { return float(_tierSegmentBounds[bound]) / PowerTierGauge::MaxTier; };
    for (size_t i = 0; i < _tierSegments.size(); ++i) {
        _tierSegments[i]->Owner().SetActive(i < segments);
        if (i < segments) _tierSegments[i]->GetRectTransform().SetAnchors({share(i), 0}, {share(i + 1), 1});
    }
    for (size_t i = 0; i < TierMarkCount; ++i) {
        const bool isUsed = i + 1 < segments;
        _tierMarks[i]->Owner().SetActive(isUsed);
        _tierMilestones[i]->Owner().SetActive(isUsed);
        if (!isUsed) continue;
        _tierMarks[i]->GetRectTransform().SetAnchors({share(i + 1), 0}, {share(i + 1), 1});
        _tierMilestones[i]->GetRectTransform().SetAnchors({share(i + 1), 0}, {share(i + 1), 0});
        _tierMilestoneIcons[i]->SetSprite(PowerTiersRuntime::Instance()->catalog->GetIcon(
            PowerTierUnlockCards::GetEffect(_tierSegmentBounds[i + 1])));
        _tierMilestoneIcons[i]->SetEnabled(bool(_tierMilestoneIcons[i]->GetSprite()));
    }
    const bool isSharkBar = PowerTiersRuntime::IsSharkUpgradesRace();
    if (isSharkBar && !_sharkBarSkin)
        _sharkBarSkin = &SharkGaugeBarSkin::Create(parts.bar->Owner(), _tierMask->Owner(), *_tierSegments[0],
                                                   *_tierSegmentFills[0]);
    if (_sharkBarSkin) _sharkBarSkin->SetOn(isSharkBar);
}

void PowerTierBar::RefreshTierSegments(float fill) {
    if (!_isTierShape) return;
    _drawnGaugeFill = fill;
    if (_sharkBarSkin) _sharkBarSkin->SetFill(fill);
    const float charge = fill * PowerTierGauge::MaxTier;
    for (size_t i = 0; i + 1 < _tierSegmentBounds.size(); ++i) {
        const float end = float(_tierSegmentBounds[i + 1]);
        _tierSegmentFills[i]->GetRectTransform().SetAnchorMax(
            {InverseLerp(float(_tierSegmentBounds[i]), end, charge), 1});
        if (i < TierMarkCount) _tierMilestoneIcons[i]->SetColor(charge >= end ? Color::White() : TierIconDimColor);
    }
}

// The shape.

void PowerTierBar::FitTierShape(bool isStickerLit) {
    constexpr float SharkStickerChargingBrightness = 0.45f, Tolerance = 0.5f;
    if (!_isTierShape) return;
    SetSharkBarFlat(PowerTiersRuntime::IsSharkUpgradesRace());
    if (_isSharkBarFlat) {
        const float brightness = isStickerLit ? 1 : SharkStickerChargingBrightness;
        parts.icon->SetSprite(PowerTiersRuntime::Instance()->CurrentSharkSticker());
        parts.icon->SetColor({brightness, brightness, brightness, 1});
    }

    if (!_isSharkBarFlat && !HasRoomChanged() && fit.length >= 0) return;  // the flat bar also watches an advertisement
    const Fit wanted = _isSharkBarFlat ? GetSharkBarLayout() : GetTierGaugeLength();
    if (fit.length >= 0 && Abs(wanted.length - fit.length) <= Tolerance &&
        Distance(wanted.offset, fit.offset) < Tolerance)
        return;
    const float growth = wanted.length - authoredGroup.size.x;
    const auto mirror = [=](RectTransform& rect, const Place& authored, bool stretches) {
        rect.SetAnchoredPosition({growth / 2 - authored.position.x, authored.position.y});
        if (stretches) rect.SetSizeDelta(authored.size - Vector2(growth, 0));
    };
    parts.group->SetSizeDelta({wanted.length, authoredGroup.size.y});
    mirror(IconBg(), authoredIconBg, true);
    mirror(*parts.rays, authoredRays, true);
    mirror(*parts.label, authoredLabel, false);
    parts.slide->MoveShownPlace(wanted.offset - std::exchange(fit, wanted).offset);
}

bool PowerTierBar::HasRoomChanged() {
    const SceneObject& space = *parts.group->Owner().Parent();
    const Room now{space.World(), RectTransform::Of(*space.Parent())->Size(), Screen::Size()};
    return std::exchange(fittedRoom, now) != now;
}

void PowerTierBar::SetSharkBarFlat(bool isFlat) {
    constexpr float SharkBarThinning = 20, SharkStickerGrow = 60;
    if (std::exchange(_isSharkBarFlat, isFlat) == isFlat) return;
    fit.length = -1;
    parts.group->Owner().SetLocalRotation(isFlat ? Quaternion() : authoredGroup.rotation);
    IconBg().Owner().SetLocalRotation(isFlat ? Quaternion() : authoredIconBg.rotation);
    FillBg().SetSizeDelta(authoredFillBg.size - Vector2(0, isFlat ? SharkBarThinning : 0));
    parts.icon->GetRectTransform().SetSizeDelta(authoredIcon.size + Vector2::One() * (isFlat ? SharkStickerGrow : 0));
    parts.icon->SetColor(Color::White());
    IconBg().GetComponent<Graphic>()->SetEnabled(!isFlat && parts.icon->IsEnabled());
}

Vector2 PowerTierBar::AuthoredRootPlace() const {
    return parts.group->Owner().LocalPosition().XY() - parts.slide->Displacement() - fit.offset;
}

PowerTierBar::Fit PowerTierBar::GetTierGaugeLength() const {
    constexpr float TierGaugeMaxLength = 1156, TierGaugeBottomBelowTop = 1407, TierGaugeBottomMargin = 250;
    const BarRoom room(*parts.group);
    const float authored = authoredGroup.size.x, pivot = parts.group->Pivot().x;
    const float foot = AuthoredRootPlace().y - authored * pivot;  // it never moves up
    const float top = Min(room.screen.Top() - TierGaugeTopMargin, room.container.Top());
    const float bottom =
        Min(foot, Max(room.container.Top() - TierGaugeBottomBelowTop, room.container.y + TierGaugeBottomMargin));
    const float length = Clamp(top - bottom, TierGaugeMinShare * authored, TierGaugeMaxLength);
    return {length, {0, bottom - foot + pivot * (length - authored)}};
}

PowerTierBar::Fit PowerTierBar::GetSharkBarLayout() {
    constexpr float SharkBarSafeMargin = 20, SharkBarSideMargin = 24, SharkBarMaxLength = 980, SharkBarSlotGap = 20;
    const BarRoom room(*parts.group);
    const SceneObject& space = *parts.group->Owner().Parent();
    const float centre = room.container.Center().x, height = authoredGroup.size.y;
    const float length = Clamp(room.container.width - 2 * SharkBarSideMargin, TierGaugeMinShare * authoredGroup.size.x,
                               SharkBarMaxLength);
    float top = Min(room.screen.Top() - TierGaugeTopMargin, room.container.Top() - SharkBarSafeMargin);
    if (const Ref<RectTransform> advertisement = GetAudioAdSlot()) {
        const Rect slot = BarRoom::In(space, *advertisement);
        if (centre + length / 2 > slot.x - SharkBarSideMargin && top > slot.y) top = slot.y - SharkBarSlotGap;
    }
    _sharkBarBottomWorldY = space.ToWorld({centre, top - height, 0}).y;
    const Vector2 toPivot = Vector2(length, height) * (parts.group->Pivot() - Vector2(0.5f, 0.5f));
    return {length, Vector2(centre, top - height / 2) + toPivot - AuthoredRootPlace()};
}

Ref<RectTransform> PowerTierBar::GetAudioAdSlot() {
    constexpr double AudioAdSlotLookupSeconds = 1;
    if (_audioAdSlot || Time::UnscaledNow() < _nextAudioAdSlotLookup) return _audioAdSlot;
    _nextAudioAdSlotLookup = Time::UnscaledNow() + AudioAdSlotLookupSeconds;
    if (const auto slot = parts.group->Owner().Parent()->FindAbove<Canvas>()->FindBelow<AudioAdPositionBehaviour>(true))
        _audioAdSlot = RectTransform::Of(slot->Owner());
    return _audioAdSlot;
}

bool PowerTierBar::TryGetSharkBarBottom(float& worldY) const {
    worldY = _sharkBarBottomWorldY;
    return _isSharkBarFlat && fit.length >= 0 && PowerTiersRuntime::IsSharkUpgradesRace();
}

}  // namespace flumeway
