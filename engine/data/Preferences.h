// What the player keeps: 32-bit integers, floats and texts by key. Reads are memory look-ups, writes are
// visible at once. Save marks the store; at the end of the frame one snapshot goes to disk as one
// transaction, so everything that one call chain changes is stored together or not at all.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class Preferences {
public:
    // False, with a message, where another running game holds the store. A damaged one is set aside,
    // reported and restored from its copy. Without an opened store everything works, but only for this run; so it
    // does, with a message and with the values that can be read, where nothing can be written.
    static bool Open(const std::string& folder);
    static void Close();  // saves first

    static bool Has(std::string_view key);
    static int GetInt(std::string_view key, int otherwise = 0);  // `otherwise` also where another kind stands
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static std::string_view PeekText(std::string_view key);  // without a copy, and so only until the next write
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
    static void DeleteAll();

    static void Save();     // at the end of this frame
    static bool SaveNow();  // and waits until it is on disk: pause, quit, a purchase. False: not there yet, tried again
    static bool AwaitWriting();  // of what was saved in earlier frames
    static int SaveCount();      // snapshots asked for since the start; for tests

    static const std::string& Folder();  // where stored files of the game stand
};

}  // namespace engine
