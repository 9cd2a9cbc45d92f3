// The bots of a race. They rest in a pool between races; each race gives every bot a way to behave and somebody to be.
//
// A smart rival has two minds. `BotBrain` steers, in steps, by what `DotsBotSensors` felt and by the chances of its
// profile (to avoid, to bump, to jump). `SmartBotRubberBanding` gives its speed: the player's own, plus or minus what
// leads it to a place around him that changes every few seconds. So nobody steers past anybody: who overtakes is faster
// for a while. Near the end the leader is the rival to beat, and whoever wins too often is chased.
//
// Plain rivals have `RubberBandingManager` instead. `presentation/world/ElbowRoom` parts only the pictures.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <optional>

namespace flumeway {

class BotController;
class BotsConfiguration;
class PlayerProfile;
class SmartBotBehaviorProfile;
struct ProfileShares;

class BotManager : public SingletonMB<BotManager> {
    COMPONENT_TYPE(BotManager, SingletonMB<BotManager>)

public:
    using Bot = engine::Ref<BotController>;

    engine::Ref<BotsConfiguration> smartBotsConfiguration;
    std::vector<Bot> Bots;  // of this race; hidden ones too

    // A race, in this order.
    void PrewarmPool(int count);  // so many rest from the beginning
    void SpawnBots(int count);
    void InitializeBots(int playerPosition, float playerOffset);
    void StartBots();
    void ActivateBots(bool isActive, bool enableControl);
    void PauseBots(bool paused);
    void FreezeBots();
    void UnfreezeBots();
    void ReturnBotsToPool();
    void DeleteBots() { ReturnBotsToPool(); }  // the level is cleaned up
    void DestroyAllBots();
    void OverrideBotsCount(int count) { _botsCountOverride = count; }  // of every race with bots; -1: as it asks

    struct CupRace {
        int cup = 1;   // from 1
        int race = 0;  // in it, from 0
    };
    static CupRace CurrentCupRace();
    static std::optional<ProfileShares> GetProfileDistributionForRace(int cup, int race);
    engine::Ref<SmartBotBehaviorProfile> GetBotProfile(int index) const;
    static std::vector<engine::Ref<PlayerProfile>> GetBotProfiles(int count);
    static bool ShouldUseEliminationQualifiedProfiles();  // who races goes on from the last race

private:
    void ChooseBehaviors(const ProfileShares& shares, int count);
    Bot TakeBot();
    Bot TakeAnyBot();
    void PutBotsBack();
    Bot MakeBot();

    int _botsCountOverride = -1;
    std::vector<Bot> _botPool;                                                  // the last one is taken next
    std::vector<Bot> _botOrder;                                                 // in which they were first taken
    std::vector<engine::Ref<SmartBotBehaviorProfile>> _cachedBehaviorProfiles;  // of this race's bots
};

}  // namespace flumeway
