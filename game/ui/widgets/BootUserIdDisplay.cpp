/*
 * Reads the support id whenever the object is enabled and hides the whole group while there is
 * none. The buttons are wired once, at the start, which also closes the panel. Copying asks the
 * provider again, so it takes the current id and not the label's text.
 */
#include "game/ui/widgets/BootUserIdDisplay.h"

#include "game/sdk/core/Extensions.h"
#include "game/services/SupportUserId.h"

namespace flumeway {

using namespace engine;

FIELDS(BootUserIdDisplay, _rootCanvasGroup, _infoButton, _userIdPanel, _userIdText, _userIdButton)

std::string BootUserIdDisplay::UserId() {
    const ISupportUserIdProvider& provider = SupportUserId::Provider();
    return provider.IsAvailable() ? provider.GetUserId() : "";
}

void BootUserIdDisplay::OnStart() {
    _infoButton->Clicked.Add(this, &BootUserIdDisplay::TogglePanel);
    _userIdButton->Clicked.Add(this, &BootUserIdDisplay::CopyUserId);
    SetPanelVisible(false);
}

void BootUserIdDisplay::OnEnable() {
    const std::string id = UserId();
    _userIdText->SetText(id);
    if (_rootCanvasGroup) {
        _rootCanvasGroup->alpha = id.empty() ? 0 : 1;
        // Alpha alone would leave the unseen buttons open to presses.
        _rootCanvasGroup->interactable = _rootCanvasGroup->blocksRaycasts = !id.empty();
    }
    if (id.empty()) SetPanelVisible(false);
}

void BootUserIdDisplay::SetPanelVisible(bool visible) {
    // Set even without a panel, so that the toggle keeps alternating.
    _isPanelVisible = visible;
    if (!_userIdPanel) return;
    _userIdPanel->Owner().SetActive(visible);
    _userIdPanel->alpha = 1;
    _userIdPanel->interactable = _userIdPanel->blocksRaycasts = visible;
}

void BootUserIdDisplay::CopyUserId() {
    const std::string id = UserId();
    if (id.empty()) return;
    StringExtension::CopyToClipboard(id);
    SetPanelVisible(false);
}

}  // namespace flumeway
