/*
 * Keeps a card out by comparing its id, whatever the case of its letters, with the event's reward
 * id.
 */
#include "game/meta/missions/SpecialMissionsCardPackExclusions.h"

#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

using namespace engine;

std::string SpecialMissionsCardPackExclusions::GetSpecialMissionsEventRewardId() {
    NOT_BUILT_YET();
    return {};
}

bool SpecialMissionsCardPackExclusions::IsExcludedDuringActiveEvent(const Ref<CardData>& card) {
    // No card counts as not excluded.
    return card && IsCardIdExcludedDuringActiveEvent(card->Id());
}

bool SpecialMissionsCardPackExclusions::IsCardIdExcludedDuringActiveEvent(std::string_view id) {
    // A blank id is turned down before any comparison.
    return !PlainText::IsBlank(id) && PlainText::EqualsIgnoringCase(id, GetSpecialMissionsEventRewardId());
}

}  // namespace flumeway
