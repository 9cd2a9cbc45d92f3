#include "game/meta/missions/leaderboard/LeaderboardPlayerSlot.h"

#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/ShineEffect.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaderboardPlayerSlot, _rankTxt, _playerName, _score, _playerScoreColor, _background, _backgroundShadow,
       _rankBackground, _outline, _youIndicator, _medal, _picture, _fxValidation, _uiShiny, _flagIcon, _leagueIcon,
       _playerNameInputField, _placementContent, _placementGlow, _placementShine)
FIELDS(LeaderboardHatJump, _podium, _crown, _sizeScale)

namespace {

// Keys are: seconds, value, tangent in and out, weight in and out, whether the weights count.
constexpr float Third = 1.0f / 3;
constexpr float RiseEnds = 0.3667f, GlowBegins = 0.4167f, GlowEnds = 1, ShineRest = -0.76f;

const Curve _placementRiseCurve({{0, -0.15007f, 1.22682f, 1.22682f, Third, 0.2477f, true},
                                 {RiseEnds, 0, 0.01461f, 0.01461f, 0.727f, Third, true}});
const Curve _placementGlowWidthCurve({{GlowBegins, 0.9366f, 1.0479f, 1.0479f, Third, 0.3163f, true},
                                      {0.8333f, 1.1705f}});
const Curve _placementGlowHeightCurve({{GlowBegins, 0.6414f, 6.0107f, 6.0107f, Third, 0.4487f, true},
                                       {0.8333f, 1.8073f}});
const Curve _placementGlowAlphaCurve({{0.5f, 1}, {GlowEnds, 0}});
const Curve _placementShineCurve({{0, ShineRest},
                                  {0.6667f, -0.767f, -0.0105f, 2.6788f},
                                  {1.2333f, 0.751f, 2.6788f, 0}});

Curve CreatePlacementScaleCurve(float startScale) {
    return Curve({{0, startScale},
                  {0.1667f, 1.16f, 0.4771f, 0.4771f, Third, 0.2948f, true},
                  {0.4f, 1.16f, -0.2548f, -0.2548f, 0.1486f, 0.2948f, true},
                  {0.5f, 1, -1.5474f, -1.5474f, 0.1447f, Third, true},
                  {0.6f, 1, 0.6127f, 0.6127f, 1, Third, true}});
}

const Curve _podiumOffsetY({{0, 0},
                            {0.35f, -0.0843f, 0, 388.73257f},
                            {0.5833333f, 37, -3.2934768f, -3.2934768f},
                            {0.76666665f, -0.456847f, -399.83377f, 474.95917f},
                            {0.8666667f, 19.411879f},
                            {0.98333335f, -0.000407f, -481.08218f, -0.69333905f},
                            {1.1666666f, 0}});
const Curve _crownOffsetY({{0, 0},
                           {0.35f, 0, 0, 9.061822f},
                           {0.6f, 19.5f, 0.042322475f, 0.042322475f},
                           {0.76666665f, 0, -572.8943f, 481.34268f},
                           {0.8666667f, 8.5f},
                           {0.98333335f, 0, -187.74677f, -187.74677f},
                           {1.0833334f, 5.273488f},
                           {1.1666666f, 0}});
const Curve _crownRotationZ({{0, 0}, {0.35f, 0}, {0.76666665f, 6.8f}, {0.98333335f, -3.45f}, {1.1666666f, 0}});

}  // namespace

// What it shows.

void LeaderboardPlayerSlot::OnCreate() {
    if (_playerNameInputField) _playerNameInputField->EndEdit.Add(this, &LeaderboardPlayerSlot::OnPlayerNameChanged);
}

void LeaderboardPlayerSlot::Initialize(const LeaderboardSlotInfo& slotInfo) {
    Refresh(slotInfo);
    ShowPart(_flagIcon, TolvexBrume::IsIAPEnabled());
    for (const Part& effect : _fxValidation) effect->SetActive(false);
    ResetPlacement();
}

void LeaderboardPlayerSlot::Refresh(const LeaderboardSlotInfo& slotInfo) {
    _slotInfo = slotInfo;
    SetAnchoredPosition(slotInfo.anchoredPosition);
    if (_flagIcon) {
        _flagIcon->SetSprite(slotInfo.playerInfo.playerFlag);
        _flagIcon->SetEnabled(bool(slotInfo.playerInfo.playerFlag));
    }
    _picture->SetSprite(slotInfo.playerInfo.playerPicture);
    SetSlotName(slotInfo.playerInfo.playerName, slotInfo.isPlayer);
    UpdateScore(slotInfo.score);
    ShowPart(_score, slotInfo.showScore);
    ShowPart(_outline, slotInfo.isPlayer);
    ShowPart(_youIndicator, slotInfo.isPlayer);
    ShowPart(_backgroundShadow, !slotInfo.isPlayer);
    if (slotInfo.isPlayer) _score->SetColor(_playerScoreColor);
    Refresh(slotInfo.rank, slotInfo.backgroundColors, slotInfo.medal);
}

void LeaderboardPlayerSlot::Refresh(int rank, LeaderboardBackgroundColors backgroundColors, Ref<Sprite> medal) {
    constexpr int Medals = 3;
    const bool hasMedal = rank <= Medals && medal;
    _slotInfo.rank = rank;
    if (!_slotInfo.isPlayer) _background->SetColor(backgroundColors.backgroundColor);
    ShowPart(_rankTxt, !hasMedal);
    ShowPart(_rankBackground, !hasMedal);
    ShowPart(_medal, hasMedal);
    _medal->SetSprite(medal);
    _rankTxt->SetText(std::to_string(rank));
    SetLeague(rank);
}

