// Ends races while the elimination rule is off: the victory canvas counts the gold, its buttons pay it, and the menu
// follows. Only the winner moves on in the cup.
#pragma once

#include "engine/scene/Component.h"
#include "game/meta/cups/results/ResultPress.h"

namespace flumeway {

class VictoryScreenReworkCanvasSetup;

class PlainRaceResult : public engine::Component {
    COMPONENT_TYPE(PlainRaceResult, engine::Component)

public:
    std::string canvasAddress;  // of its template

protected:
    void OnStart() override;

private:
    void OnLandedInPool();
    void Collect();
    void CollectTwice();
    void OnVideoEnded(int coins);  // 0: it was not watched
    void Leave();

    engine::Ref<VictoryScreenReworkCanvasSetup> canvas;
    int coinsEntry = 0;  // in the ledger
    ResultPress press;
};

}  // namespace flumeway
