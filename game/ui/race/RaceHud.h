// What is shown while a race runs.
#pragma once

namespace flumeway {

struct RaceHud {
    static void Open();  // in place of the current screen
};

}  // namespace flumeway
