/*
 * Fills and moves a single power card, and lays out learned cards in a grid of scaled copies. A
 * card on offer gets Show and then ShowPrice, which relies on the currency that Show kept; a
 * learned one gets ShowAsLearned instead of a price. Each motion starts from the resting state
 * that ResetMotion restores, so one may interrupt another. The grid keeps the cards it has made
 * and has its caller fill those in use.
 */
#include "game/features/powertiers/ui/PowerCardView.h"

#include "engine/interface/Mask.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/BuiltParts.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerCardView, body, bodyGroup, titleBand, rarityTag, rarityText, titleText, descriptionText, icon, pricePop,
       priceButton, buyFace, buyText, costText, currencyIcon, rvFace, rvText, freeFace, freeText, priceButtonSprites,
       priceIconSprites, freeButtonSprite)

void PowerCardView::Show(const PowerCard& card, const PowerCardFace& face) {
    cardId = card.id;
    currency = card.currency;
    Owner().SetActive(true);
    body->SetColor(face.color);
    // Both shades derive from the card's colour: a channel of 0.4 becomes 0.61 on the band and 0.3
    // on the tag.
    titleBand->SetColor(Lerp(face.color, Color::White(), 0.35f));
    rarityTag->SetColor(Lerp(face.color, Color::Black(), 0.25f));
    rarityText->SetText(face.tag);
    titleText->SetText(face.title);
    descriptionText->SetText(face.description);
    icon->SetSprite(face.icon);
    icon->SetEnabled(bool(face.icon));
}

// Exactly one of the three faces is on, and being free outweighs the currency. The label goes to
// the text of that face.
void PowerCardView::ShowPrice(std::string label, bool isFree, bool isGreyed) {
    constexpr Color GreyedColor{0.55f, 0.55f, 0.55f};
    const bool costsVideos = currency == PowerCardCurrency::Rv;
    buyFace->SetActive(!isFree && !costsVideos);
    rvFace->SetActive(!isFree && costsVideos);
    freeFace->SetActive(isFree);
    Image& button = *priceButton->GetComponent<Image>();
    // The sprite lists need an entry for each currency used, since at() throws beyond their end.
    // The icon is looked up even for a free card.
    button.SetSprite(isFree ? freeButtonSprite : priceButtonSprites.at(size_t(currency)));
    button.SetColor(isGreyed ? GreyedColor : Color::White());
    buyText->SetText(PowerTiersText::Localize(PowerTiersText::BuyKey, PowerTiersText::BuyFallback));
    currencyIcon->SetSprite(priceIconSprites.at(size_t(currency)));
    (isFree ? freeText : costsVideos ? rvText : costText)->SetText(std::move(label));
}

void PowerCardView::ShowAsLearned(std::string levelText) {
    constexpr Color LevelTagColor{0.3f, 0.36f, 0.78f};
    ResetMotion();
    pricePop->SetActive(false);
    if (!levelTag) {
        // Made once, then only given new text. The copy brings along the label that is filled
        // below. Its negative anchors place it under the card, from 4% to 20% of the card's height
        // beneath the edge.
        levelTag = &CopyOf(*rarityTag, &Owner());
        levelTag->GetRectTransform().Stretch();
        levelTag->GetRectTransform().SetAnchors({0.15f, -0.2f}, {0.85f, -0.04f});
    }
    levelTag->SetColor(LevelTagColor);
    levelTag->FindBelow<Label>(true)->SetText(std::move(levelText));
}

void PowerCardView::Hide() {
    cardId.clear();
    Owner().SetActive(false);
}

// Motions.

void PowerCardView::ResetMotion() {
    // First, or a running motion could overwrite the values set next.
    motions.Kill();
    bodyGroup->alpha = 1;
    body->GetRectTransform().SetAnchoredPosition({});
    body->Owner().SetLocalScale(Vector3::One());
    pricePop->SetLocalScale(Vector3::One());
}

// The card stays active, only unseen. PlayAppear uses this too, so nothing shows during its delay.
void PowerCardView::HideUntilAppear() {
    ResetMotion();
    bodyGroup->alpha = 0;
    pricePop->SetLocalScale({});
}

void PowerCardView::PlayAppear(float delay) {
    constexpr float SlideSeconds = 0.3f, SlideDistance = 80, PricePopDelay = 0.18f;
    HideUntilAppear();
    Play(PartMotions::Fade(bodyGroup, 0, 1, SlideSeconds), Ease::OutCubic, delay);
    Play(PartMotions::Move(&body->GetRectTransform(), {0, -SlideDistance}, {}, SlideSeconds), Ease::OutCubic, delay);
    // Starts 0.18 seconds after the slide and takes the remaining 0.25, so the whole ends at
    // AppearSeconds after the delay.
    Play(PartMotions::Scale(pricePop, 0, 1, AppearSeconds - PricePopDelay), Ease::OutBack, delay + PricePopDelay);
}

