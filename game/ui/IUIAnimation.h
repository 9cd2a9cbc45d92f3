// A motion that keeps an element alive while nobody touches it.
#pragma once

namespace flumeway {

class IUIAnimation {
public:
    virtual ~IUIAnimation() = default;
    virtual void Play() = 0;
    virtual void Stop() = 0;
};

}  // namespace flumeway
