// Runs the power tiers. In a race it feeds a PowerTiersSession with what happens, hands its benefits to the player's
// rider, and turns a full gauge into the shark by filling the power-ups' gauge. Between races it is the way to the
// player's progress, the catalogue and the shops.
//
// There are two modes: with cards, which add effects and open the lower tiers, and with shark upgrades, where there is
// only the shark and it comes by itself.
#pragma once

#include "game/features/powertiers/PowerTiersSession.h"
#include "game/features/powertiers/cards/PowerCardCatalog.h"
#include "game/features/powertiers/progress/PowerLevelShop.h"
#include "game/features/powertiers/progress/SharkUpgradeShop.h"
#include "game/features/powertiers/shark/BotSharks.h"
#include "game/features/powertiers/shark/SharkFormVisual.h"
#include "game/foundation/SingletonMB.h"

#include <memory>

namespace flumeway {

class CharController;
class PowerUpMagnetCollider;

struct PowerTiersSkipReasons {  // why a race has no tiers although the feature is on; for the analytics
    static constexpr std::string_view None = "";
    static constexpr std::string_view GaugeOff = "gauge_off";
    static constexpr std::string_view BeforeFirstAppearance = "before_first_appearance";
    static constexpr std::string_view NotNormalMode = "not_normal_mode";
};

struct PowerTiersGate {
    static std::string_view GetSkipReason(bool isGaugeConfigured, bool isGaugeActive, bool isNormalMode);
};

class PowerTiersRuntime : public SingletonMB<PowerTiersRuntime> {
    COMPONENT_TYPE(PowerTiersRuntime, SingletonMB<PowerTiersRuntime>)

public:
    static constexpr float SharkStartRampMarginSeconds = 0.5f;

    engine::Ref<PowerCardCatalog> catalog;
    engine::Ref<PowerUpMagnetCollider> magnetColliderPrefab;  // with a box
    engine::Ref<engine::SceneObject> sharkCrownPrefab;
    engine::Ref<engine::SceneObject> sharkSparklesPrefab;
    engine::Ref<engine::Sprite> sharkStickerSprite;
    engine::Ref<engine::Sprite> sharkStickerSpeedSprite;
    engine::Ref<engine::Sprite> sharkStickerMegaSprite;

    static const PowerTiersRemoteConfig& Config();
    static bool IsCohortEnabled();
    static bool IsPowerLevelEnabled();  // and the power-ups have their gauge
    static bool IsSharkUpgradesEnabled();

    // The race.
    engine::Event<int, int> TierChanged;        // previous, new
    engine::Event<float> SharkExtended;         // seconds
    static PowerTiersSession* ActiveSession();  // null unless a race with tiers runs
    static bool IsRaceActive() { return ActiveSession() != nullptr; }
    static bool IsSharkUpgradesRace() { return IsRaceActive() && ActiveSession()->IsSharkUpgradesMode; }
    static int Tier() { return IsRaceActive() ? ActiveSession()->Gauge.Tier() : 0; }
    PowerTiersSession* Session() const { return _session.get(); }  // of the last race too; null where it had no tiers
    std::string_view SkipReason() const { return _skipReason; }
    float SharkTriggerTime() const { return _sharkTriggerTime; }  // race time of the last activation
    const BotSharkRide& BotShark() const { return _botShark; }

    // Told by the power-ups.
    void BeginRace();
    void OnSharkActivated();
    void OnSharkStarted();
    void OnSharkCancelled();

    // The shark's looks.
    engine::Ref<engine::Sprite> GetSharkSticker(SharkForm form) const;
    engine::Ref<engine::Sprite> CurrentSharkSticker() const {
        return GetSharkSticker(_session ? _session->sharkForm : SharkForm::Starter);
    }
    SharkFormVisual::Regalia SharkRegalia() const { return {sharkCrownPrefab, sharkSparklesPrefab}; }

    // Between races.
    PowerLevelProgress& Progress();  // read at its first use; changes stay in memory until they are saved
    void SaveProgress() { PowerLevelStore::Save(Progress().Data); }
    void SavePurchase();  // reaches the disk with this frame
    void ResetProgress();
    const PowerCardCatalogData& CatalogData();  // the remote one where that is sound
    PowerLevelShop& Shop() { return _shop; }
    SharkUpgradeShop& SharkShop() { return _sharkShop; }
    SharkUpgradeProgress SharkUpgrades() { return {Progress().Data, SharkUpgradeSettings::From(Config())}; }
    int LevelsLeft();  // of the powers, or of the shark where it is upgraded
    static SharkLevelSettings SharkLevels() { return SharkLevelSettings::From(Config()); }
    void RefreshPowersBadge();

protected:
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void OnLateFrame() override { _botShark.Visual.Pin(); }
    void OnDestroy() override { _botShark.Visual.Dispose(); }

private:
    void CreateSession();
    void DressPlayerShark(SharkForm form);
    void ListenToPlayer();
    void Charge(void (PowerTiersSession::*gain)());
    bool CanCharge() const;
    bool IsRacing() const;
    void Tick();
    void ApplySpeed(CharController& rider);
    void UpdateLaunch(CharController& rider);
    void UpdateMagnet(CharController& rider, float radius);
    bool IsClearForSharkModeStart(const CharController& rider) const;
    void FireAutoShark();
    void OnSharkTutorialDone();
    void OnPlayerKill(int kills, engine::Ref<CharController> victim);
    void OnTierChanged(int previous, int tier);
    void EndRace();
    void EndRaceEffects();

    std::unique_ptr<PowerTiersSession> _session;
    std::string_view _skipReason;
    float _sharkTriggerTime = 0;
    bool _isSharkFormDressed = false;
    bool _isRaceOver = false;
    bool _isFinishJump = false;
    bool _isStartChargePending = false;
    bool _hadPerfectStart = false;  // in the countdown
    bool _isPerfectStartPending = false;
    bool _wasOnTube = true;
    bool _isSharkTutorialCompleted = false;  // in this race
    engine::Ref<CharController> _listenedRider;
    engine::Ref<PowerUpMagnetCollider> _magnet;
    BotSharkRide _botShark{*this};

    std::optional<PowerLevelProgress> _progress;
    std::optional<PowerCardCatalogData> _catalogData;
    PowerLevelShop _shop{*this};
    SharkUpgradeShop _sharkShop{*this};
};

}  // namespace flumeway
