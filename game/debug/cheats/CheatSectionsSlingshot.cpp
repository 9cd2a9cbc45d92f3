#include "game/debug/cheats/CheatInput.h"
#include "game/debug/cheats/CheatSections.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// Popups are made when they are first needed, so it may have to be loaded.
Task<> OpenPopupForCheat(const Type* type) {
    const PopupManager::PopupTask load = PopupManager::Instance()->PreloadPopupAsync(type);
    co_await load;
    if (!PopupManager::TryOpenRegisteredPopupForCheat(type))
        Log::Warning("Failed to open popup cheat for type: {0}", type->name);
}

}  // namespace

void CheatSections::Slingshot(debugger::Screen&) { NOT_BUILT_YET(); }

void CheatSections::Popups(debugger::Screen& screen) {
    screen.OpenFoldout("Popups Test");
    for (const Type* const type : PopupManager::GetCheatTestableRegisteredPopupTypes())
        screen.Button(Format("Open {0}", type->name), [type] {
            OpenPopupForCheat(type);
            Debugger::TryClose();
        });
}

}  // namespace flumeway
