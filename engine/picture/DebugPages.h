// Windows for people who make the game, over everything else: frame times, the objects of all scenes, the fields of
// what is selected, the log, and pages that rooms add. F1 shows and hides them. They take the pointer where they stand.
#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <string>

namespace engine {

class DebugPages {
public:
    static void Show(bool shown);
    static bool AreShown();
    // `draw` calls Dear ImGui, between the window's beginning and its end. The same name replaces a page.
    static void Add(std::string name, std::function<void()> draw);
    // `draw` makes windows of its own, in every frame, whether these pages are shown or not. Empty: none.
    static void SetOverlay(std::function<void()> draw);
    static void Select(Ref<Object> object);

    static bool TakePlatformEvent(const void* sdlEvent);  // true: meant for these pages alone
    static void Draw();                                   // in the picture stage, after all else was handed over
};

}  // namespace engine
