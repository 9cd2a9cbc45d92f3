/*
 * Draws the level as a share of MaxLevel and places the marks of the tiers on the same scale, so
 * both agree at any width. The bar holds references to its owner's fill and progress, which must
 * outlive it. Marks are built when first shown and only adjusted afterwards.
 */
#include "game/features/powertiers/ui/PowerLevelBar.h"

#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/ui/BuiltParts.h"

namespace flumeway {

using namespace engine;

void PowerLevelBar::ShowLevel(int level) {
    constexpr float ProgressTextGap = 14, ProgressTextWidth = 260, ProgressTextInsideFrom = 0.8f;
    const float share = float(level) / PowerLevelProgress::MaxLevel;
    // From 0.8 on, the number moves inside the fill, its right edge 14 before the end; below that
    // its left edge is 14 past it.
    const bool isInside = share >= ProgressTextInsideFrom;
    fill->SetFillAmount(share);
    progress->SetText(Format("{0}/{1}", level, PowerLevelProgress::MaxLevel));
    progress->SetAlignment(isInside ? Alignment::Right : Alignment::Left);
    RectTransform& text = progress->GetRectTransform();
    // Both anchors lie on the fill's end, so the text follows it without measuring the bar.
    text.SetAnchors({share, 0}, {share, 1});
    text.SetSizeDelta({ProgressTextWidth, 0});
    text.SetPivot({isInside ? 1.0f : 0.0f, 0.5f});
    text.SetAnchoredPosition({isInside ? -ProgressTextGap : ProgressTextGap, 0});
}

void PowerLevelBar::ShowMarker(int tier, int level, bool isUnlocked) {
    constexpr float MarkerLineShare = 0.3f, MarkerIconShare = 1.15f, MarkerLineWidth = 4;
    constexpr Color MarkerLockedColor{1, 1, 1, 0.4f};
    // Tiers count from 1; at() throws for 0 or 3.
    Marker& marker = markers.at(size_t(tier) - 1);
    if (!marker.line) Build(marker, tier);
    const float height = RectTransform::Of(*fill->Owner().Parent())->Height();
    const Vector2 anchor{float(level) / PowerLevelProgress::MaxLevel, 1};
    // A level off the scale hides the line, and with it the icon, its child.
    marker.line->Owner().SetActive(level >= 1 && level <= PowerLevelProgress::MaxLevel);
    marker.line->GetRectTransform().SetAnchors(anchor, anchor);
    // On a track 40 high the line is 12 high and the icon 46.
    marker.line->GetRectTransform().SetSizeDelta({MarkerLineWidth, height * MarkerLineShare});
    marker.icon->GetRectTransform().SetSizeDelta(Vector2::One() * (height * MarkerIconShare));
    marker.icon->SetColor(isUnlocked ? Color::White() : MarkerLockedColor);
}

void PowerLevelBar::Build(Marker& marker, int tier) {
    constexpr Color MarkerLineColor{1, 1, 1, 0.9f};
    SceneObject& frame = *fill->Owner().Parent()->Parent();
    marker.line = &BuiltParts::NewImage(Format("UnlockMarker{0}", tier - 1), frame, {}, {}, MarkerLineColor);
    // Pivots at the bottom let the line rise from the frame's top edge and the icon stand on the
    // line's end, whatever their sizes.
    marker.line->GetRectTransform().SetPivot({0.5f, 0});
    marker.icon = &BuiltParts::NewImage("Icon", marker.line->Owner(), {0.5f, 1}, {0.5f, 1});
    marker.icon->GetRectTransform().SetPivot({0.5f, 0});
    marker.icon->SetPreserveAspect(true);
    marker.icon->SetSprite(PowerTiersRuntime::Instance()->catalog->GetIcon(PowerTierUnlockCards::GetEffect(tier)));
}

}  // namespace flumeway
