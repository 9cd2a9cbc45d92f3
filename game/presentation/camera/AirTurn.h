// How fast the followed rider turns in the air, in degrees per second.
#pragma once

namespace flumeway {

class AirTurn {
public:
    void Forget();  // the next sample is the first
    void Sample(float yaw);
    float Rate() const { return AirYawRateDegPerSec; }

private:
    float AirYawRateDegPerSec = 0, _smoothedAirYawRateDegPerSec = 0;
    float _prevAirYaw = 0;
    bool _hasAirYawSample = false;
};

}  // namespace flumeway
