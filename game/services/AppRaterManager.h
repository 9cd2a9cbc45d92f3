// Asks the player for a rating at a good moment: in the main menu, after some cups, best right after one was won.
// The maker's rater adds conditions of its own.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class AppRaterManager : public engine::Component {
    COMPONENT_TYPE(AppRaterManager, engine::Component)

public:
    static bool WasAppRaterJustTriggered(int thresholdSeconds);
    static int GetCupThreshold(bool isVariantActive);

protected:
    void OnStart() override;

private:
    static void RecordRaceStart();
    static void TryShowOnMainMenu();
};

}  // namespace flumeway
