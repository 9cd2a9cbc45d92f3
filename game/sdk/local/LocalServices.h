// Puts stand-ins behind the maker's services on a machine that has none of the real ones. Nothing leaves the machine:
// events stand in analytics.log and reports in crashes.log, beside the stored values.
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct LocalServices {
    static void Add();
    static engine::Task<bool> Connect();  // false: nothing can be reached, and the game goes on without
    static void StartAds();               // as the other company's mediation
    static void Open();                   // the store and the attribution service, once connected
};

}  // namespace flumeway
