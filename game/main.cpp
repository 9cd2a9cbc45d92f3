/*
 * Hands the command line and StartGame to the engine, whose result is the exit code.
 */
#include "engine/system/Program.h"
#include "game/app/StartGame.h"

int main(int argc, char** argv) { return engine::Program::Run(argc, argv, flumeway::StartGame); }
