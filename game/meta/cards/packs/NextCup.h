// From a cup's pack straight on to the next cup, behind the loading cover. A new league rank is shown on the way where
// the play-again mode asks for that.
#pragma once

namespace flumeway {

struct NextCup {
    static void Play();
};

}  // namespace flumeway
