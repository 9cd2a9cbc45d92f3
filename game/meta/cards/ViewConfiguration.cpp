#include "game/meta/cards/ViewConfiguration.h"

namespace flumeway {

using namespace engine;

FIELDS(ViewSettings, _id, _type, _preview, _face, _view)
FIELDS(CardTypeSprite, _cardType, _cardTypeSprite)
FIELDS(ViewConfiguration, _cardTypeSprites, _characters, _floaties, _gliders, _currencies, _noAds)

void ViewConfiguration::OnLoaded() {
    for (ViewSettings& view : _characters) view._type = CardType::Character;
    for (ViewSettings& view : _floaties) view._type = CardType::Floatie;
    for (ViewSettings& view : _gliders) view._type = CardType::Glider;
    for (ViewSettings& view : _currencies) view._type = CardType::Currency;
    for (ViewSettings& view : _noAds) view._type = CardType::AdsFreePeriod;
}

const std::vector<ViewSettings>* ViewConfiguration::GetViewSettings(CardType type) const {
    switch (type) {
        case CardType::Character: return &_characters;
        case CardType::Floatie: return &_floaties;
        case CardType::Glider: return &_gliders;
        case CardType::Currency: return &_currencies;
        case CardType::AdsFreePeriod: return &_noAds;
    }
    return nullptr;
}

const ViewSettings* ViewConfiguration::GetViewSettings(CardType type, std::string_view viewId) const {
    const std::vector<ViewSettings>* const views = GetViewSettings(type);
    if (!views) return nullptr;
    const auto found = std::ranges::find(*views, viewId, &ViewSettings::_id);
    return found == views->end() ? nullptr : &*found;
}

Ref<Sprite> ViewConfiguration::GetCardTypeSprite(CardType type) const {
    const auto found = std::ranges::find(_cardTypeSprites, type, &CardTypeSprite::_cardType);
    return found == _cardTypeSprites.end() ? nullptr : found->_cardTypeSprite;
}

}  // namespace flumeway
