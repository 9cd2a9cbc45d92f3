// {"skyline": "City", "detail": 0} forces an arm of the skyline experiment (or "Off", "Seeds", "RemoteConfig") from the
// next race on; {"print": "skyline"} gives the present race's record.
#pragma once

namespace flumeway {

struct SkylineSteps {
    static void Add();
};

}  // namespace flumeway
