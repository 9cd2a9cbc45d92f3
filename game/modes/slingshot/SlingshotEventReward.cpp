#include "game/modes/slingshot/SlingshotEventReward.h"

#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

bool SlingshotEventReward::IsRewardCard(const Ref<CardData>&) {
    NOT_BUILT_YET();
    return false;
}
std::string SlingshotEventReward::GetPreviewDescription() {
    NOT_BUILT_YET();
    return {};
}
std::string SlingshotEventReward::GetTooltipText() {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
