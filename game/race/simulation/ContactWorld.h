// Makes, reshapes and ends contact proxies in the race world.
#pragma once

#include "engine/space/Shape.h"
#include "game/race/simulation/ContactProxy.h"

namespace flumeway {

struct RaceWorld;

class ContactWorld {
public:
    static Handle<ContactProxy> CreateProxy(RaceWorld& world, ContactProxy proxy, engine::ShapeRef shape,
                                            const engine::Pose& pose);
    static void MoveProxy(RaceWorld& world, Handle<ContactProxy> proxy, const engine::Pose& pose);
    static void ReplaceShape(RaceWorld& world, Handle<ContactProxy> proxy, engine::ShapeRef shape);
    static void DestroyProxy(RaceWorld& world, Handle<ContactProxy> proxy);  // harmless when it is gone
};

}  // namespace flumeway
