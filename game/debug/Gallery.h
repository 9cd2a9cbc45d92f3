// Stages for people who work on the look: the slide with riders, a flight, the pool, the menu, and one island in
// every light. Each is a scene below content/scenes/ whose name begins with "gallery".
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
    bool moves = false;  // the camera rides along, for measuring

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    float way = 0;
};

}  // namespace flumeway
