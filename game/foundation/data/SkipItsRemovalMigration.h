// A currency of old versions is gone; this takes its stored values away, once.
#pragma once

namespace flumeway {

struct SkipItsRemovalMigration {
    static void Run();
};

}  // namespace flumeway
