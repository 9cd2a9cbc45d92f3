// Holds the level builder of the current mode: the race-track generator, or the slingshot mode's own.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class SceneManager;

enum class LevelMode { Normal = 0, Slingshot = 3 };
ENUM_NAMES(LevelMode, Normal, Slingshot)

class LevelManager : public SingletonMB<LevelManager> {
    COMPONENT_TYPE(LevelManager, SingletonMB<LevelManager>)

public:
    engine::Ref<SceneManager> DefaultLevelGenerator;        // the race-track generator
    engine::Ref<engine::Component> SlingshotModeGenerator;  // with the same three interfaces
    engine::Ref<ILevelGenerator> LevelGenerator;            // the active ones; none while no level is set up
    engine::Ref<ILevelSettingProvider> LevelSettingsProvider;
    engine::Ref<IPathFallowListener> PathFallowListener;
    LevelMode Mode = LevelMode::Normal;

    void SetNormal();
    void SwitchToNormal();
    void SwitchToSlingshotMode();
    static LevelMode CurrentMode();  // normal where there is no manager
    static bool IsNormalMode() { return CurrentMode() == LevelMode::Normal; }
    static bool HasNormalLevel() { return Registered() && IsNormalMode(); }
    bool IsSlingshotMode() const { return Mode == LevelMode::Slingshot; }
    const TubeList& Tubes() const { return LevelGenerator->Tubes(); }
    float GetTotalTubesLength() const;
    bool IsLoaded() const { return isLoaded; }  // the race's world stands and can be played
    void SetLevelLoaded(bool value) { isLoaded = value; }

protected:
    void OnCreate() override;

private:
    template <class Generator>
    void Use(engine::Ref<Generator> generator);
    bool isLoaded = false;
};

}  // namespace flumeway
