// Makes the profiles of the player and of the bots.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/flow/profiles/PlayerProfile.h"

namespace flumeway {

class CountriesDataStorage;
class PicturesPool;
class PseudoPool;

class PlayerProfileGenerator : public SingletonMB<PlayerProfileGenerator> {
    COMPONENT_TYPE(PlayerProfileGenerator, SingletonMB<PlayerProfileGenerator>)

public:
    using Profile = engine::Ref<PlayerProfile>;
    using Cards = std::vector<PlayerProfile::Card>;

    engine::Ref<PseudoPool> _namesPool;
    engine::Ref<PicturesPool> _picturesPool;
    engine::Ref<CountriesDataStorage> _dataStorage;

    engine::Ref<PseudoPool> NamesPool() const { return _namesPool; }
    engine::Ref<CountriesDataStorage> DataStorage() const { return _dataStorage; }
    std::optional<CountryData> GetCountryData(std::string_view code) const;

    // The player's.
    static Profile GetProfile(const std::string& name, const std::string& countryCode);  // made once, then only renamed
    static Profile PlayersProfile();                                                     // none before
    PlayerProfile::Sprite GetAnonymPicture() const;

    // Anybody's. The caller owns them.
    static Profile GetProfile(const std::string& name, bool includeAnonymePicture, bool includeCards);
    static std::vector<Profile> GetRandomProfiles(int count);
    static void AddStrangers(std::vector<Profile>& profiles, int count);  // until they are so many
    // Nobody meets his twin: who wears a character that one before him wears gets the next free one. The first ones,
    // whom the player knows from the last round, stay as they are.
    static void DressDifferently(const std::vector<Profile>& profiles, size_t known);
    static void AssignRandomBotCards(PlayerProfile& profile, Cards availableCards);
    static void AssignRandomBotCards(PlayerProfile& profile);  // of all that the player does not wear

protected:
    void OnStart() override;

private:
    static void HideSome(std::vector<Profile>& profiles, const PlayerProfile::Sprite& anonymous);
};

}  // namespace flumeway
