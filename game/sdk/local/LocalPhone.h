// Stand-ins for the phone's classes that identities are made from. Shared preferences are JSON files in the folder
// "shared_prefs" beside the stored values, or live only in memory where nothing is stored. Tests set the rest.
#pragma once

#include "game/sdk/platform/AndroidBridge.h"

#include <optional>

namespace flumeway {

struct LocalPhone {
    bool hasActivity = true;
    int failingCommits = 0;          // so many of the next ones
    int applicationFlags = 1 << 15;  // backups are allowed
    std::string backupAgentName = "com.tolvex.identity.StickyIdBackupAgent";
    int backupRequests = 0;  // so far

    // The device's own ids; empty: it has none.
    AndroidValue::Bytes drmId;
    std::string servicesId;
    std::string androidId;

    static LocalPhone& Get();
    static void AddClasses();
};

}  // namespace flumeway
