// What the player allows the services to do.
#pragma once

#include <functional>

namespace flumeway {

class IPrivacyCore {
public:
    virtual ~IPrivacyCore() = default;
    virtual bool AdsConsentGranted() const = 0;
    virtual bool AnalyticsConsentGranted() const = 0;
    virtual void OpenPrivacySettings(std::function<void()> onClosed) = 0;
};

}  // namespace flumeway
