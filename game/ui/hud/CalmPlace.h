// The player's place as it is shown. Who passes or is passed is seen at once. But where riders fly ranks leap back and
// forth, since only the player is credited with his flight, and rivals count where they took off. So the number
// believes a leap once it has lasted, and then counts to the true place.
#pragma once

#include <utility>

namespace flumeway {

class CalmPlace {
public:
    int Shown() const { return shown; }
    void Set(int place) { shown = actual = place; }
    void Follow(int place) { actual = place; }
    bool CatchUp() { return std::exchange(shown, actual) != actual; }  // true, as below: another one is shown now
    bool Advance(float seconds);

private:
    int shown = 0, actual = 0;
    float wait = 0;    // seconds until it may change
    float lasted = 0;  // seconds that the actual one has been far off
};

}  // namespace flumeway
