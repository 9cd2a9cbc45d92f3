#include "game/ui/profiles/ProfileView.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/leagues/LeaguesHelper.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/profiles/CountriesDataStorage.h"
#include "game/race/flow/profiles/CountryCodeProvider.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/flow/profiles/PlayerProfilePicture.h"

namespace flumeway {

using namespace engine;

FIELDS(ProfileView, profileImage, flagImage, nameText, leagueImage)
FIELDS(PlayerProfileView, _picture)

void ProfileView::SetProfile(Ref<PlayerProfile> profile, bool isPlayer) {
    if (!profile) return;
    if (nameText) nameText->SetText(profile->Name);
    profileImage->SetSprite(profile->Picture);
    const bool showsLeague =
        FeatureManager::Configuration().Leagues.Config().IsUiEnabled(FeatureManager::CurrentLevel());
    EnableFlagImage(!showsLeague);
    if (showsLeague && leagueImage) {
        EnableLeagueImage(true);
        const bool isSomebodyElse = std::exchange(shown, profile) != profile;
        if (isPlayer) leagueImage->SetSprite(LeaguesHelper::GetPlayerRankIcon());
        else if (isSomebodyElse) leagueImage->SetSprite(LeaguesHelper::GetOpponentRankIcon());  // a new one each time
    } else if (!showsLeague && flagImage) {
        flagImage->SetSprite(profile->Country ? profile->Country->Flag
                                              : PlayerProfileGenerator::Instance()->DataStorage()->DefaultFlag);
    }
}

void ProfileView::EnableLeagueImage(bool enable) const {
    if (leagueImage) leagueImage->Owner().SetActive(enable);
}

void ProfileView::EnableFlagImage(bool enable) const {
    if (flagImage) flagImage->Owner().SetActive(enable);
}

// The player.

void PlayerProfileView::OnStart() {
    Initialize();
    EventBus::OnStartButton.Add(this, &PlayerProfileView::UpdateNickname);
    PlayerProfilePicture::OnPictureChanged.Add(this, &PlayerProfileView::PictureChanged);
}

void PlayerProfileView::Initialize() {
    const Ref<PlayerProfile> profile =
        PlayerProfileGenerator::GetProfile(DataManager::GetNickName(), CountryCodeProvider::DEFAULT_CODE);
    Initialize(profile);
    CountryCodeProvider::Get([profile](const std::string& code) {
        if (profile) profile->Update(PlayerProfileGenerator::Instance()->GetCountryData(code));
    });
}

void PlayerProfileView::Initialize(Ref<PlayerProfile> profile) {
    if (_profile) _profile->Updated.Remove(this, &PlayerProfileView::UpdateView);
    UpdateView(profile);
    _profile = profile;
    _profile->Updated.Add(this, &PlayerProfileView::UpdateView);
}

void PlayerProfileView::UpdateView(Ref<PlayerProfile> profile) { PictureChanged(profile->Picture); }

void PlayerProfileView::PictureChanged(Ref<Sprite> sprite) {
    if (_picture) _picture->SetSprite(sprite);
}

void PlayerProfileView::UpdateNickname() {
    _profile->Name = PlayerProfileGenerator::PlayersProfile()->Name = DataManager::GetNickName();
}

}  // namespace flumeway
