#include "game/meta/shop/transports/AITrasnportManager.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

FIELDS(AITrasnportManager)

void AITrasnportManager::OnEnable() {
    Listen(EventBus::OnCountDownStart, &AITrasnportManager::DressBots);
    Listen(EventBus::OnReadyToRace, &AITrasnportManager::OnReadyToRace);
}

void AITrasnportManager::DressBots() {
    if (std::exchange(_dressed, true)) return;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        if (!bot || !bot->Profile) continue;
        ValidateProfile(*bot);
        TransportView::Dress(*bot->characterController, *bot->Profile);
    }
}

void AITrasnportManager::ValidateProfile(BotController& bot) {
    CardManager::Cards replacements;
    bool needsSkin = false;
    for (const auto& [type, card] : bot.Profile->Cards) {
        if (!card || !card->IsSelected()) continue;
        replacements.push_back(CardManager::Instance()->GetRandomCardExclude(type, card));
        needsSkin = needsSkin || type == CardType::Character;
    }
    if (replacements.empty()) return;
    bot.Profile->Update(replacements);
    if (needsSkin) bot.characterController->charVisualController->SetVisual(false, bot.Profile, false);
    Log::Warning("Bot {0} has invalid cards. Replaced {1} cards with random ones.", bot.Profile->Name,
                 replacements.size());
}

}  // namespace flumeway
