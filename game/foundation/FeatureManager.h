// Where everybody asks for the features' records and for the player's progression level.
#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/FeatureConfiguration.h"

namespace flumeway {

class FeatureManager : public engine::Component {
    COMPONENT_TYPE(FeatureManager, engine::Component)

public:
    engine::Ref<FeatureConfiguration> _configuration;

    // A manager with the features of a profile: for tests, and for tools that run without the boot.
    static void Start(std::string_view profile, int currentLevel = 0);
    static void Initialize(std::function<int()> currentLevel, std::function<int()> completedRaces);
    static int CurrentLevel();  // 0 before the boot
    static int CompletedRaces();
    static FeatureConfiguration& Configuration();  // throws NoneReference without a manager; see HasConfiguration
    static FeatureConfiguration* ConfigurationOrNone();
    static bool HasConfiguration() { return ConfigurationOrNone(); }
    // Whether a feature is offered to this player now; false before the configuration exists.
    //     if (FeatureManager::IsOn(&FeatureConfiguration::SmartBots)) ...
    template <class T>
    static bool IsOn(Feature<T> FeatureConfiguration::*feature) {
        const FeatureConfiguration* const features = ConfigurationOrNone();
        return features && bool(features->*feature);
    }
    // The type of each field's record.
    static std::map<std::string, std::string> GetFeatureTypes(FeatureConfiguration& configuration);

protected:
    void OnCreate() override;

private:
    std::function<int()> _currentLevelFunc;
    std::function<int()> _completedRacesFunc;
};

}  // namespace flumeway
