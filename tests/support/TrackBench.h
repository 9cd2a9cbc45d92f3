// A race track without a race round it: the generator with its content, and the managers that it asks.
#pragma once

#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

class TrackBench {
public:
    explicit TrackBench(std::string_view profile = "defaults") {
        engine::Loop::Restart();
        engine::Assets::Mount("content");
        engine::Graphics::Start();  // knows how to load models
        FeatureManager::Start(profile);
        race = &engine::SceneObject::Create("Race").AddComponent<RaceManager>();
        engine::SceneObject::Create("Game").AddComponent<GameManager>().SetEnabled(false);  // no races are prepared
        track = engine::Copy(*engine::Assets::Template("track/track")).GetComponent<SceneManager>();
        engine::SceneObject& levels = engine::SceneObject::CreateInactive("Levels");
        levels.AddComponent<LevelManager>().DefaultLevelGenerator = track;
        levels.SetActive(true);
        LevelManager::Instance()->SetLevelLoaded(true);  // no world to wait for
    }
    ~TrackBench() { engine::Loop::Restart(); }

    SceneManager& Track() const { return *track; }
    RaceManager& Race() const { return *race; }

    // Begins a track; Finish lays it to its end. Races count from 0: the third and later ones are generated.
    void Begin(uint32_t seed, int raceNumber = 2) {
        LevelRandom::Set(seed);
        race->raceNumber = raceNumber;
        ColorManager::Instance()->Init();
        track->Generate();
    }
    bool Finish(int mostFrames = 2000) {
        for (int i = 0; i < mostFrames && !track->IsTrackComplete(); ++i) engine::Loop::RunFrame(1.0f / 60);
        return track->IsTrackComplete();
    }
    const TubeList& Generate(uint32_t seed, int raceNumber = 2) {
        Begin(seed, raceNumber);
        Finish();
        return track->Tubes();
    }

private:
    engine::Ref<RaceManager> race;
    engine::Ref<SceneManager> track;
};

}  // namespace flumeway
