// The worlds that cups are ridden in, each by the addresses of its pieces.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

// An island's address names a template where it ends in "start" or contains "_fin"; any other names a scene.
struct WorldSettings {
    std::string _id;
    std::string _imageAddress;          // its picture on a cup's card
    std::string _rouletteImageAddress;  // and in the roulette
    std::string _skyboxAddress;         // an EnvironmentAsset, below content/environments
    std::string _startSceneAddress;
    std::string _finishSceneAddress;                   // with the pool; may have variants for sunset and night
    std::string _slingshotOverrideFinishSceneAddress;  // empty: that mode ends on the same island
    std::string _decorAddress;                         // a template that nobody waits for; empty: none
    static const engine::FieldTable& Fields();

    const std::string& Id() const { return _id; }
};

class WorldConfiguration : public engine::DataAsset {
    OBJECT_TYPE(WorldConfiguration, engine::DataAsset)

public:
    std::vector<WorldSettings> _worldSettings;

    const std::vector<WorldSettings>& GetWorldSettings() const { return _worldSettings; }
};

}  // namespace flumeway
