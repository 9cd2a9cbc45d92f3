// A page over everything else that stands for what another company would show: an advertisement, the store, the privacy
// settings. Its buttons tell what the stand-in answers; it goes on without waiting for ever.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace flumeway {

class SimulatedPanel : public engine::Component {
    COMPONENT_TYPE(SimulatedPanel, engine::Component)

public:
    struct Page {
        std::string title, icon, message;
        std::vector<std::string> choices;  // from above; the objects of the buttons are named like them
        float seconds = 0;                 // then the first choice is taken; 0: it waits
    };
    // `chosen` gets the place of the choice, once, when the page is gone.
    static void Show(Page page, std::function<void(int)> chosen);

    engine::Ref<engine::Label> title, message, countdown;
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::SceneObject> buttons;

protected:
    void OnFrame() override;

private:
    void Choose(int choice);
    Page page;
    std::function<void(int)> chosen;
    double endsAt = 0;  // unscaled: the game stands still meanwhile
    int shownSeconds = -1;
};

}  // namespace flumeway
