// The one door to the maker's services: remote configuration, advertisements, purchases, analytics, crash reports.
#pragma once

#include "game/foundation/RemoteProfile.h"

#include <exception>

namespace flumeway {

class TolvexBrume {
public:
    // The configured record of the type; its defaults where the configuration says nothing.
    template <class T>
    static T GetItemOrDefault() {
        T record;
        RemoteProfile::Current().Fill(record);
        return record;
    }

    // Reports what was caught; the caller goes on.
    static void LogException(std::exception_ptr error);
    template <class Error>
        requires std::is_base_of_v<std::exception, Error>
    static void LogException(const Error& error) { LogException(std::make_exception_ptr(error)); }
};

}  // namespace flumeway
