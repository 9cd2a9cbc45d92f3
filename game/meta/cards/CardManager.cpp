#include "game/meta/cards/CardManager.h"

#include "engine/core/Log.h"
#include "game/meta/cards/CardData.h"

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
std::vector<engine::Ref<CardData>> CardManager::GetSelectedCards() const {
    NOT_BUILT_YET();
    return {};
}
std::vector<engine::Ref<CardData>> CardManager::GetAllCardsExclude(const std::vector<engine::Ref<CardData>>&) const {
    NOT_BUILT_YET();
    return {};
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
