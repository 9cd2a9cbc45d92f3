// A text file to read beside the stored values. A grown one is set aside as ".old", in place of the last such.
#pragma once

#include <fstream>
#include <string>

namespace flumeway {

class LocalLog {
public:
    explicit LocalLog(const std::string& fileName);  // writes nothing where nothing is stored
    void Write(const std::string& text);             // with the time before it
    void Clear();

private:
    static constexpr int MaximumBytes = 2'000'000;
    std::string path;
    std::ofstream file;
};

}  // namespace flumeway
