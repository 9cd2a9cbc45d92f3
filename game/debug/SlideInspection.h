// What `tools/slides` asks for:
//
//     {"until": "slides"}   they stand, with their meshes
//     {"print": "slides"}   a line of JSON with the places where they are torn
#pragma once

namespace flumeway {

struct SlideInspection {
    static void AddSteps();
};

}  // namespace flumeway
