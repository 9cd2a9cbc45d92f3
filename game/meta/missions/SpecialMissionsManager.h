// The dated event with missions of its own.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

// Gives the event one shared entry point: callers ask about its intro screen and request its
// missions screen here, handing over a callback with the request.
class SpecialMissionsManager : public SingletonMB<SpecialMissionsManager> {
    COMPONENT_TYPE(SpecialMissionsManager, SingletonMB<SpecialMissionsManager>)

public:
    bool ShouldAutoOpenIntroScreen() const;
    void RefreshEventState();
    void MarkIntroScreenShown();
    void OpenSpecialMissionsScreen(bool showLoadingView, std::function<void()> onFinish, bool manualOpen,
                                   std::string_view source, bool skipTracking);
};

}  // namespace flumeway
