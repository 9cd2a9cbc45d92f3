#include "game/race/rivals/BotManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/interface/RandomizePseudo.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/special/SpecialMissionsFomoBotCharacters.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotsConfiguration.h"
#include "game/race/rivals/SmartBotBehaviorProfile.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(BotManager, smartBotsConfiguration)

namespace {

void LeaveTrack(const BotController& bot) {
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->PathFallowListener)
        level->PathFallowListener->RemoveFollower(bot.characterController->pathFollower);
}

}  // namespace

// The pool.

BotManager::Bot BotManager::MakeBot() {
    const Ref<SceneObject> model = smartBotsConfiguration->GetPrefab(0);
    if (!model) return nullptr;
    return Copy(*model, {}, {}, &Owner()).GetComponent<BotController>();
}

void BotManager::PrewarmPool(int count) {
    while (smartBotsConfiguration && int(_botPool.size()) < count) {
        const Bot bot = MakeBot();
        if (!bot) return;
        bot->Owner().SetActive(false);
        _botPool.push_back(bot);
    }
}

BotManager::Bot BotManager::TakeBot() {
    const Bot bot = TakeAnyBot();
    if (bot && std::ranges::find(_botOrder, bot) == _botOrder.end()) _botOrder.push_back(bot);
    return bot;
}

BotManager::Bot BotManager::TakeAnyBot() {
    if (_botPool.empty()) return MakeBot();
    const Bot bot = _botPool.back();
    _botPool.pop_back();
    if (!bot) return TakeAnyBot();
    bot->Owner().SetPlace({}, {});
    bot->Owner().SetActive(true);
    return bot;
}

// Who was made first moves first, which decides between two who arrive in one step. So each race takes them in the order
// of the first.
void BotManager::ReturnBotsToPool() {
    PutBotsBack();
    std::erase_if(_botPool, [this](const Bot& bot) { return std::ranges::find(_botOrder, bot) != _botOrder.end(); });
    _botPool.insert(_botPool.end(), _botOrder.rbegin(), _botOrder.rend());
}

void BotManager::PutBotsBack() {
    for (const Bot& bot : Bots) {
        if (!bot) continue;
        LeaveTrack(*bot);
        bot->EndRevival();
        bot->Owner().SetActive(false);
        _botPool.push_back(bot);
    }
    Bots.clear();
}

void BotManager::DestroyAllBots() {
    for (const Bot& bot : Bots) {
        if (!bot) continue;
        LeaveTrack(*bot);
        Destroy(&bot->Owner());
    }
    for (const Bot& bot : _botPool)
        if (bot) Destroy(&bot->Owner());
    Bots.clear();
    _botPool.clear();
    _botOrder.clear();
}

// How they behave.

BotManager::CupRace BotManager::CurrentCupRace() {
    const RaceInCups& race = RaceInCups::Current().value();
    return {race.cupNumber, race.raceInCup - 1};
}

std::optional<ProfileShares> BotManager::GetProfileDistributionForRace(int cup, int race) {
    if (!FeatureManager::HasConfiguration()) return std::nullopt;
    const FeatureConfiguration& features = FeatureManager::Configuration();
    return features.SmartBots ? features.SmartBots.Config().GetProfileDistributionForRace(cup, race)
                              : features.FairRubberbanding.Config().GetProfileDistributionForRace(cup, race);
}

Ref<SmartBotBehaviorProfile> BotManager::GetBotProfile(int index) const {
    const auto& profiles = smartBotsConfiguration->Profiles;
    return size_t(index) < profiles.size() ? profiles[size_t(index)] : nullptr;
}

void BotManager::ChooseBehaviors(const ProfileShares& shares, int count) {
    _cachedBehaviorProfiles.clear();
    int index = 0;
    for (const float share : {shares.passive, shares.neutral, shares.competitive, shares.aggressive})
        if (const Ref<SmartBotBehaviorProfile> profile = GetBotProfile(index++))
            _cachedBehaviorProfiles.insert(_cachedBehaviorProfiles.end(),
                                           size_t(Max(0, RoundToInt(share * float(count)))), profile);
    RaceDeterminism::Shuffle(RaceDeterminism::BotSpawnStream, _cachedBehaviorProfiles);
}

