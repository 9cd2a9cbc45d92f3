// Ends races while the elimination rule is off: once the rider has come up from his dive, the victory canvas counts the
// gold, its buttons pay it, and the pack of a won cup and the menu follow. Who is among the first moves on in the cup, by
// its own places.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"
#include "game/meta/cups/results/ResultPress.h"

namespace flumeway {

class VictoryScreenReworkCanvasSetup;

class PlainRaceResult : public engine::Component {
    COMPONENT_TYPE(PlainRaceResult, engine::Component)

public:
    std::string canvasAddress;  // of its template
    float secondsOfDive = 5.2f;

protected:
    void OnStart() override;

private:
    void OnLandedInPool();
    void Show(int position, float partOfCup);
    void OnMainMenu() { dive.Cancel(); }  // the player has left
    void Collect();
    void CollectTwice();
    void OnVideoEnded(bool isWatched);
    void Leave();

    engine::TweenHandle dive;
    engine::Ref<VictoryScreenReworkCanvasSetup> canvas;
    ResultPress press;
};

}  // namespace flumeway
