// The skin that the running slingshot event gives.
#pragma once

#include "engine/core/Object.h"

namespace flumeway {

class CardData;

struct SlingshotEventReward {
    static bool IsRewardCard(const engine::Ref<CardData>& card);
    static std::string GetPreviewDescription();
    static std::string GetTooltipText();  // until when it can be won
};

}  // namespace flumeway
