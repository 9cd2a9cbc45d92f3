#include "game/meta/cards/views/RarityStateView.h"

#include "game/meta/cards/views/CardViewParts.h"

namespace flumeway {

using namespace engine;

FIELDS(RarityState, Rarity, Frame, Title, NoNameFrame)
FIELDS(RarityStateView, _rarityStates)

void RarityStateView::SetRarity(const CardData& card, bool useNoNameFrame) {
    if (_defaultFrameSprites.empty())  // here, since it may be filled before it is first active
        for (const RarityState& state : _rarityStates)
            if (state.Frame) _defaultFrameSprites[state.Rarity] = state.Frame->GetSprite();
    for (const RarityState& state : _rarityStates) {
        const bool isShown = state.Rarity == card.Rarity();
        ShowPart(state.Frame, isShown);
        ShowPart(state.Title, isShown && !useNoNameFrame);
        if (!isShown) continue;
        if (state.Frame)
            state.Frame->SetSprite(useNoNameFrame && state.NoNameFrame ? state.NoNameFrame
                                                                       : _defaultFrameSprites[state.Rarity]);
        if (useNoNameFrame) continue;
        if (card.IsItem()) CardViewParts::Write(state.Title, card.Settings->Name());
        else CardViewParts::Write(state.Title, std::to_string(card.CurrencySettings()->Value()));
    }
}

void RarityStateView::DisableTitle() {
    for (const RarityState& state : _rarityStates) ShowPart(state.Title, false);
}

Ref<Image> RarityStateView::GetActiveFrame() const {
    for (const RarityState& state : _rarityStates)
        if (state.Frame && state.Frame->Owner().IsActive()) return state.Frame;
    return nullptr;
}

}  // namespace flumeway
