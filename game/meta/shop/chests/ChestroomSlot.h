// One chest of the room: it comes in, takes its key, opens, and shows its prize.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/shop/chests/ChestRoomVisit.h"

namespace flumeway {

class ChestroomSlot : public engine::Component {
    COMPONENT_TYPE(ChestroomSlot, engine::Component)
public:
    using Part = engine::Ref<engine::SceneObject>;

    // Also returns a used slot to its closed state, so the same slots serve visit after visit.
    void Initialize(float delay, std::function<void(ChestroomSlot&)> onChestClicked);
    void OnClick();
    // Takes over `key` and destroys it on arrival. `onComplete` runs after the prize has been
    // credited.
    void Redeem(const ChestRoomVisit::Pick& pick, Part key, const ChestroomConfig& config,
                std::function<void()> onComplete);
    void ShakeAnimation();
    bool Reedemed() const { return _redeemed; }

private:
    void OnKeyPathComplete(const ChestRoomVisit::Pick& pick, std::function<void()> onComplete);
    void PlayChestOpenFx();
    void ScaleAnimation(Part part, float delay);

    engine::Ref<engine::Image> _coinIcon, _chest;
    engine::Ref<engine::Label> _prize;
    engine::Ref<engine::Button> _button;
    Part _chestOpen, _xpBackground, _openingParticle, _cardPackRaysFxGo, _cardIconBig, _keySocket, _keyAnimationPoint;
    engine::Ref<engine::Sprite> _coinSprite, _gemSprite;

    // The first group moves the chest itself, the second the prize and the timed steps, so a
    // running prize motion does not count as a busy chest.
    MotionGroup _chestMotions, _motions;
    std::function<void(ChestroomSlot&)> _onChestClicked;
    // True from the start of Redeem, well before the chest looks open, until the next Initialize.
    bool _redeemed = false;
    // Copied from the config by Redeem; shakes before that use the value left from the last
    // opening, or 1.
    float multiplier = 1;  // of the opening's times
};

}  // namespace flumeway
