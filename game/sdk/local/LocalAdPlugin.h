// Stands in for the ad network's plug-in. Its messages come from another thread, as the real one's do; its
// advertisements are the pages of SimulatedAds, and take the same told answers ("load", "interstitial", "rewarded").
#pragma once

#include <map>
#include <string>

namespace flumeway {

struct LocalAdPlugin {
    static void AddClass();
    static void Send(const std::string& message);                 // as it is, to whoever has initialised the plug-in
    static const std::map<std::string, std::string>& Settings();  // what it was told; the last signals under "signals"
};

}  // namespace flumeway
