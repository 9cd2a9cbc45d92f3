#include "engine/system/Program.h"
#include "game/foundation/StartGame.h"

int main(int argc, char** argv) { return engine::Program::Run(argc, argv, flumeway::StartGame); }
