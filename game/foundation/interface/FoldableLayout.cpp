/*
 * Turns the state of the hinge into a permitted orientation, and the screen, safe area and banner
 * into a column for the canvases. The two components share only the isFoldable flag: the column
 * component stays idle until the orientation component has received a known hinge status. Both
 * poll on unscaled time, so a paused or slowed game does not hold them up. Anchors and scaling are
 * recorded before their first change and later results are computed from those records, so
 * repeated squeezing does not add up.
 */
#include "game/foundation/interface/FoldableLayout.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/interface/Image.h"
#include "engine/scene/Scene.h"
#include "game/sdk/BannerBackground.h"

namespace flumeway {

using namespace engine;

FIELDS(FoldableOrientationController)
FIELDS(FoldableCanvasColumn)

Vector2 FoldableLayout::GetPortraitSize(Vector2 screen) { return {Min(screen.x, screen.y), Max(screen.x, screen.y)}; }

// Uses the same margin on both sides, so the column stays centred even when only one side has an
// inset. On a 2000 x 1000 screen with a safe area at x = 100, 1850 wide and 1000 high, the insets
// are 100 and 50. The width limit of 750 then raises the margin to 625.
Rect FoldableLayout::GetCenteredSafeArea(Vector2 screen, Rect safeArea) {
    float margin = Max(safeArea.x, screen.x - safeArea.x - safeArea.width);
    margin = Max(margin, (screen.x - safeArea.height * MaxColumnWidthToHeight) / 2);
    return {margin, safeArea.y, screen.x - 2 * margin, safeArea.height};
}

Rect FoldableLayout::GetColumn(Vector2 screen, Rect safeArea, float bannerTop) {
    const float banner = Clamp01(bannerTop / screen.y);
    // Upright and square screens keep their full width and height apart from the banner; the safe
    // area plays no part here.
    if (screen.x <= screen.y) return {0, banner, 1, 1 - banner};
    const Rect area = GetCenteredSafeArea(screen, safeArea);
    // The banner and the lower inset overlap at the bottom edge, so the higher of the two counts,
    // not their sum.
    const float bottom = Max(banner, area.y / screen.y), left = area.x / screen.x;
    return {left, bottom, area.Right() / screen.x - left, area.Top() / screen.y - bottom};
}

// Maps shares of the screen to shares of the column. With a column from x = 0.25 and 0.5 wide,
// anchor 0 goes to 0.25, 0.5 stays and 1 goes to 0.75.
FoldableLayout::Anchors FoldableLayout::RemapAnchors(Anchors authored, Rect column) {
    const auto remap = [&](Vector2 anchor) { return Vector2(column.x, column.y) + anchor * column.Size(); };
    return {remap(authored.min), remap(authored.max)};
}
FoldableLayout::Scaling FoldableLayout::GetScaling(Scaling authored, Rect column) {
    if (IsFullScreen(column)) return authored;
    // A higher reference makes up for the lost height: 1920 in a column of 0.8 becomes 2400, of
    // which the column again holds 1920. The minimum height caps this growth at tenfold and avoids
    // division by zero.
    return {{authored.referenceResolution.x, authored.referenceResolution.y / Max(column.height, MinColumnHeight)}, 1};
}

namespace {

Static<bool> isFoldable;

// Gives 0 when no banner is showing, so the column then reaches down as far as the safe area
// allows. The result must be in the unit of the screen's height, by which GetColumn divides it.
float GetBannerTop() {
    const Ref<BannerBackground> banner = Scenes::FindComponent<BannerBackground>();
    if (!banner || !banner->background || !banner->background->Owner().IsActiveInTree()) return 0;
    return banner->background->GetRectTransform().WorldCorners()[1].y;
}
// Canvases under the banner's component are left alone, since the banner is what the column is
// measured from.
bool IsExcluded(const Canvas& canvas) {
    return canvas.Owner().FindAbove<BannerBackground>() ||
           canvas.Owner().Root().Name().find("Tolvex") != std::string::npos;
}

}  // namespace

bool FoldableOrientationController::IsFoldable() { return *isFoldable; }
int FoldableOrientationController::GetHingeStatus() { return FoldableLayout::HingeUnknown; }

void FoldableOrientationController::OnFrame() {
    // Runs ahead of the poll check, so an orientation forced by ApplyHingeStatus is handed back to
    // automatic rotation on the next frame, not at the next poll.
    if (std::exchange(_isForcingOrientation, false)) Screen::SetOrientation(ScreenOrientation::Automatic);
    if (Time::UnscaledNow() < _nextPollTime) return;
    _nextPollTime = Time::UnscaledNow() + double(PollInterval);
    ApplyHingeStatus(GetHingeStatus());
}
void FoldableOrientationController::ApplyHingeStatus(int status) {
    // An unknown status changes nothing, neither the permission nor the foldable flag.
    if (status == FoldableLayout::HingeUnknown) return;
    isFoldable = true;
    const bool wanted = FoldableLayout::ShouldAllowLandscape(status, _isLandscapeAllowed);
    // The exchange stores the new permission while comparing it with the old one; the screen is
    // only touched when it changes.
    if (wanted == std::exchange(_isLandscapeAllowed, wanted)) return;
    Screen::AllowLandscape(wanted);
    // The screen is turned only if its shape disagrees with the permission: 1000 x 2000 with
    // landscape newly allowed is forced to landscape, 2000 x 1000 is left as it is.
    if (!FoldableLayout::ShouldForceRotation(wanted, Screen::Size())) return;
    Screen::SetOrientation(wanted ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait);
    _isForcingOrientation = true;
}

void FoldableCanvasColumn::OnLateFrame() {
    if (!*isFoldable || Time::UnscaledNow() < _nextPollTime) return;
    _nextPollTime = Time::UnscaledNow() + double(PollInterval);
    Apply();
}
void FoldableCanvasColumn::Apply() {
    const Rect column = FoldableLayout::GetColumn(Screen::Size(), Screen::SafeArea(), GetBannerTop());
    const bool hasChanged = column != std::exchange(_lastColumn, column);
    // Entries of destroyed objects are dropped, or the maps would grow with each page that comes
    // and goes.
    std::erase_if(_originalAnchors, [](const auto& one) { return !one.first.IsAlive(); });
    std::erase_if(_originalScaling, [](const auto& one) { return !one.first.IsAlive(); });
    for (const Ref<Canvas>& canvas : Scenes::FindComponents<Canvas>()) {
        if (!canvas->IsRoot() || canvas->Mode() == CanvasMode::World || IsExcluded(*canvas)) continue;
        const Ref<CanvasScaler> scaler = canvas->GetComponent<CanvasScaler>();
        if (scaler && scaler->Mode() == CanvasScaler::ScaleMode::ScreenSize) {
            // try_emplace keeps an existing entry, so the values recorded are those from before
            // the first change. Overwriting them later would scale what is already scaled.
            const auto [own, isNew] = _originalScaling.try_emplace(
                scaler.GetKey(), FoldableLayout::Scaling{scaler->ReferenceResolution(), scaler->Match()});
            if (isNew || hasChanged) {
                const FoldableLayout::Scaling scaling = FoldableLayout::GetScaling(own->second, column);
                scaler->SetReferenceResolution(scaling.referenceResolution);
                scaler->SetMatch(scaling.match);
            }
        }
        // Only direct children are remapped; what lies deeper is laid out relative to them and
        // would otherwise be squeezed twice.
        for (SceneObject* const child : canvas->Owner().Children()) {
            RectTransform* const rect = RectTransform::Of(*child);
            if (!rect) continue;
            const auto [own, isNew] = _originalAnchors.try_emplace(
                Ref(rect).GetKey(), FoldableLayout::Anchors{rect->AnchorMin(), rect->AnchorMax()});
            // Children that appear later are fitted even if the column is unchanged. Known ones
            // are skipped, so anchors set elsewhere last until the column next changes.
            if (!isNew && !hasChanged) continue;
            const FoldableLayout::Anchors anchors = FoldableLayout::RemapAnchors(own->second, column);
            rect->SetAnchors(anchors.min, anchors.max);
        }
    }
}

}  // namespace flumeway
