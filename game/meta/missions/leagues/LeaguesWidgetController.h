// Tells both leagues' widgets of every change. On the main menu its own widget counts a gain up; anywhere else a
// floating one slides in for that, and away again.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class LeaguesWidgetView;

class LeaguesWidgetController : public SingletonMB<LeaguesWidgetController> {
    COMPONENT_TYPE(LeaguesWidgetController, SingletonMB<LeaguesWidgetController>)

public:
    using Object = engine::Ref<engine::SceneObject>;

    void Initialize();                        // by the leagues' manager, whose scene comes later
    Object GetStaticXpIconTransform() const;  // where experience flies to

protected:
    void OnFrame() override;

private:
    void OnStateUpdated(bool isXpChange);
    engine::Routine ShowGain();
    void MoveTo(const Object& place, engine::Ease ease);

    engine::Ref<LeaguesWidgetView> _view;
    Object _shownAnchor;            // where it comes to
    Object _anchor;                 // and from
    Object _staticXpIconTransform;  // where its icon is while it is shown
    engine::RoutineHandle showing;
    engine::TweenHandle _moveHandle;
};

}  // namespace flumeway
