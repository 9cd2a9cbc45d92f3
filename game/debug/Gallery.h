// Stages for people who work on the look: the slide with riders, a flight, the pool, the menu, and one island, each in
// every light. Scripts show them alone: {"stage": "Race", "light": "Sunset"}.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

enum class GalleryView { Race, Flight, Pool, Menu, World };
ENUM_NAMES(GalleryView, Race, Flight, Pool, Menu, World)

enum class GalleryLight { Day, Sunset, Night, Snow };
ENUM_NAMES(GalleryLight, Day, Sunset, Night, Snow)

class Gallery : public engine::Component {
    COMPONENT_TYPE(Gallery, engine::Component)

public:
    GalleryView view = GalleryView::Race;
    GalleryLight light = GalleryLight::Day;
    bool hidesOthers = false;  // whatever else the game opens meanwhile

    static void AddSteps();

protected:
    void OnCreate() override;
    void OnLateFrame() override;
};

}  // namespace flumeway
