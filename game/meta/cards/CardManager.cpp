#include "game/meta/cards/CardManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(CardManager)

std::string CardManager::SelectedCardName(CardType) const {
    NOT_BUILT_YET();
    return {};
}
int CardManager::UnlockedItemCardCount(CardType) const {
    NOT_BUILT_YET();
    return 0;
}
int CardManager::FirstUpgradeCost() const {
    NOT_BUILT_YET();
    return 0;
}
engine::Ref<engine::SceneObject> CardManager::GetView(const std::string&) const {
    NOT_BUILT_YET();
    return nullptr;
}
void CardManager::ShowInPreview(engine::SceneObject&, bool) { NOT_BUILT_YET(); }
engine::Vector3 CardManager::PlayerHumanoidElevation() const {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
