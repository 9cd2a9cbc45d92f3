// A bot's ride as a shark, and the end of anybody's where the track ends.
#pragma once

#include "game/race/riders/RiderDuty.h"

namespace flumeway {

class RiderShark : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    void StartBotSharkRide(float speedMultiplier);
    bool TryUseBotSharkPush(float cooldown);  // seconds until it may push again
    void EndBotSharkRide();
    bool IsBotSharkRiding() const { return isRiding; }
    float BotSharkSpeedMultiplier() const { return multiplier; }
    bool TryEndSharkModeAtTrackEnd();  // whether it is no shark any more

private:
    bool isRiding = false;
    float multiplier = 1;
    float _botSharkNextPushTime = 0;  // race time
};

}  // namespace flumeway
