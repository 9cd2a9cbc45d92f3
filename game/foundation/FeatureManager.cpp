#include "game/foundation/FeatureManager.h"

#include "engine/core/Static.h"
#include "engine/scene/Scene.h"
#include "game/foundation/RemoteProfile.h"

namespace flumeway {

using engine::Ref;

FIELDS(FeatureManager, _configuration)

namespace {

engine::Static<Ref<FeatureManager>> _instance;

}  // namespace

void FeatureManager::OnCreate() {
    if (*_instance) return engine::Destroy(&Owner());
    *_instance = this;
    engine::Scenes::KeepAcrossLoads(Owner());
}

void FeatureManager::Start(std::string_view profile, int currentLevel) {
    if (!*_instance) {
        engine::SceneObject& object = engine::SceneObject::CreateInactive("FeatureManager");
        FeatureManager& manager = object.AddComponent<FeatureManager>();
        const Ref<FeatureConfiguration> configuration = new FeatureConfiguration;
        engine::WhenDestroyed(manager, [configuration] { engine::Destroy(configuration); });
        manager._configuration = configuration;
        object.SetActive(true);
    }
    RemoteProfile::Use(profile);
    Configuration().ReadRecords([](FeatureConfig& record) { RemoteProfile::Current().Fill(record); });
    Initialize([currentLevel] { return currentLevel; }, [currentLevel] { return currentLevel; });
}

void FeatureManager::Initialize(std::function<int()> currentLevel, std::function<int()> completedRaces) {
    const Ref<FeatureManager> manager = *_instance;
    manager->_currentLevelFunc = std::move(currentLevel);
    manager->_completedRacesFunc = std::move(completedRaces);
}

int FeatureManager::CurrentLevel() {
    const FeatureManager* const manager = _instance->Get();
    return manager && manager->_currentLevelFunc ? manager->_currentLevelFunc() : 0;
}
int FeatureManager::CompletedRaces() {
    const FeatureManager* const manager = _instance->Get();
    return manager && manager->_completedRacesFunc ? manager->_completedRacesFunc() : 0;
}

FeatureConfiguration& FeatureManager::Configuration() { return *(*_instance)->_configuration; }
FeatureConfiguration* FeatureManager::ConfigurationOrNone() {
    const FeatureManager* const manager = _instance->Get();
    return manager ? manager->_configuration.Get() : nullptr;
}

std::map<std::string, std::string> FeatureManager::GetFeatureTypes(FeatureConfiguration& configuration) {
    std::map<std::string, std::string> types;
    for (const auto& [name, feature] : configuration.Features()) types.emplace(name, feature->RecordType());
    return types;
}

}  // namespace flumeway
