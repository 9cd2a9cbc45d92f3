#include "game/race/flow/profiles/PlayerProfileGenerator.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/interface/RandomizePseudo.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/special/SpecialMissionsFomoBotCharacters.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/profiles/CountriesDataStorage.h"
#include "game/race/flow/profiles/PlayerProfilePicture.h"

#include <algorithm>
#include <ranges>

namespace flumeway {

using namespace engine;

FIELDS(PlayerProfileGenerator, _namesPool, _picturesPool, _dataStorage)

namespace {

using Cards = PlayerProfileGenerator::Cards;
using EventCharacters = SpecialMissionsFomoBotCharacters;

Static<Ref<PlayerProfile>> playerProfile;

// Bots wear what the player does not.
Cards CardsForBots() {
    const Ref<CardManager> cards = CardManager::Registered();
    return cards ? cards->GetAllCardsExclude(cards->GetSelectedCards()) : Cards{};
}

}  // namespace

void PlayerProfileGenerator::OnStart() { GetProfile(DataManager::GetNickName(), "US"); }

Ref<PlayerProfile> PlayerProfileGenerator::PlayersProfile() { return *playerProfile; }

Ref<PlayerProfile> PlayerProfileGenerator::GetProfile(const std::string& name, const std::string& countryCode) {
    if (*playerProfile) {
        (*playerProfile)->Update(name);
        return *playerProfile;
    }
    const Ref<PlayerProfileGenerator> generator = Registered();
    if (!generator || !generator->_dataStorage) return nullptr;
    playerProfile = PlayerProfile::Make(name, generator->_dataStorage->GetCountryData(countryCode),
                                        PlayerProfilePicture::GetPlayerProfilePicture());
    UntilRestart(**playerProfile);
    if (const Ref<CardManager> cards = CardManager::Registered()) (*playerProfile)->Update(cards->GetSelectedCards());
    return *playerProfile;
}

std::optional<CountryData> PlayerProfileGenerator::GetCountryData(std::string_view code) const {
    return _dataStorage->GetCountryData(code);
}

PlayerProfile::Sprite PlayerProfileGenerator::GetAnonymPicture() const {
    return _picturesPool ? _picturesPool->_pictureAnonym : nullptr;
}

Ref<PlayerProfile> PlayerProfileGenerator::GetProfile(const std::string& name, bool includeAnonymePicture,
                                                      bool includeCards) {
    const Ref<PlayerProfileGenerator> generator = Registered();
    if (!generator) return nullptr;
    const Ref<PlayerProfile> profile =
        PlayerProfile::Make(name, generator->_dataStorage->GetRandomCountryData(),
                            generator->_picturesPool->GetRandomPicture(includeAnonymePicture));
    if (includeCards) AssignRandomBotCards(*profile);
    if (includeCards && EventCharacters::GetFomoBotsLimit() > 0)
        EventCharacters::ApplyFomoCharacterToProfile(*profile, EventCharacters::TryGetFomoCharacterCard());
    return profile;
}

std::vector<Ref<PlayerProfile>> PlayerProfileGenerator::GetRandomProfiles(int count) {
    std::vector<Profile> profiles;
    const Ref<PlayerProfileGenerator> generator = Registered();
    if (!generator) return profiles;
    generator->_picturesPool->ClearPick();
    const Cards available = CardsForBots();
    const Ref<CardData> eventCharacter = EventCharacters::TryGetFomoCharacterCard();
    for (std::string& name : RandomizePseudo::GetRandomPseudos(generator->_namesPool, count)) {
        profiles.push_back(PlayerProfile::Make(std::move(name), generator->_dataStorage->GetRandomCountryData(),
                                               generator->_picturesPool->GetRandomPicture()));
        AssignRandomBotCards(*profiles.back(), available);
        if (int(profiles.size()) <= EventCharacters::GetFomoBotsLimit())
            EventCharacters::ApplyFomoCharacterToProfile(*profiles.back(), eventCharacter);
    }
    HideSome(profiles, generator->GetAnonymPicture());
    return profiles;
}

void PlayerProfileGenerator::AddStrangers(std::vector<Profile>& profiles, int count) {
    const int missing = count - int(profiles.size());
    if (missing <= 0) return;
    std::vector<Profile> strangers = GetRandomProfiles(count);
    std::ranges::stable_partition(strangers, [&](const Profile& stranger) {
        return std::ranges::none_of(profiles, [&](const Profile& known) { return known->Name == stranger->Name; });
    });
    for (const Profile& stranger : strangers | std::views::drop(missing)) Destroy(stranger);
    strangers.resize(size_t(missing));
    std::ranges::copy(strangers, std::back_inserter(profiles));
}

void PlayerProfileGenerator::DressDifferently(const std::vector<Profile>& profiles, size_t known) {
    const Ref<CardData> shared = EventCharacters::TryGetFomoCharacterCard();  // an event shows it on several
    Cards worn, free = CardsForBots();
    const auto isWorn = [&](const PlayerProfile::Card& card) { return std::ranges::find(worn, card) != worn.end(); };
    for (const Profile& profile : profiles) worn.push_back(profile->GetCard(CardType::Character));
    std::erase_if(free, [&](const auto& card) { return card->Type() != CardType::Character || isWorn(card); });
    worn.clear();
    for (const Profile& profile : profiles) {
        const Ref<CardData> own = profile->GetCard(CardType::Character);
        if (worn.size() >= known && own != shared && isWorn(own) && !free.empty()) {
            profile->Update(free.front());
            free.erase(free.begin());
        }
        worn.push_back(profile->GetCard(CardType::Character));
    }
}

// A quarter of them shows no picture; the last one always does.
void PlayerProfileGenerator::HideSome(std::vector<Profile>& profiles, const PlayerProfile::Sprite& anonymous) {
    constexpr int Fewest = 4, MostTries = 2;
    const int count = int(profiles.size()), hidden = count < Fewest ? 0 : count / 4;
    const auto draw = [&](int from) { return profiles[size_t(Random::Range(from, count - 1))]; };
    for (int i = 0, tries = 0; i < hidden; ++i) {
        Profile profile = draw(i);
        while (profile->Picture == anonymous && tries++ < MostTries) profile = draw(i);
        profile->Picture = anonymous;
    }
}

void PlayerProfileGenerator::AssignRandomBotCards(PlayerProfile& profile) {
    AssignRandomBotCards(profile, CardsForBots());
}

void PlayerProfileGenerator::AssignRandomBotCards(PlayerProfile& profile, Cards availableCards) {
    if (availableCards.empty()) return;
    for (int i = int(availableCards.size()) - 1; i > 0; --i)
        std::swap(availableCards[size_t(i)], availableCards[size_t(Random::Range(0, i + 1))]);
    Cards chosen;
    for (const CardType type : {CardType::Character, CardType::Floatie, CardType::Glider}) {
        const auto first = std::ranges::find_if(availableCards, [&](const auto& card) { return card->Type() == type; });
        if (first != availableCards.end()) chosen.push_back(*first);
    }
    profile.Update(chosen);
}

}  // namespace flumeway
