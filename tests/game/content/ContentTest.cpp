// Everything below content/, read as the game reads it: unknown fields, missing references, dead addresses.
#include "engine/data/Assets.h"
#include "engine/system/Program.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(ContentTest, EveryAssetIsSound) {
    ProgramOptions options;
    options.isHeadless = true;
    ASSERT_TRUE(Program::Start(options));
    EXPECT_GT(Assets::AddressesBelow("").size(), 100u);
    for (const std::string& problem : Assets::CheckAll()) ADD_FAILURE() << problem;
    Program::End();
}