// The card ends up clear but still active and with its id; Hide is a separate call.
void PowerCardView::PlayPicked() {
    constexpr float PickScale = 1.2f;
    ResetMotion();
    Play(PartMotions::Fade(bodyGroup, 1, 0, PickSeconds), Ease::InQuad);
    Play(PartMotions::Scale(&body->Owner(), 1, PickScale, PickSeconds), Ease::OutCubic);
}

void PowerCardView::PlayDismissed() {
    constexpr float DismissSeconds = 0.2f, DismissDistance = 40;
    ResetMotion();
    Play(PartMotions::Fade(bodyGroup, 1, 0, DismissSeconds), Ease::InCubic);
    Play(PartMotions::Move(&body->GetRectTransform(), {}, {0, -DismissDistance}, DismissSeconds), Ease::InCubic);
}

// The grid.

LearnedPowersGrid::LearnedPowersGrid(const RectTransform& area, const PowerCardView& model)
    : model(&model),
      page(RectTransform::Of(*area.Owner().Parent())),
      pageMin(page->OffsetMin()),
      pageMax(page->OffsetMax()) {
    // The clear image takes touches, so a drag can also begin between the cards. Anchors, offsets
    // and sibling index are those of the area it replaces.
    Image& window =
        BuiltParts::NewImage("LearnedGrid", *area.Owner().Parent(), area.AnchorMin(), area.AnchorMax(), Color::Clear());
    window.SetRaycastTarget(true);
    window.Owner().SetSiblingIndex(area.Owner().SiblingIndex());
    window.GetRectTransform().SetOffsetMin(area.OffsetMin());
    window.GetRectTransform().SetOffsetMax(area.OffsetMax());
    window.Owner().AddComponent<RectMask>();
    RectTransform& content = BuiltParts::NewRect("Content", window.Owner(), {0, 1}, {1, 1});
    // Hung from its top edge, the content grows downwards as rows are added.
    content.SetPivot({0.5f, 1});
    grid = &content.Owner().AddComponent<GridLayoutGroup>();
    grid->SetChildAlignment(Alignment::Top);
    content.Owner().AddComponent<SizeFitter>().vertical = SizeFitter::Fit::Preferred;
    scroll = &window.Owner().AddComponent<ScrollView>();
    scroll->content = &content;
}

void LearnedPowersGrid::Show(size_t count, const std::function<void(PowerCardView&, size_t)>& fill) {
    constexpr int Columns = 3, Spacing = 24, Margin = 12;
    constexpr float TagRoom = 0.26f;  // of a card's height, for its level
    scroll->Owner().SetActive(count > 0);
    const Vector2 card = RectTransform::Of(model->Owner())->Size();
    // What margins and gaps leave is shared by the columns. A viewport 744 wide leaves 672, so 224
    // for each; a card 320 wide is scaled by 0.7. If it is 400 high, the gap becomes 73 + 24 = 97.
    const float scale = (scroll->Viewport().Width() - 2 * Margin - (Columns - 1) * Spacing) / Columns / card.x;
    const int gap = int(Round(card.y * scale * TagRoom)) + Spacing;  // so that it is seen whose level it is
    grid->SetColumns(Columns);
    grid->SetCellSize(card * scale);
    grid->SetSpacing({Spacing, float(gap)});
    grid->SetPadding({Margin, Margin, 2 * Margin, gap});

    // Each in a cell of its own, in which it shrinks as a whole.
    while (views.size() < count) {
        PowerCardView& view = CopyOf(*model, &BuiltParts::NewRect("Cell", grid->Owner()).Owner());
        RectTransform& rect = *RectTransform::Of(view.Owner());
        rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        rect.SetAnchoredPosition({});
        // The full size of the model, as the scale below does the shrinking.
        rect.SetSizeDelta(card);
        views.push_back(&view);
    }
    for (size_t i = 0; i < views.size(); ++i) {
        // Cells beyond the count are switched off and kept for a longer list.
        views[i]->Owner().Parent()->SetActive(i < count);
        views[i]->Owner().SetLocalScale(Vector3::One() * scale);
        if (i < count) fill(*views[i], i);
    }
    FitPage(Margin + float((count + Columns - 1) / Columns) * (card.y * scale + float(gap)));
    // Leftover speed would otherwise carry the new list away from its top.
    scroll->StopMovement();
    scroll->content->SetAnchoredPosition({});
}

void LearnedPowersGrid::FitPage(float heightOfCards) const {
    // Back to full height before measuring, as the viewport lies within the page; a page once
    // closed up could not open again. With 900 of viewport and 500 of cards, 200 go from the top
    // and 200 from the bottom. Cards that need more than the viewport leave the page full.
    page->SetOffsetMin(pageMin);
    page->SetOffsetMax(pageMax);
    const Vector2 spare{0, Max(0.0f, scroll->Viewport().Height() - heightOfCards) / 2};
    page->SetOffsetMin(pageMin + spare);
    page->SetOffsetMax(pageMax - spare);
}

}  // namespace flumeway
