// One row of the leaderboard, a rival's or the player's own.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/meta/missions/leaderboard/LeaderboardData.h"

namespace engine {
class ShineEffect;
}

namespace flumeway {

class LeaderboardPlayerSlot : public engine::Component {
    COMPONENT_TYPE(LeaderboardPlayerSlot, engine::Component)

public:
    using Part = engine::Ref<engine::SceneObject>;
    using Picture = engine::Ref<engine::Image>;
    using Text = engine::Ref<engine::Label>;

    Text _rankTxt;
    Text _playerName;
    Text _score;
    engine::Color _playerScoreColor;
    Picture _background;
    Part _backgroundShadow;  // of rivals
    Picture _rankBackground;
    Part _outline;  // these two of the player
    Part _youIndicator;
    Picture _medal;
    Picture _picture;
    std::vector<Part> _fxValidation;
    engine::Ref<engine::ShineEffect> _uiShiny;
    // These may be none.
    Picture _flagIcon;
    Picture _leagueIcon;
    engine::Ref<engine::InputField> _playerNameInputField;
    engine::Ref<engine::RectTransform> _placementContent;  // without it there is no placement
    Picture _placementGlow;
    engine::Ref<engine::RectTransform> _placementShine;

    engine::Event<const std::string&> nameChanged;

    void Initialize(const LeaderboardSlotInfo& slotInfo);
    void Refresh(const LeaderboardSlotInfo& slotInfo);
    void Refresh(int rank, LeaderboardBackgroundColors backgroundColors, engine::Ref<engine::Sprite> medal);
    int Rank() const { return _slotInfo.rank; }
    int Score() const { return _slotInfo.score; }
    void UpdateScore(int score);

    float Height() const { return Place().Height(); }
    engine::Vector2 AnchoredPosition() const { return Place().AnchoredPosition(); }
    void SetAnchoredPosition(engine::Vector2 position) { Place().SetAnchoredPosition(position); }
    void MoveSlot(float margin, float direction);  // by a row; 1 is up

    // The player has come to the new rank.
    bool HasPlacementAnimation() const { return bool(_placementContent); }
    void ResetPlacement();
    void ApplyPlacementFrame(float time, float startScale);
    void OnValidation();

    // Rivals above the player are in higher leagues, steeply so near the top; those below are in lower ones.
    static int LeagueIndexOfRival(int rank, int anchorRank, int playerLeagueIndex, int leagueCount);

protected:
    void OnCreate() override;

private:
    engine::RectTransform& Place() const { return *engine::RectTransform::Of(Owner()); }
    void SetSlotName(const std::string& slotName, bool isPlayer);
    void SetLeague(int rank);
    void OnPlayerNameChanged(const std::string& newName);

    LeaderboardSlotInfo _slotInfo;
    engine::Curve _placementScaleCurve;
};

// The podium over the board, and its crown, hop whenever the board comes into view.
class LeaderboardHatJump : public engine::Component {
    COMPONENT_TYPE(LeaderboardHatJump, engine::Component)

public:
    std::vector<engine::Ref<engine::RectTransform>> _podium;
    engine::Ref<engine::RectTransform> _crown;  // may be none
    float _sizeScale = 2.16f;

    void HopAgain() { _wasVisible = false; }  // for a board that stays in view

protected:
    void OnCreate() override;
    void OnEnable() override { HopAgain(); }
    void OnDisable() override { Rest(); }
    void OnFrame() override;

private:
    void Rest();
    void Apply(float podiumOffsetY, float crownOffsetY, float crownRotationZ);

    std::vector<engine::Vector2> podiumRest;
    engine::Vector2 crownRest;
    engine::Ref<engine::Canvas> _canvas;
    bool _wasVisible = false;
    float _time = -1;  // seconds; below 0 at rest
};

}  // namespace flumeway
