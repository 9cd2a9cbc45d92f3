/*
 * Looks up an interface layout by its visibility value and writes the alphas, and passes overrides
 * of bots and tube colours to the managers that hold them. The colour steps start from the
 * manager's present override, so no index is kept here.
 */
#include "game/debug/cheats/UACustomizationManager.h"

#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

FIELDS(UIGroup, Visibility, VisibleElements, HiddenElements)
FIELDS(UACustomizationManager, MenuIcon, _uiGroups)

void UACustomizationManager::ApplyUIVisibility(UIVisibility visibility) const {
    // The first matching group wins; a value without a group changes nothing.
    const auto group = std::ranges::find(_uiGroups, visibility, &UIGroup::Visibility);
    if (group == _uiGroups.end()) return;
    for (const Ref<CanvasGroup>& element : group->VisibleElements)
        if (element) element->alpha = 1;
    // Written last, so an element in both lists ends up hidden.
    for (const Ref<CanvasGroup>& element : group->HiddenElements)
        if (element) element->alpha = 0;
}

void UACustomizationManager::OverrideBotsCount(int count) { BotManager::Instance()->OverrideBotsCount(count); }

void UACustomizationManager::SetNextTubeColor() {
    ColorManager& colors = *ColorManager::Instance();
    // After a reset the override is -1, so the first step gives 0.
    const int next = colors.ColorIndexOverride + 1;
    colors.OverrideColorIndex(next < int(colors.newTubeMaterials.size()) ? next : 0);
}

void UACustomizationManager::SetPreviousTubeColor() {
    ColorManager& colors = *ColorManager::Instance();
    const int previous = colors.ColorIndexOverride - 1;
    // With 5 materials, both 0 and -1 lead to 4.
    colors.OverrideColorIndex(previous >= 0 ? previous : int(colors.newTubeMaterials.size()) - 1);
}

void UACustomizationManager::ResetTubeColor() { ColorManager::Instance()->OverrideColorIndex(-1); }

}  // namespace flumeway
