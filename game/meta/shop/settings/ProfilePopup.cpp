#include "game/meta/shop/settings/ProfilePopup.h"

#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesHelper.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/sdk/core/Extensions.h"
#include "game/services/SupportUserId.h"
#include "game/ui/ShowPart.h"
#include "game/ui/UITooltip.h"

namespace flumeway {

using namespace engine;

FIELDS(ProfileStatView, _valueText, _icon)
FIELDS(ProfilePopup, _nameInputField, _userIdText, _copyUserIdButton, _userIdTooltipAnchor, _leagueStat, _cupsStat,
       _kosStat, _racesStat, _slingStat, _heroesStat)
METHODS(ProfilePopup, OnEditNameClicked)

namespace {

constexpr const char* DEFAULT_NICKNAME = "Player";
constexpr const char* EMPTY_STAT_VALUE = "-";
constexpr const char *USER_ID_COPIED_TOOLTIP = "ID copied", *USER_ID_COPIED_KEY = "ID_COPIED";
constexpr Vector2 USER_ID_TOOLTIP_OFFSET{0, 72};

}  // namespace

void ProfileStatView::SetValue(const std::string& value) {
    if (_valueText) _valueText->SetText(value);
}
void ProfileStatView::SetIcon(Ref<Sprite> icon) {
    if (_icon && icon) _icon->SetSprite(icon);
}

void ProfilePopup::OnEnable() {
    Listen(_nameInputField->EndEdit, &ProfilePopup::OnNameEndEdit);
    Listen(_copyUserIdButton->Clicked, &ProfilePopup::OnCopyUserIdClicked);
}

void ProfilePopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    _nameInputField->defaultText = DEFAULT_NICKNAME;
    _nameInputField->SetTextQuietly(DataManager::GetNickName());
    _userIdText->SetText(GetUserId());
    ShowPart(_copyUserIdButton, !GetUserId().empty());
    RefreshStats();
}

std::string ProfilePopup::GetUserId() {
    const ISupportUserIdProvider& provider = SupportUserId::Provider();
    return provider.IsAvailable() ? provider.GetUserId() : "";
}

void ProfilePopup::RefreshStats() {
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    const LeaguesRankData* const rank = leagues ? leagues->CurrentRank() : nullptr;
    _leagueStat->SetValue(rank ? LeaguesHelper::DisplayName(rank->RankName) : EMPTY_STAT_VALUE);
    if (rank) _leagueStat->SetIcon(rank->SmallIcon);
    const Ref<CupManager> cups = CupManager::Registered();
    _cupsStat->SetValue(cups ? Max(cups->CurrentCupNumber() - 1, 0) : 0);
    _kosStat->SetValue(ScoreManager::TotalKillCount());
    _racesStat->SetValue(ScoreManager::RacesPassedCount());
    _slingStat->SetValue(ScoreManager::SlingshotPoolsReachedCount());
    const Ref<CardManager> cards = CardManager::Registered();
    _heroesStat->SetValue(cards ? cards->UnlockedItemCardCount(CardType::Character) : 0);
}

void ProfilePopup::OnEditNameClicked() { _nameInputField->Activate(); }

void ProfilePopup::OnNameEndEdit(const std::string& name) {
    DataManager::SetNickName(PlainText::IsBlank(name) ? DEFAULT_NICKNAME : name);
    if (PlainText::IsBlank(name)) _nameInputField->SetTextQuietly(DataManager::GetNickName());
}

void ProfilePopup::OnCopyUserIdClicked() {
    const std::string id = GetUserId();
    if (id.empty()) return;
    StringExtension::CopyToClipboard(id);
    UITooltip::Instance()->ShowTooltip(Localization::TranslationOr(USER_ID_COPIED_KEY, USER_ID_COPIED_TOOLTIP),
                                       _userIdTooltipAnchor, USER_ID_TOOLTIP_OFFSET);
}

}  // namespace flumeway
