// The player's picture on the profile page, and the button that changes it.
#pragma once

#include "engine/interface/Image.h"

namespace flumeway {

class PlayerProfilePicker : public engine::Component {
    COMPONENT_TYPE(PlayerProfilePicker, engine::Component)

public:
    bool EnableImagePicker = true;
    engine::Ref<engine::Image> profilePicture;
    engine::Ref<engine::SceneObject> plus;  // invites who has not chosen a picture yet; may be none

    void PickProfilePicture();

protected:
    void OnStart() override;

private:
    void PlusButtonVisibility();
};

// An image that shows the player's picture, whatever that is.
class PlayerPictureView : public engine::Component {
    COMPONENT_TYPE(PlayerPictureView, engine::Component)

protected:
    void OnEnable() override;

private:
    void Show(engine::Ref<engine::Sprite> picture) { GetComponent<engine::Image>()->SetSprite(picture); }
};

}  // namespace flumeway
