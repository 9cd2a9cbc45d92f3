// What the check of the assets asks of the track's templates.
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Json.h"
#include "engine/space/Spline.h"

namespace flumeway {

using namespace engine;

// Building the slide along a course that large would never end.
static void CheckCourses() {
    constexpr float Furthest = 5000;  // metres from a piece's origin
    for (const std::string& address : Assets::AddressesBelow("track")) {
        if (!Assets::PathOf(address).ends_with(".json") || Json::Parse(Assets::Text(address)).Has("type")) continue;
        const Ref<SceneObject> piece = Assets::Template(address);
        if (!piece) continue;
        for (const Ref<Spline>& spline : piece->FindAllBelow<Spline>(true))
            for (const SplinePoint& point : spline->Points())
                for (const Vector3 place : {point.position, point.handleIn, point.handleOut})
                    if (!(place.Length() <= Furthest))
                        Log::Error("{0}: the course of '{1}' reaches further than {2} m", Assets::PathOf(address),
                                   spline->Owner().Name(), Furthest);
    }
}

[[maybe_unused]] static const bool isCourseCheckAdded = (Assets::AddCheck(&CheckCourses), true);

}  // namespace flumeway
