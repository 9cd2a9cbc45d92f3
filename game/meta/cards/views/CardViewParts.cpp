#include "game/meta/cards/views/CardViewParts.h"

#include "engine/interface/ModelSprite.h"
#include "game/meta/cards/CardManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

void CardViewParts::FitToWidth(Image& image, float width) {
    const Sprite* const sprite = image.GetSprite().Get();
    if (!sprite) return;
    const auto* const portrait = dynamic_cast<const ModelSprite*>(sprite);  // has no pixels before it is first shown
    const Rect size =
        portrait ? Rect{0, 0, float(portrait->pixelWidth), float(portrait->pixelHeight)} : sprite->PixelRect();
    if (size.width > 0) image.GetRectTransform().SetSize({width, size.height * width / size.width});
}

void CardViewParts::Select(const CardData& card) {
    if (CardManager::Instance()->SelectCard(card.Id(), false))
        AnalyticsController::TrackVanitySelected(EnumName(card.Type()), card.Id());
}

}  // namespace flumeway
