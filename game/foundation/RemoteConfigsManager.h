// Remote records outside the features: each is read once a launch, and may come whole as one JSON text.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct CameraPositionRemoteConfig;

struct RemoteConfig {
    std::string JsonText;  // the whole record, when the service delivers it so
    static const engine::FieldTable& Fields();
};

class RemoteConfigsManager : public SingletonMB<RemoteConfigsManager> {
    COMPONENT_TYPE(RemoteConfigsManager, SingletonMB<RemoteConfigsManager>)

public:
    RemoteConfigsManager();
    ~RemoteConfigsManager() override;
    const CameraPositionRemoteConfig& GetCameraPositionRemoteConfig() const { return *cameraPositionRemoteConfig; }

protected:
    void OnCreate() override;

private:
    std::unique_ptr<CameraPositionRemoteConfig> cameraPositionRemoteConfig;
};

}  // namespace flumeway
