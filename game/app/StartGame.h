// What `main` and tests call to begin the game.
#pragma once

namespace flumeway {

void StartGame();  // the engine runs; nothing of the game does yet

}  // namespace flumeway
