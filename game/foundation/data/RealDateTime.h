// The clock of everything that is timed: the device's local time, shifted by the offsets that tests of dated
// features set. While its component stands it also finds out whether the net can be reached.
#pragma once

#include "engine/core/DateTime.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class RealDateTime : public SingletonMB<RealDateTime> {
    COMPONENT_TYPE(RealDateTime, SingletonMB<RealDateTime>)

public:
    static constexpr const char* ResponseHeader = "Date";

    std::string GoogleTimeUrl =
        "https://example.com/";  // any page that answers with the header above; empty: nobody is asked

    static engine::DateTime LocalNow();
    static bool IsSynced();  // the net answered since the component started

    engine::Task<> TrySyncTimeWithGoogle();

protected:
    void OnStart() override;

private:
    engine::Task<> SyncUntilReached(engine::CancelToken life);
    bool isSynced = false;
    std::string lastProblem;  // told once, though it is tried every three seconds
};

}  // namespace flumeway
