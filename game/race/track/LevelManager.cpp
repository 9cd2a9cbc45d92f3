/*
 * Switches between two level builders and keeps the three interface references pointed at the one
 * that fits the mode. A switch calls on ScoreManager, removes the standing level, changes mode and
 * references, and only then lets GameManager open the menu or generate.
 */
#include "game/race/track/LevelManager.h"

#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(LevelManager, DefaultLevelGenerator, SlingshotModeGenerator)

LevelMode LevelManager::CurrentMode() {
    const Ref<LevelManager> level = Registered();
    return level ? level->Mode : LevelMode::Normal;
}

void LevelManager::OnCreate() {
    SingletonMB::OnCreate();
    SetNormal();
}

template <class Generator>
void LevelManager::Use(Ref<Generator> generator) {
    // A failed dynamic_cast gives null, so a generator that is unset or lacks one of the
    // interfaces leaves that reference empty.
    LevelGenerator = dynamic_cast<ILevelGenerator*>(generator.Get());
    LevelSettingsProvider = dynamic_cast<ILevelSettingProvider*>(generator.Get());
    PathFallowListener = dynamic_cast<IPathFallowListener*>(generator.Get());
}

void LevelManager::SetNormal() {
    Mode = LevelMode::Normal;
    Use(DefaultLevelGenerator);
}

void LevelManager::SwitchToNormal() {
    ScoreManager::Instance()->InitScore(true);
    GameManager::Instance()->RemoveExistingLevel();
    SetNormal();
    GameManager::Instance()->OpenMenu();
}

void LevelManager::SwitchToSlingshotMode() {
    ScoreManager::Instance()->InitScore(true);
    GameManager::Instance()->RemoveExistingLevel();
    // Routines of the track generator would otherwise go on running behind the slingshot level.
    DefaultLevelGenerator->StopAllRoutines();
    Mode = LevelMode::Slingshot;
    Use(SlingshotModeGenerator);
    GameManager::Instance()->GenerateAndPlay();
}

// Needs an active LevelGenerator, because Tubes() dereferences it.
float LevelManager::GetTotalTubesLength() const {
    float length = 0;
    for (const Ref<TubeSceneController>& tube : Tubes()) length += tube->Length();
    return length;
}

}  // namespace flumeway
