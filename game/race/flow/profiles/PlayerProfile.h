// Who somebody is in a race: name, country, picture and the cards of its looks. A bot's profile ends when the bot
// becomes somebody else: who needs it longer keeps a clone.
#pragma once

#include "engine/core/Event.h"
#include "engine/picture/Sprite.h"

#include <map>
#include <optional>

namespace flumeway {

class CardData;
enum class CardType;

struct CountryData {
    std::string Name, Code;
    engine::Ref<engine::Sprite> Flag;
    bool Randomizable = false;  // bots may come from there
    static const engine::FieldTable& Fields();
};

class PlayerProfile : public engine::DataAsset {
    OBJECT_TYPE(PlayerProfile, engine::DataAsset)

public:
    using Card = engine::Ref<CardData>;
    using Sprite = engine::Ref<engine::Sprite>;

    std::string Name;
    std::optional<CountryData> Country;
    Sprite Picture;
    std::map<CardType, Card> Cards;
    engine::Event<engine::Ref<PlayerProfile>> Updated;

    static engine::Ref<PlayerProfile> Make(std::string name, std::optional<CountryData> country, Sprite picture);
    engine::Ref<PlayerProfile> Clone() const;  // with the same cards

    void Update(std::string name, std::optional<CountryData> country, Sprite picture);
    void Update(std::string name);
    void Update(std::optional<CountryData> country);
    void Update(Card card) { Update(std::vector{card}); }
    void Update(const std::vector<Card>& cards);  // one of each kind: the later one stays
    Card GetCard(CardType type) const;            // may be none
    std::string CharacterCardId() const;          // empty: none
};

}  // namespace flumeway
