// Bytes as text and back.
#include "engine/core/Base64.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Base64Test, BytesComeBack) {
    for (const auto& [bytes, text] : {std::pair("", ""),
                                      {"f", "Zg=="},
                                      {"fo", "Zm8="},
                                      {"foo", "Zm9v"},
                                      {"foob", "Zm9vYg=="},
                                      {"\xff\xfe\xfd", "//79"}}) {
        const std::string_view plain = bytes;
        EXPECT_EQ(ToBase64({reinterpret_cast<const uint8_t*>(plain.data()), plain.size()}), text);
        const std::vector<uint8_t> back = FromBase64(text);
        EXPECT_EQ(std::string(back.begin(), back.end()), plain);
    }
    for (const char* const damaged : {"Zg=", "Z", "Zm9v!m9v", "Zm 9vYg="})
        EXPECT_TRUE(FromBase64(damaged).empty()) << damaged;
}
