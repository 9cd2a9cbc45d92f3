// Script steps for missions and leagues.
//
//     {"xp": 2000}             is gained
//     {"mission": 1}           that slot's mission is done; with "event": true, the event's
//     {"print": "missions"}    slots, medals, the event and the league
#pragma once

namespace flumeway {

struct MissionSteps {
    static void Add();
};

}  // namespace flumeway
