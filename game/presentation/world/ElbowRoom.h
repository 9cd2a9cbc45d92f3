// Bodies may ride inside one another, and what decides a race counts on it. So only their pictures part: each gives way
// to its neighbours, and all to the player, whom nobody covers.
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SmoothMotion.h"
#include "game/presentation/world/Neighbours.h"

namespace flumeway {

class CharController;

class ElbowRoom : public engine::Component {
    COMPONENT_TYPE(ElbowRoom, engine::Component)

public:
    float apart = 2.3f;  // metres between the middles of two pictures

protected:
    void OnFrame() override;

private:
    struct Rider : Neighbour {
        explicit Rider(CharController& racer);
        void FindPlace();
        void Show(float seconds);

        engine::Ref<CharController> racer;
        engine::Ref<engine::SmoothMotion> picture;
        engine::Vector3 lift;  // from beside the body onto the slide's floor
        engine::Quaternion lean;
    };
    void FindRiders();

    std::vector<Rider> riders;
    Neighbours neighbours;
};

}  // namespace flumeway
