// Show who somebody is: picture, name, and flag or league.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"

namespace flumeway {

class PlayerProfile;

class ProfileView : public engine::Component {
    COMPONENT_TYPE(ProfileView, engine::Component)

public:
    engine::Ref<engine::Image> profileImage;
    engine::Ref<engine::Image> flagImage;  // may be missing, as the next two
    engine::Ref<engine::Label> nameText;
    engine::Ref<engine::Image> leagueImage;  // in place of the flag, once the player knows the leagues

    void SetProfile(engine::Ref<PlayerProfile> profile, bool isPlayer);
    void EnableLeagueImage(bool enable) const;
    void EnableFlagImage(bool enable) const;

private:
    engine::Ref<PlayerProfile> shown;
};

// The player's own picture. It also finds out the player's country.
class PlayerProfileView : public engine::Component {
    COMPONENT_TYPE(PlayerProfileView, engine::Component)

public:
    engine::Ref<engine::Image> _picture;  // may be missing

    void Initialize();
    void Initialize(engine::Ref<PlayerProfile> profile);

protected:
    void OnStart() override;

private:
    void UpdateView(engine::Ref<PlayerProfile> profile);
    void PictureChanged(engine::Ref<engine::Sprite> sprite);
    void UpdateNickname();

    engine::Ref<PlayerProfile> _profile;
};

}  // namespace flumeway
