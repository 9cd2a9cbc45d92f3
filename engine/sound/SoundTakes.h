// Sounds of which there is more than one take, each in a buffer of its
// own. The first one's buffer stands for the sound. Any thread may ask.
#pragma once

#include <map>
#include <mutex>
#include <random>
#include <vector>

namespace engine {

class SoundTakes {
public:
    using Buffer = unsigned;

    void Add(std::vector<Buffer> buffers, bool isClimbing);
    std::vector<Buffer> Remove(Buffer first);  // all buffers of the sound
    void Clear();                              // the buffers end with their device
    // What to play now: any but the last, or, of those that climb, the next one of a quick row.
    Buffer Next(Buffer first);

private:
    struct Sound {
        std::vector<Buffer> buffers;
        bool isClimbing = false;
        size_t last = 0;
        double lastStart = -1;
    };
    std::mutex access;
    std::map<Buffer, Sound> all;
    std::minstd_rand chance;  // its own: whether a game is heard changes nothing in it
};

}  // namespace engine
