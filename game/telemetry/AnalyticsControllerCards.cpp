// What analytics is told of cards and packs.
#include "engine/data/Json.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/packs/CardPack.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {

Json ContextOfCard(const CardData& card) {
    Json context = AnalyticsController::GetDefaultContext();
    context.Set("card_name", card.Settings->Name());
    context.Set("card_type", EnumName(card.Type()));
    context.Set("card_rarity", EnumName(card.Rarity()));
    return context;
}

}  // namespace

void AnalyticsController::TrackCardCollected(const CardData& cardData, int cardCount, Text placement) {
    Track(CardCollected,
          {{"nb_received", cardCount},
           {"placement", placement},
           {"total_cards_cumulated", cardData.CardCount.Value()},
           {"current_card_level", cardData.Level.Value()},
           {"can_be_upgraded", cardData.CanUpgrade()}},
          ContextOfCard(cardData));
}

void AnalyticsController::TrackCardUpgraded(const CardData& cardData) {
    Track(CardUpgraded,
          {{"new_card_level", cardData.Level.Value()}, {"total_cards_cumulated", cardData.CardCount.Value()}},
          ContextOfCard(cardData));
}

void AnalyticsController::TrackRarityCardPack(const CardPack& cardPack, const std::vector<const CardData*>& cards,
                                              ScreenPlacement screenPlacement) {
    constexpr size_t LongestIds = 32;
    std::string ids;
    for (const CardData* const card : cards) ids += card->Id() + ',';
    Track(OpenRarityCardPack, {{"cardPack_rarity", EnumName(cardPack.cardRarity)},
                               {"screen_placement", EnumName(screenPlacement)},
                               {"cards_count", std::to_string(cards.size())},
                               {"cards_ids", ids.substr(0, LongestIds)}});
}

void AnalyticsController::TrackVanitySelected(Text vanityType, Text vanityId) {
    Track("cosmetics_changed", {{"type", vanityType}, {"id", vanityId}});
}

}  // namespace flumeway
