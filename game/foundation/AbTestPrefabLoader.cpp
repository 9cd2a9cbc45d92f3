#include "game/foundation/AbTestPrefabLoader.h"

#include "game/foundation/ABTestLoader.h"

namespace flumeway {

using namespace engine;

FIELDS(AbTestPrefabConfig::Entry, GroupNumber, Prefab)
FIELDS(AbTestPrefabConfig, _entries, _defaultObject)
FIELDS(AbTestPrefabLoader, _animatedFovConfig, _playerControllerConfig, _cameraControllerConfig)

Ref<SceneObject> AbTestPrefabConfig::GetPrefab(int group) const {
    const auto entry = std::ranges::find(_entries, group, &Entry::GroupNumber);
    if (entry != _entries.end() && entry->Prefab) return entry->Prefab;
    Log::Error("Ab test Prefab or Entry for {0} in ab test not found", group);
    return _defaultObject;
}

void AbTestPrefabConfig::CreateObject(int group) const {
    if (const Ref<SceneObject> prefab = GetPrefab(group)) Copy(*prefab);
}

void AbTestPrefabLoader::Load() {
    if (std::exchange(_isLoaded, true)) return;
    _animatedFovConfig.CreateObject(0);
    _cameraControllerConfig.CreateObject(0);
    _playerControllerConfig.CreateObject(0);
}

void LoadTemplateObjects() {
    const Ref<ABTestLoader> boot = ABTestLoader::Registered();
    if (boot && boot->PrefabLoader()) boot->PrefabLoader()->Load();
}

}  // namespace flumeway
