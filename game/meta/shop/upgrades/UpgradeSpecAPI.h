// What the levels of the old upgrades are worth, and the income
// that gathers while the player is away. Idle under HybridMeta.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/DataAsset.h"
#include "engine/interface/Label.h"

namespace flumeway {

class DamageSystem : public engine::DataAsset {
    OBJECT_TYPE(DamageSystem, engine::DataAsset)
public:
    float startingDamage = 10, increaseAmount = 2;

    float GetPercentageByProgress(int level) const {
        return level < 1 ? 0 : startingDamage + increaseAmount * float(level - 1);
    }
};

class PassiveIncomeSystem : public engine::DataAsset {
    OBJECT_TYPE(PassiveIncomeSystem, engine::DataAsset)
public:
    struct Income {
        int gold = 0;
        int percentage = 0;  // of the way from the shortest absence that counts to the longest
    };

    float startingGoldPerMinute = 1, increaseAmount = 0.5f;
    float minTimeInMinutes = 10, maxTimeInMinutes = 480;
    int multiplier = 3;  // for a video

    Income CalculateGold(engine::TimeSpan absence, int level) const;
};

class ClaimButton : public engine::Component {
    COMPONENT_TYPE(ClaimButton, engine::Component)
public:
    using Part = engine::Ref<engine::SceneObject>;

    struct SpriteList {
        int index = 0;
        int percentage = 0;  // up to which the picture stands
        static const engine::FieldTable& Fields();
    };

    engine::Ref<engine::Label> goldAmountText, claimAmountText, claimMultiplierAmountText;

    void Claim();
    void Pay(int amount) const;
    void SetCoinImageActive(int percentage);

protected:
    void OnFrame() override;

private:
    Part rewardedClaimButton, coinParticles;
    std::vector<SpriteList> objectList;
    std::vector<Part> objects;  // one for each of them
};

class UpgradeSpecAPI : public engine::Component {
    COMPONENT_TYPE(UpgradeSpecAPI, engine::Component)
public:
    static constexpr std::string_view KEY_PASSIVE_INCOME_TIME_VAL = "PassiveIncomeSpecLastEntrance";

    static int GetGlideSpecProgress();  // these two as they were when the race began
    static float GetDamageSpecProgress();
    static int GetPassiveIncomeSpecProgress();  // what waits to be claimed

    void Reward();  // pays it multiplied

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnRaceStart();
    void ShowIncome();

    engine::Ref<DamageSystem> damageSystem;
    engine::Ref<PassiveIncomeSystem> passiveIncomeSystem;
    engine::Ref<engine::SceneObject> claimPopup;
    engine::Ref<ClaimButton> claimButton;
    engine::Ref<engine::Label> multiplierText;
};

}  // namespace flumeway
