#include "game/meta/cards/drops/RarityCardDropEngine.h"

#include "game/foundation/ListUtils.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/missions/special/SpecialMissionsCardPackExclusions.h"

namespace flumeway {

using namespace engine;

namespace {

using Exclusions = SpecialMissionsCardPackExclusions;

// The last has no cards: a draw that chooses it ends in a currency.
constexpr CardType _itemCardTypes[] = {CardType::Character, CardType::Floatie, CardType::Glider,
                                       CardType::AdsFreePeriod};
constexpr CurrencyType _currencyCardTypes[] = {CurrencyType::Coins, CurrencyType::Gems};
constexpr std::string_view NoCardOfThatKind =
    "[Card Pack] Cannot drop card, no available cards found with type {0} and rarity {1}.";

CardRarity RollRarity(const CardPackDropConfig& rules) {
    const float roll = Random::Value();
    if (roll < rules.EpicCardChance) return CardRarity::Epic;
    return roll < rules.EpicCardChance + rules.RareCardChance ? CardRarity::Rare : CardRarity::Common;
}

ICardDropEngine::Card DrawOfRarity(ICardDropEngine::Cards cards, CardRarity rarity) {
    std::erase_if(cards, [=](const Ref<CardData>& card) { return card->Rarity() != rarity; });
    return ExtensionMethodsList::GetRandomValue(cards);
}

// Of that rarity, or of the next lower one that there is.
ICardDropEngine::Card DrawDownwards(const ICardDropEngine::Cards& cards, CardRarity rarity) {
    for (;; rarity = CardRarity(int(rarity) - 1)) {
        const Ref<CardData> card = DrawOfRarity(cards, rarity);
        if (card || rarity <= CardRarity::Common) return card;
    }
}

}  // namespace

CardDrop RarityCardDropEngine::DropCards(int count, CardRarity packRarity) {
    const CardPackDropConfig* const rules = _config->Find(packRarity);
    if (!rules) {
        Log::Warning("[Card Pack] Cannot drop cards, no card pack drop config found for rarity {0}.",
                     EnumName(packRarity));
        return {};
    }
    Pack pack{*rules, {}};
    const bool isSingleSkin = SkinMissionsService::IsSkinMissionsActive() && packRarity == CardRarity::None;
    bool hasItsSkin = false;
    for (int draw = 0; draw < count; ++draw) {
        const CardRarity rarity = draw < rules->GuaranteedRarityCardCount ? packRarity : RollRarity(*rules);
        Card card;
        if (!isSingleSkin) {
            if (Random::Value() < rules->ItemCardChance) card = DrawItem(pack, rarity);
        } else if (!hasItsSkin) {
            card = DrawListedSkin(pack, std::nullopt, rarity);
            hasItsSkin = bool(card);
        }
        if (!card) card = DrawCurrency(pack, rarity);
        if (card) pack.cards.push_back({card});
    }
    AddGuaranteedRewards(pack);
    std::ranges::stable_sort(pack.cards, {}, [](const CardDataWrapper& one) { return one.Card->Rarity(); });
    return pack.cards;
}

ICardDropEngine::Card RarityCardDropEngine::DrawItem(const Pack& pack, CardRarity rarity) const {
    std::vector<CardType> types(std::begin(_itemCardTypes), std::end(_itemCardTypes));
    for (const CardDataWrapper& drawn : pack.cards) std::erase(types, drawn.Card->Type());
    const CardType type = ExtensionMethodsList::GetRandomValue(types);
    return SkinMissionsService::IsSkinMissionsActive() ? DrawListedSkin(pack, type, rarity)
                                                       : DrawLockedItem(pack, type, rarity);
}

ICardDropEngine::Card RarityCardDropEngine::DrawLockedItem(const Pack& pack, CardType type, CardRarity rarity) const {
    Cards candidates;
    for (const Card& card : _itemCards)
        if (card->Type() == type && !card->IsUnlocked() && !card->IsEffectivelyOnlyGivenInEvents() &&
            !Exclusions::IsExcludedDuringActiveEvent(card) &&
            !std::ranges::count(pack.rules.GuaranteedRewards, card->Id()))
            candidates.push_back(card);
    const Card card = DrawDownwards(candidates, rarity);
    if (!card) Log::Warning(NoCardOfThatKind, EnumName(type), EnumName(std::min(rarity, CardRarity::Common)));
    return card;
}

ICardDropEngine::Card RarityCardDropEngine::DrawCurrency(const Pack& pack, CardRarity rarity) const {
    const auto pays = [](const Card& card, CurrencyType type) {
        return card->CurrencySettings() && card->CurrencySettings()->GetCurrencyType() == type;
    };
    std::vector<Cards> byType;
    for (const CurrencyType type : _currencyCardTypes) {
        if (std::ranges::any_of(pack.cards, [&](const CardDataWrapper& drawn) { return pays(drawn.Card, type); }))
            continue;
        Cards cards;
        for (const Card& card : _currencyCards)
            if (pays(card, type) && card->CurrencySettings()->Value() > 0 && card->Rarity() <= rarity)
                cards.push_back(card);
        if (!cards.empty()) byType.push_back(std::move(cards));
    }
    if (byType.empty()) {
        Log::Warning("[Card Pack] Cannot drop currency card, no available currency types found.");
        return nullptr;
    }
    const Cards cards = ExtensionMethodsList::GetRandomValue(byType);
    const Card card = DrawDownwards(cards, rarity);
    if (!card)
        Log::Warning(NoCardOfThatKind, EnumName(cards.front()->CurrencySettings()->GetCurrencyType()),
                     EnumName(CardRarity::Common));
    return card;
}

void RarityCardDropEngine::AddGuaranteedRewards(Pack& pack) const {
    for (const std::string& id : pack.rules.GuaranteedRewards) {
        if (Exclusions::IsCardIdExcludedDuringActiveEvent(id)) continue;
        for (const Cards* const cards : {&_itemCards, &_currencyCards}) {
            const auto found = std::ranges::find_if(*cards, [&](const Card& card) { return card->Id() == id; });
            if (found == cards->end()) continue;
            pack.cards.push_back({*found});
            break;
        }
    }
}

bool RarityCardDropEngine::GivesCopiesOf(const CardData& card) const {
    return std::ranges::any_of(_config->CardPackDropConfigs, [&](const CardPackDropConfig& rules) {
        return std::ranges::count(rules.GuaranteedRewards, card.Id()) > 0;
    });
}

ICardDropEngine::Cards RarityCardDropEngine::AvailableSkins(const Pack& pack, const std::vector<std::string>& ids,
                                                            AnyType type) const {
    Cards skins;
    for (const std::string& id : ids) {
        const auto isIt = [&](std::string_view other) { return PlainText::EqualsIgnoringCase(other, id); };
        const auto found = std::ranges::find_if(_itemCards, [&](const Card& card) { return isIt(card->Id()); });
        if (found == _itemCards.end()) continue;
        const Card card = *found;
        if ((type && card->Type() != *type) || card->IsUnlocked() || card->IsEffectivelyOnlyGivenInEvents()) continue;
        if (Exclusions::IsExcludedDuringActiveEvent(card) || std::ranges::any_of(pack.rules.GuaranteedRewards, isIt))
            continue;
        if (!std::ranges::count(pack.cards, card, &CardDataWrapper::Card)) skins.push_back(card);
    }
    return skins;
}

// The next promised skin, else one of the pool, which takes in those whose missions are switched off. Only a pack's
// single skin may be better than its draw.
ICardDropEngine::Card RarityCardDropEngine::DrawListedSkin(const Pack& pack, AnyType type, CardRarity rarity) const {
    SkinMissionsRemoteConfig& lists = SkinMissionsService::Config();
    const Cards promised = AvailableSkins(pack, lists.GetCardPackGuarantedSkinIds(), type);
    if (!promised.empty()) return promised.front();
    std::vector<std::string> ids = lists.GetCardPackSkinPoolIds();
    for (const SkinMission& row : lists.GetSkinMissions())
        if (!MissionsGenericParams::IsMissionAvailable(row.missionId) && !std::ranges::count(ids, row.skinId))
            ids.push_back(row.skinId);
    const Cards pool = AvailableSkins(pack, ids, type);
    Card card = DrawDownwards(pool, rarity);
    for (int better = int(rarity) + 1; !card && !type && better <= int(CardRarity::Epic); ++better)
        card = DrawOfRarity(pool, CardRarity(better));
    return card;
}

}  // namespace flumeway
