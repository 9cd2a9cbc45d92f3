#include "engine/system/Desktop.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/picture/Window.h"
#include "engine/system/Program.h"

#include <SDL2/SDL.h>

namespace engine {
namespace {

struct Kept {
    std::string clipboard, link;
};
Static<Kept> kept;

bool HasDesktop() { return Window::IsOpen() && Program::Options().HasRealClock(); }

}  // namespace

void Desktop::CopyToClipboard(std::string_view text) {
    kept->clipboard = text;
    if (HasDesktop() && SDL_SetClipboardText(kept->clipboard.c_str()) != 0)
        Log::Warning("The clipboard takes nothing: {0}", SDL_GetError());
}

std::string Desktop::Clipboard() {
    if (!HasDesktop()) return kept->clipboard;
    char* const text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

bool Desktop::OpenLink(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        Log::Error("'{0}' is no address of a web page and is not opened", address);
        return false;
    }
    kept->link = address;
    if (!HasDesktop() || SDL_OpenURL(address.c_str()) == 0) return true;
    Log::Error("'{0}' cannot be opened: {1}", address, SDL_GetError());
    return false;
}
const std::string& Desktop::LastLink() { return kept->link; }

}  // namespace engine
