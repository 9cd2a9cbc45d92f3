// What the services tell about this build and this device.
#pragma once

#include <string>

namespace flumeway {

struct AppInfo {
    static constexpr const char* ProductName = "Flumeway";
    static constexpr const char* BundleId = "com.tolvex.flumeway";
    static constexpr const char* SdkVersion = "1.0.0";
    static constexpr const char* EngineVersion = "1.0.0";
    static const std::string& DeviceUniqueIdentifier();  // the same on one machine, and of no use to other programs
};

}  // namespace flumeway
