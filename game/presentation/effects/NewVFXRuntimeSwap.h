// A racer's water and trails: it makes them from their templates, shows the water's spray and boosts as the racer's
// body says, and lets a trail stream from each hand while the racer flies.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class BotTrailColorSettings;
class CharacterRigBoneProfile;
class CharacterTrailFxRootHandSampler;
class CharController;
enum class CharacterStatus;
enum class SlingshotPhase;

class NewVFXRuntimeSwap : public engine::Component {
    COMPONENT_TYPE(NewVFXRuntimeSwap, engine::Component)

public:
    using Transform = engine::Ref<engine::SceneObject>;

    // What its template sets. Each may be missing.
    Transform _waterRideSplashFxRoot, _characterTrailFxRoot;
    Transform _newWaterRideSplashPrefab, _newWaterBoostPrefab, _newWaterBoostPerfectLandingPrefab,
        _newCharacterTrailPrefab;
    float _characterTrailLength = 12;
    engine::Color _playerTrailTintColor = engine::Color::White();  // white: as authored
    engine::Ref<CharacterRigBoneProfile> _rigBoneProfile;
    engine::Vector3 _leftCharacterTrailEmitLocalOffset, _rightCharacterTrailEmitLocalOffset;  // on the figure

    void EnsureSpawned();
    // Both answer yes: the racer hides its older effects.
    bool IsWaterRideSplashVisibilityHandled(bool show);
    bool IsWaterBoostVisibilityHandled(bool show, bool perfectLanding);
    void HideWaterTrails(bool hidden);  // while the racer is seen above the water that it has landed on
    void SetPoolWaterEntered(bool entered);
    void SetCharacterTrailSuppressed(bool suppressed);  // shown elsewhere
    void RefreshCharacterTrailVisibility() { ApplyCharacterTrailVisibility(std::nullopt); }
    void RefreshCharacterTrailEmitPositionsAfterLean() { RefreshCharacterTrailEmitPositions(); }
    void RefreshCharacterTrailEmitPositions();
    void ResetCharacterTrailsForJump();
    static bool ShouldResetTrailsForJump(CharacterStatus previous, CharacterStatus current);
    static bool IsGameplayAirStatus(CharacterStatus status);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    using Racer = engine::Ref<CharController>;
    struct HandTrail {
        Transform object;
        engine::Vector3 appliedOffset;
        engine::Ref<CharacterTrailFxRootHandSampler> Sampler() const;
    };
    Racer FindRacer();
    bool EnsureCharacterTrailPrefabsSpawned();
    void EnsureCharacterTrailsPlaced();
    bool IsCharacterTrailReady(const HandTrail& trail);
    void BindCharacterTrailsOnFxRoot(Transform humanoidRoot);
    void PlaceCharacterTrail(const HandTrail& trail, Transform humanoidRoot, Transform hand, bool left);
    void ApplyCharacterTrailVisibility(std::optional<CharacterStatus> status);
    void UpdateCharacterTrailVisibility(std::optional<CharacterStatus> status);
    bool IsCharacterAirborne(std::optional<CharacterStatus> status);
    void TryApplyCharacterTrailColors();
    void HideLegacyTrails();
    void NotifyCharacterTrailsAirborneShown();

    void OnCharacterStatusChange(Racer racer, CharacterStatus previous, CharacterStatus current);
    void OnFinishJumpStart(Racer racer);
    void OnCharacterInstantiate(Transform skin);
    void OnGliderStateChange(bool opened);
    void OnSlingshotPhaseChanged(SlingshotPhase phase);
    void ListenToOwner();

    Transform _spawnedWaterRideSplash, _spawnedWaterBoost, _spawnedWaterBoostPerfectLanding;
    HandTrail left, right;
    Racer charController;
    Transform _pendingHumanoidRootForTrailBind;  // a skin that came before the trails
    float _baseCharacterScale = 1;
    bool _hasEnsuredWaterTreatmentSpawned = false, _hasEnsuredCharacterTrailsSpawned = false,
         _hasEnsuredTrailEventSubscriptions = false;
    bool _isPoolWaterEntered = false, _isCharacterTrailSuppressed = false, _wasCharacterTrailVisible = false;
    std::string _reportedUnresolvedRigSkinName;  // the last one without hands
};

}  // namespace flumeway
