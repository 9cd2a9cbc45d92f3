// Once part of the event's time has passed, some rivals wear its character: the player sees it while it can be won.
#pragma once

#include "engine/core/Object.h"

namespace flumeway {

class CardData;
class PlayerProfile;

struct SpecialMissionsFomoBotCharacters {
    static bool IsFomoPhaseActive();
    static int GetFomoBotsLimit();                           // in one race
    static engine::Ref<CardData> TryGetFomoCharacterCard();  // none before then, or where the reward is no character
    static void ApplyFomoCharacterToProfile(PlayerProfile& profile,
                                            const engine::Ref<CardData>& fomoCharacter);  // may be none
};

}  // namespace flumeway
