// The player's place as it is shown. Over a gap ranks leap back and forth, since only he is credited with his flight; so
// the number waits until he has landed, and then counts to the true one.
#pragma once

#include <utility>

namespace flumeway {

class CalmPlace {
public:
    int Shown() const { return shown; }
    void Set(int place) { shown = actual = place; }
    void Follow(int place) { actual = place; }
    bool CatchUp() { return std::exchange(shown, actual) != actual; }  // true, as below: another one is shown now
    bool Advance(bool isFlying, float seconds);

private:
    int shown = 0, actual = 0;
    float wait = 0;  // seconds until it may change
};

}  // namespace flumeway
