#include "engine/picture/StudioLight.h"

#include "engine/picture/Camera.h"

namespace engine {

FIELDS(StudioLight, settings)

const EnvironmentSettings& StudioLight::SeenBy(const Camera& camera) {
    const Ref<StudioLight> own = camera.GetComponent<StudioLight>();
    return own ? own->settings : Environment::Current();
}

}  // namespace engine
