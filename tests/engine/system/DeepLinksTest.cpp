#include "engine/system/DeepLinks.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(DeepLinks, OnlySchemeAndHostDecide) {
    for (const char* const link :
         {"game://shop", "GAME://Shop", "game://shop/any/path?x=1", "game://shop#a", "game://shop:80"})
        EXPECT_TRUE(DeepLinks::LeadsTo(link, "game", "shop")) << link;
    for (const char* const link :
         {"", "shop", "game://", "game://shop2", "games://shop", "game://shop@other", "game://other/shop"})
        EXPECT_FALSE(DeepLinks::LeadsTo(link, "game", "shop")) << link;
}
