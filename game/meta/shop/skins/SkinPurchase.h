// Sells a locked skin for gems. The player owns it when the call returns; the pack screen then only shows it.
#pragma once

#include "game/meta/cards/CardData.h"

namespace flumeway {

struct SkinPurchase {
    static bool Attempt(const engine::Ref<CardData>& card);  // false: not for sale, or gems are lacking, which is said
};

}  // namespace flumeway
