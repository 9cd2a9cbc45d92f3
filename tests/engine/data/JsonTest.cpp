#include "engine/data/Json.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(JsonObjects, KeepTheirOrderAndTheLastValueOfAKeyHoweverManyThereAre) {
    constexpr int Many = 200'000;  // compared one with the other, they would take half a minute
    std::string text = "{";
    for (int i = 0; i < Many; ++i) text += "\"k" + std::to_string(i) + "\":" + std::to_string(i) + ",";
    const Json read = Json::Parse(text + R"("k7":"new","k199999":"last"})");
    ASSERT_EQ(read.Size(), size_t(Many));
    EXPECT_EQ(read.Keys()[7], "k7");
    EXPECT_EQ(read[size_t(7)].AsText(), "new");
    EXPECT_EQ(read[size_t(Many - 1)].AsText(), "last");
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3})").ToText(), R"({"a":3,"b":2})");
}

}  // namespace
}  // namespace engine
