/*
 * Keeps two records in step for each contact proxy: its entry in the proxy table and its body in
 * the collision world. The body carries the proxy's handle and the proxy carries the body's index,
 * so whatever replaces one must update the other. Creating and destroying raise the world's
 * structure counter; moving and reshaping do not.
 */
#include "game/race/simulation/ContactWorld.h"

#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

using namespace engine;

Handle<ContactProxy> ContactWorld::CreateProxy(RaceWorld& world, ContactProxy proxy, ShapeRef shape, const Pose& pose) {
    // Must be read before the proxy is moved into the table on the next line.
    const bool moves = bool(proxy.Owner);
    const Handle<ContactProxy> handle = world.proxies.Add(std::move(proxy));
    world.proxies.Find(handle)->Body =
        world.collisions.Add({.shape = std::move(shape),
                              .pose = pose,
                              .filter = {SlidePhysicsCategories::Contactable, SlidePhysicsCategories::Character},
                              .user = BodyOwner{.proxy = handle}.User(),
                              .moves = moves});
    ++world.structure;
    return handle;
}

void ContactWorld::MoveProxy(RaceWorld& world, Handle<ContactProxy> handle, const Pose& pose) {
    ContactProxy* const proxy = world.proxies.Find(handle);
    if (!proxy) return;
    Body& body = world.collisions.Change(proxy->Body);
    body.pose = pose;
    if (body.moves) return;
    // What moved once will do so again: it must not have all that stands searched anew in each step.
    Body moving = body;
    moving.moves = true;
    // The body is copied beforehand because this removal ends the one referred to; the new index
    // must then be stored in the proxy.
    world.collisions.Remove(proxy->Body);
    proxy->Body = world.collisions.Add(std::move(moving));
}

void ContactWorld::ReplaceShape(RaceWorld& world, Handle<ContactProxy> handle, ShapeRef shape) {
    if (ContactProxy* const proxy = world.proxies.Find(handle))
        world.collisions.Change(proxy->Body).shape = std::move(shape);
}

void ContactWorld::DestroyProxy(RaceWorld& world, Handle<ContactProxy> handle) {
    const ContactProxy* const proxy = world.proxies.Find(handle);
    if (!proxy) return;
    world.collisions.Remove(proxy->Body);
    world.proxies.Remove(handle);
    ++world.structure;
}

}  // namespace flumeway
