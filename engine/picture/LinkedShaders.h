// Inside the picture room: what the driver has made of the shaders, kept in the player's folder, since making it is
// most of a start. Each has a file, named after its text and the driver: where one of them changes, the old files go.
//
// No file can do harm. A damaged one, or one that the driver refuses, is made anew. And while they are tried out they
// lie in a folder of another name, so that after a start that did not come through they are gone.
#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

class LinkedShaders {
public:
    using Key = uint64_t;
    static Key KeyOf(std::string_view vertexText, std::string_view fragmentText);  // on this driver

    static uint32_t Fetch(Key key);               // a new program, linked; 0: there is none
    static void Keep(Key key, uint32_t program);  // that has just been linked
    static void AllAreReady();                    // and drawing goes well; what nobody has asked for is old
};

}  // namespace engine
