// A PNG file on its way to a texture. All of it may happen on any thread.
#pragma once

#include "engine/picture/Mesh.h"

#include <string>

namespace engine {

struct PictureFile {
    enum Wish { Packed, Unpacked, ColorLevels, DataLevels };  // with levels it stays packed too

    int width = 0, height = 0;
    std::vector<Color32> pixels;  // rows from the bottom
    // For the device: each half as large as the one before, down to one pixel. Colours are multiplied with their alpha.
    std::vector<std::vector<Color32>> levels;
    std::string packed;  // the file's bytes, until it is unpacked

    static PictureFile Read(std::string file, Wish wish);  // throws std::runtime_error for what is no picture
    void Unpack();
    void MakeLevels(bool isColor);  // the pixels go into them
};

}  // namespace engine
