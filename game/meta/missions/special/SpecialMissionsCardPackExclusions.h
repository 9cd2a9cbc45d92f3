// The final reward of the running event comes in no pack and no deal.
#pragma once

#include "engine/core/Object.h"

namespace flumeway {

class CardData;

struct SpecialMissionsCardPackExclusions {
    static std::string GetSpecialMissionsEventRewardId();  // empty without an event
    static bool IsExcludedDuringActiveEvent(const engine::Ref<CardData>& card);
    static bool IsCardIdExcludedDuringActiveEvent(std::string_view id);
};

}  // namespace flumeway
