// Starts the interface: its events, and its drawing in each picture. Everything works without a window too.
#pragma once

namespace engine {

class Interface {
public:
    static void Start();  // once after the start and after each restart
};

}  // namespace engine