void LeaderboardPlayerSlot::UpdateScore(int score) { _score->SetText(std::to_string(_slotInfo.score = score)); }

void LeaderboardPlayerSlot::SetSlotName(const std::string& slotName, bool isPlayer) {
    const bool isEditable = isPlayer && _playerNameInputField;
    _playerName->SetText(slotName);
    ShowPart(_playerName, !isEditable);
    ShowPart(_playerNameInputField, isEditable);
    if (isEditable) _playerNameInputField->SetTextQuietly(slotName);
}

void LeaderboardPlayerSlot::OnPlayerNameChanged(const std::string& newName) {
    _slotInfo.playerInfo.playerName = newName;
    nameChanged.Raise(_slotInfo.playerInfo.playerName);
}

int LeaderboardPlayerSlot::LeagueIndexOfRival(int rank, int anchorRank, int playerLeagueIndex, int leagueCount) {
    const int anchor = anchorRank > 0 ? anchorRank : LeaderboardConst::lastRank;
    int index = playerLeagueIndex;
    if (rank < anchor) {
        const float above = float(anchor - rank) / float(Max(anchor, 2) - 1);
        index += int(above * above * above * float(leagueCount - index));
    } else {
        const float below = float(rank - anchor) / float(Max(1, LeaderboardConst::lastRank - anchor));
        index -= int(below * float(index));
    }
    return Clamp(index, 0, leagueCount - 1);
}

void LeaderboardPlayerSlot::SetLeague(int rank) {
    const int count = LeaguesManager::RankCount();
    if (!_leagueIcon || count == 0) return;
    const int own = LeaguesManager::CurrentRankIndex();
    _leagueIcon->SetSprite(LeaguesManager::RankIcon(
        _slotInfo.isPlayer ? own : LeagueIndexOfRival(rank, _slotInfo.leagueAnchorRank, own, count)));
}

// How it moves.

void LeaderboardPlayerSlot::MoveSlot(float margin, float direction) {
    SetAnchoredPosition(AnchoredPosition() + Vector2(0, (Height() + margin) * direction));
}

void LeaderboardPlayerSlot::ResetPlacement() {
    SetScale(Owner(), 1);
    if (_placementContent) _placementContent->SetAnchoredPosition({});
    ShowPart(_placementGlow, false);
    if (_placementShine) _placementShine->SetAnchoredPosition({ShineRest * Place().Width(), 0});
}

void LeaderboardPlayerSlot::ApplyPlacementFrame(float time, float startScale) {
    if (_placementScaleCurve.Keys().empty() || _placementScaleCurve.Keys().front().value != startScale)
        _placementScaleCurve = CreatePlacementScaleCurve(startScale);
    const Vector2 size = Place().Size();
    SetScale(Owner(), _placementScaleCurve.Evaluate(time));
    _placementContent->SetAnchoredPosition({0, time < RiseEnds ? size.y * _placementRiseCurve.Evaluate(time) : 0});
    if (_placementShine) _placementShine->SetAnchoredPosition({size.x * _placementShineCurve.Evaluate(time), 0});
    if (!_placementGlow) return;
    ShowPart(_placementGlow, time >= GlowBegins && time < GlowEnds);
    _placementGlow->GetRectTransform().SetSize(
        {size.x * _placementGlowWidthCurve.Evaluate(time), size.y * _placementGlowHeightCurve.Evaluate(time)});
    _placementGlow->SetAlpha(_placementGlowAlphaCurve.Evaluate(time));
}

void LeaderboardPlayerSlot::OnValidation() {
    if (_uiShiny) _uiShiny->Play();
    for (const Part& effect : _fxValidation) effect->SetActive(true);
}

// The podium.

void LeaderboardHatJump::OnCreate() {
    for (const Ref<RectTransform>& piece : _podium) podiumRest.push_back(piece->AnchoredPosition());
    if (_crown) crownRest = _crown->AnchoredPosition();
    _canvas = FindAbove<Canvas>();
}

void LeaderboardHatJump::OnFrame() {
    const bool isVisible = !_canvas || _canvas->IsEnabled();
    if (!std::exchange(_wasVisible, isVisible) && isVisible) _time = 0;
    if (_time < 0) return;
    _time += Time::UnscaledDelta();
    if (_time >= _podiumOffsetY.Duration()) return Rest();
    Apply(_podiumOffsetY.Evaluate(_time), _crownOffsetY.Evaluate(_time), _crownRotationZ.Evaluate(_time));
}

void LeaderboardHatJump::Rest() {
    _time = -1;
    Apply(0, 0, 0);
}

void LeaderboardHatJump::Apply(float podiumOffsetY, float crownOffsetY, float crownRotationZ) {
    for (size_t i = 0; i < podiumRest.size(); ++i)
        _podium[i]->SetAnchoredPosition(podiumRest[i] + Vector2(0, _sizeScale * podiumOffsetY));
    if (!_crown) return;
    _crown->SetAnchoredPosition(crownRest + Vector2(0, _sizeScale * (podiumOffsetY + crownOffsetY)));
    _crown->Owner().SetLocalEuler({0, 0, crownRotationZ});
}

}  // namespace flumeway
