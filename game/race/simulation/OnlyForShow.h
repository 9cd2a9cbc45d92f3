// A root object with a component of this kind holds nothing that riders touch: the race world does not search it.
#pragma once

namespace flumeway {

class OnlyForShow {
public:
    virtual ~OnlyForShow() = default;
};

}  // namespace flumeway
