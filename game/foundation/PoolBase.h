// What a pool of reusable instances tells about them.
#pragma once

#include "engine/core/Event.h"

namespace flumeway {

template <class T>
class PoolBase {
public:
    using Instance = engine::Ref<T>;

    engine::Event<Instance> OnInstanceCreated;
    engine::Event<Instance> OnInstancePopped;    // left the pool for use
    engine::Event<Instance> OnInstancePushed;    // came back
    engine::Event<Instance> OnInstanceDisposed;  // an idle one is destroyed
    engine::Event<> OnPoolDisposed;

    virtual ~PoolBase() = default;
    virtual void DisposePool() = 0;
};

}  // namespace flumeway
