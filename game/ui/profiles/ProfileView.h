// Show who somebody is: picture, name, and flag or league.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PlayerProfile;

class ProfileView : public engine::Component {
    COMPONENT_TYPE(ProfileView, engine::Component)

public:
    void SetProfile(engine::Ref<PlayerProfile> profile, bool isPlayer);
    void EnableLeagueImage(bool enable);
    void EnableFlagImage(bool enable);
};

class PlayerProfileView : public engine::Component {  // the player's own picture
    COMPONENT_TYPE(PlayerProfileView, engine::Component)

public:
    void Initialize();
};

}  // namespace flumeway
