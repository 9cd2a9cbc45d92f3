#include "game/race/flow/profiles/PlayerProfile.h"

#include "game/meta/cards/CardData.h"
#include "game/meta/cards/CardManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CountryData, Name, Code, Flag, Randomizable)
FIELDS(PlayerProfile)

Ref<PlayerProfile> PlayerProfile::Make(std::string name, std::optional<CountryData> country, Sprite picture) {
    const Ref<PlayerProfile> profile = new PlayerProfile();
    profile->Update(std::move(name), std::move(country), picture);
    return profile;
}

Ref<PlayerProfile> PlayerProfile::Clone() const {
    const Ref<PlayerProfile> copy = Make(Name, Country, Picture);
    copy->Cards = Cards;
    return copy;
}

void PlayerProfile::Update(std::string name, std::optional<CountryData> country, Sprite picture) {
    Name = std::move(name);
    Country = std::move(country);
    Picture = picture;
    Updated.Raise(this);
}
void PlayerProfile::Update(std::string name) {
    Name = std::move(name);
    Updated.Raise(this);
}
void PlayerProfile::Update(std::optional<CountryData> country) {
    Country = std::move(country);
    Updated.Raise(this);
}
void PlayerProfile::Update(const std::vector<Card>& cards) {
    for (const Card& card : cards)
        if (card) Cards[card->Type()] = card;
    Updated.Raise(this);
}

PlayerProfile::Card PlayerProfile::GetCard(CardType type) const {
    const auto found = Cards.find(type);
    return found != Cards.end() ? found->second : nullptr;
}

std::string PlayerProfile::CharacterCardId() const {
    const Card card = GetCard(CardType::Character);
    return card ? card->Id() : std::string();
}

}  // namespace flumeway
