// The way to the map's screen, and the menu's button for it.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ProgressionMapManager : public SingletonMB<ProgressionMapManager> {
    COMPONENT_TYPE(ProgressionMapManager, SingletonMB<ProgressionMapManager>)

public:
    // `onFinish` is called when the screen closes. A request while it is being opened is ignored.
    void OpenProgressionMapScreen(bool showLoadingView, std::function<void()> onFinish = nullptr);

private:
    engine::Task<> OpenScreen(std::function<void()> onFinish);

    bool _isOpeningScreen = false;
};

class ProgressionMapWidgetView : public engine::Component {
    COMPONENT_TYPE(ProgressionMapWidgetView, engine::Component)

public:
    void Callback_OnWidgetButtonClicked();
};

}  // namespace flumeway
