// How the SDK's advertisement module sets the ad network up: beside another mediation, which then shows the
// advertisements and only feeds it with signals, or as the only one (WylMediationAdapter).
#pragma once

#include <map>
#include <string>

namespace flumeway {

enum class WylSetupMode { WithMediation = 0, Standalone = 1 };

struct WylWrapper {
    static void Setup(WylSetupMode mode, bool consent, std::map<std::string, std::string> parameters = {});  // once
};

struct WylMediationInitialization {
    static void OnMediationStarts(bool consent);  // never throws
};

}  // namespace flumeway
