// What steers a rider in the air: the finger, and the glider once it is open.
#pragma once

#include "game/race/riders/RiderDuty.h"
#include "game/race/riders/RiderStatus.h"

namespace flumeway {

class AirSteering : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    void ControlInAir(float rot, float tilt);
    void OpenGlider();
    void RotateGlider(float xRot);
    void LeaveRide();  // who rode on another racer sails on
    CharRidingStatus charRidingStatus() const { return ridingStatus; }
    void CloseGlider() { isGliderOpened = false; }
    bool IsGliderOpened() const { return isGliderOpened; }

private:
    bool isGliderOpened = false;
    CharRidingStatus ridingStatus = CharRidingStatus::Normal;
    float currentTilt = 0;
};

}  // namespace flumeway