void BotManager::SpawnBots(int count) {
    PutBotsBack();
    if (count <= 0 || !smartBotsConfiguration) return;
    const CupRace now = CurrentCupRace();
    const std::optional<ProfileShares> shares = GetProfileDistributionForRace(now.cup, now.race);
    if (!shares) return Log::Error("Bots Profile Distribution is null");
    if (_botsCountOverride >= 1) count = Min(_botsCountOverride, GameManager::LargestField() - 1);
    ChooseBehaviors(*shares, count);
    for (int i = 0; i < count; ++i) {
        const Bot bot = TakeBot();
        if (!bot) continue;
        const bool isChosen = size_t(i) < _cachedBehaviorProfiles.size();
        bot->SetBehaviorProfile(isChosen ? _cachedBehaviorProfiles[size_t(i)] : GetBotProfile(0));
        Bots.push_back(bot);
    }
}

// Who they are, and where they stand.

bool BotManager::ShouldUseEliminationQualifiedProfiles() {
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    return LevelManager::IsNormalMode() && elimination && elimination->IsEnabled() && !elimination->IsFirstRace();
}

// Who came through the last round, and strangers in the place of those whom nobody remembers: after a restart that is
// everybody, after a lost final all but three.
std::vector<Ref<PlayerProfile>> BotManager::GetBotProfiles(int count) {
    std::vector<Ref<PlayerProfile>> profiles;
    if (ShouldUseEliminationQualifiedProfiles()) profiles = EliminationRaceManager::Instance()->GetQualifiedPlayers();
    for (Ref<PlayerProfile>& profile : profiles) profile = profile->Clone();  // each bot owns its own
    std::ranges::reverse(profiles);
    PlayerProfileGenerator::AddStrangers(profiles, count);
    return profiles;
}

// Bots that don't start ahead of the player stand behind, the first one nearest.
void BotManager::InitializeBots(int playerPosition, float playerOffset) {
    const int count = int(Bots.size());
    if (count == 0) return;
    const std::vector<Ref<PlayerProfile>> profiles = GetBotProfiles(count);
    const bool isQualified = ShouldUseEliminationQualifiedProfiles();
    const Ref<CardData> ofEvent = SpecialMissionsFomoBotCharacters::TryGetFomoCharacterCard();
    for (int i = 0; !isQualified && i < Min(count, int(profiles.size())); ++i)
        if (const Ref<PlayerProfile> before = Bots[size_t(i)]->Profile) {  // its skin is on already
            const Ref<CardData> worn = before->GetCard(CardType::Character);
            const bool isForEvent = ofEvent && profiles[size_t(i)]->GetCard(CardType::Character) == ofEvent;
            if (worn && worn != ofEvent && !isForEvent) profiles[size_t(i)]->Update(worn);
        }
    const size_t known = isQualified ? EliminationRaceManager::Instance()->GetQualifiedPlayers().size() : 0;
    PlayerProfileGenerator::DressDifferently(profiles, known);
    const float spacing = GameManager::GetStartGridSpacing();
    float ahead = playerOffset, behind = playerOffset;
    for (int i = 0; i < count; ++i) {
        BotController& bot = *Bots[size_t(i)];
        const Ref<PlayerProfile> before = bot.Profile;
        bot.SetProfile(profiles.at(size_t(i)));
        if (before) Destroy(before.Get());
        bot.SetDifficultySpeed(0);
        bot.InitBot(i, count - i < playerPosition ? ahead += spacing : behind -= spacing, 0);
    }
}

// What the race wants of all.

void BotManager::StartBots() {
    for (const Bot& bot : Bots) bot->StartBot();
}

void BotManager::ActivateBots(bool isActive, bool enableControl) {
    for (const Bot& bot : Bots) {
        bot->Owner().SetActive(isActive);
        if (enableControl) bot->EnableControl();
        else bot->DisableControl();
    }
}

void BotManager::PauseBots(bool paused) {
    for (const Bot& bot : Bots) bot->characterController->Pause(paused);
}

void BotManager::FreezeBots() {
    for (const Bot& bot : Bots) {
        bot->characterController->FreezeCharacter();
        bot->characterController->pathFollower->StopFollow();
        bot->DisableControl();
    }
}

void BotManager::UnfreezeBots() {
    for (const Bot& bot : Bots) {
        bot->characterController->UnFreezeCharacter();
        bot->characterController->pathFollower->StartFollow();
        bot->EnableControl();
    }
}

}  // namespace flumeway
