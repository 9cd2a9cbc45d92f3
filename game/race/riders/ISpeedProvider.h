// Whoever has a speed that effects can follow.
#pragma once

namespace flumeway {

class ISpeedProvider {
public:
    virtual ~ISpeedProvider() = default;
    virtual float CurrentSpeed() const = 0;
};

}  // namespace flumeway
