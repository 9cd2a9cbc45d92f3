// The face of the rider that the player has chosen, in the place of a photo that he has not taken yet.
#pragma once

#include "engine/async/Routine.h"
#include "engine/interface/Image.h"

namespace flumeway {

class CardData;

class RiderFace : public engine::Component {
    COMPONENT_TYPE(RiderFace, engine::Component)

public:
    engine::Ref<engine::Image> photo, face;

    static engine::Ref<engine::Sprite> OfPlayer();  // none once there is a photo

protected:
    void OnEnable() override;

private:
    engine::Routine FollowRider();  // the menu's bar is there before the cards
    void OnCardSelected(engine::Ref<CardData> card);
    void Show(engine::Ref<engine::Sprite> picture = {});
};

}  // namespace flumeway
