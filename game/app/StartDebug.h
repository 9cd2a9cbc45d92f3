// Registers the debugger's pages, and all that scripts can do, wait for and print. After the services have started.
#pragma once

namespace flumeway {

void StartDebug();

}  // namespace flumeway
