// Stands for the service of achievements: it signs the player in unless it is told otherwise, and writes what is
// reported into achievements.log.
#pragma once

namespace flumeway {

struct LocalGameServices {
    static void Add();
};

}  // namespace flumeway
