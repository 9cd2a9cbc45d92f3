#include "game/debug/CardSteps.h"

#include "engine/system/Script.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/drops/CardDropEngine.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> GivePack(Json step) {
    const std::optional<CardRarity> rarity = EnumValue<CardRarity>(step["pack"].AsText());
    if (!rarity) throw std::runtime_error("there is no such rarity: " + step["pack"].AsText());
    CardPackManager::Instance()->OpenPack(*rarity, ScreenPlacement::cardPackScreen);
    co_return;
}

struct ChosenDrops : ICardDropEngine {
    CardDrop cards, bonus;
    CardDrop DropCards(int, CardRarity) override { return cards; }
    CardDrop DropBonus(CardRarity) override { return bonus; }
};

// What every pack holds from now on: {"drops": ["glider_4"], "video": ["floatie_2"], "pick": []}.
// Only so do bonus cards come.
Task<> ChooseDrops(Json step) {
    const auto drops = std::make_shared<ChosenDrops>();
    const auto add = [&](CardDrop& list, const char* key, CardDropType type) {
        for (const Json& id : step[key].Elements())
            list.push_back({CardManager::Instance()->GetCardData(id.AsText()), type});
    };
    add(drops->cards, "drops", CardDropType::Free);
    add(drops->bonus, "video", CardDropType::RV);
    add(drops->bonus, "pick", CardDropType::Pick);
    CardManager::Instance()->SetDropEngine(drops);
    co_return;
}

Task<> GiveCard(Json step) {
    CardPackManager::Instance()->OpenCard(CardManager::Instance()->GetCardData(step["card"].AsText()), nullptr,
                                          ScreenPlacement::cardPackScreen);
    co_return;
}

std::string DescribeCards() {
    Json owned = Json::Object(), worn = Json::Array(), prices = Json::Array();
    for (const Ref<CardData>& card : CardManager::Instance()->ItemCards()) {
        if (card->IsUnlocked()) owned.Set(card->Id(), card->CardCount.Value());
        if (card->IsSelected()) worn.Add(card->Id());
        if (card->CanBePurchasedWithGems()) prices.Add(card->GetPurchaseGemPrice());
    }
    return Json::Object(
               {{"owned", owned}, {"worn", worn}, {"forSale", prices}, {"owed", int(OwedRewards::All().size())}})
        .ToText();
}

}  // namespace

void CardSteps::Add() {
    Script::AddStep("pack", GivePack, "text");
    Script::AddStep("drops", ChooseDrops, "list video:list pick:list");
    Script::AddStep("card", GiveCard, "text");
    Script::AddState("cards", DescribeCards);
    Script::AddCondition("pack", [](std::string_view) {
        const Ref<CardPackScreen> screen = UIManager::Instance()->GetScreen<CardPackScreen>();
        return screen && screen->CanContinue();
    });
}

}  // namespace flumeway
