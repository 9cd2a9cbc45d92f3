// Where a floatie and a glider sit on a character's model.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct TransportLocationInfo {
    engine::Vector3 _position;
    engine::Vector3 _rotation;  // degrees
    engine::Vector3 _scale = engine::Vector3::One();
    static const engine::FieldTable& Fields();
};

class TransportLocationData : public SingletonMB<TransportLocationData> {
    COMPONENT_TYPE(TransportLocationData, SingletonMB<TransportLocationData>)

public:
    engine::Vector3 playerHumanoidElevation{0, 0.5f, 0};  // of a rider while it sits on its floatie
    TransportLocationInfo playerIngameBouyHumonoid;
    TransportLocationInfo playerIngameGliderHumonoid;
};

}  // namespace flumeway
