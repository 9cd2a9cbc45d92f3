#include "engine/picture/TriangleBudget.h"

#include "engine/core/Maths.h"
#include "engine/core/Time.h"

#include <utility>

namespace engine {

float TriangleBudget::DetailAt(float metres) const {
    constexpr float HalvedAt = 400;  // metres, with a strain of 1
    const float away = metres / HalvedAt;
    return 1 / (1 + strain * away * away);
}

bool TriangleBudget::Accepts(int triangles) {
    constexpr int Most = 127'000;  // a rival on the camera's glass, decals and the interface come on top
    constexpr int Easy = 117'000;  // well below, so that nothing changes back and forth
    constexpr float FirstStrain = 0.25f, Tightening = 1.5f, MostStrain = 512;  // a crowd in the pool needs so much
    constexpr float HalvedIn = 0.4f;                                           // seconds
    constexpr float Pause = 1;                                                 // after which it is another view
    const float seconds = Abs(float(Time::UnscaledNow() - std::exchange(lastAsked, Time::UnscaledNow())));
    if (seconds > Pause && strain > 0) {
        strain = 0;
        return false;
    }
    if (triangles < Easy) strain = strain > FirstStrain / 16 ? strain * Pow(0.5f, seconds / HalvedIn) : 0;
    if (triangles <= Most || strain >= MostStrain) return true;
    strain = Max(strain * Tightening, FirstStrain);
    return false;
}

}  // namespace engine
