// What the game asks of the machine around it. Runs without a window keep it to themselves, for tests to read.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class Desktop {
public:
    static void CopyToClipboard(std::string_view text);
    static std::string Clipboard();
    // In the browser. Only http and https: false, with a message, for any other address.
    static bool OpenLink(const std::string& address);
    static const std::string& LastLink();
};

}  // namespace engine
