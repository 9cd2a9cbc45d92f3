// What analytics is told of cards and packs.
#include "engine/data/Json.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/packs/CardPack.h"
#include "game/sdk/TolvexBrume.h"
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
    Json context = ContextOfCard(cardData);
    context.Set("nb_received", cardCount);
    context.Set("placement", placement);
    context.Set("total_cards_cumulated", cardData.CardCount.Value());
    context.Set("current_card_level", cardData.Level.Value());
    context.Set("can_be_upgraded", cardData.CanUpgrade());
    TolvexBrume::TrackCustomEventWithContext("card_collected", context, {}, Providers);
}

void AnalyticsController::TrackCardUpgraded(const CardData& cardData) {
    Json context = ContextOfCard(cardData);
    context.Set("new_card_level", cardData.Level.Value());
    context.Set("total_cards_cumulated", cardData.CardCount.Value());
    TolvexBrume::TrackCustomEventWithContext("card_upgraded", context, {}, Providers);
}

void AnalyticsController::TrackRarityCardPack(const CardPack& cardPack, const std::vector<const CardData*>& cards,
                                              ScreenPlacement screenPlacement) {
    constexpr size_t LongestIds = 32;
    std::string ids;
    for (const CardData* const card : cards) ids += card->Id() + ',';
    Json context = GetDefaultContext();
    context.Set("cardPack_rarity", EnumName(cardPack.cardRarity));
    context.Set("screen_placement", EnumName(screenPlacement));
    context.Set("cards_count", std::to_string(cards.size()));
    context.Set("cards_ids", ids.substr(0, LongestIds));
    TolvexBrume::TrackCustomEventWithContext("open_rarity_cardpack", context, {}, Providers);
}

void AnalyticsController::TrackVanitySelected(Text vanityType, Text vanityId) {
    Json context = GetDefaultContext();
    context.Set("type", vanityType);
    context.Set("id", vanityId);
    TolvexBrume::TrackCustomEventWithContext("cosmetics_changed", context, {}, Providers);
}

}  // namespace flumeway
