// A PNG file on its way to a texture. All of it may happen on any thread.
#pragma once

#include "engine/picture/Mesh.h"

#include <string>

namespace engine {

struct PictureFile {
    enum Wish { Packed, Unpacked, ForDevice };

    int width = 0, height = 0;
    std::vector<Color32> pixels;  // rows from the bottom
    // Multiplied with their alpha, each half as large as the one before, down to one pixel.
    std::vector<std::vector<Color32>> levels;
    std::string packed;  // the file's bytes, until it is unpacked

    static PictureFile Read(std::string file, Wish wish);  // throws std::runtime_error for what is no picture
    void Unpack();
    void MakeLevels();
};

}  // namespace engine
