// The showcase after a round: all racers in the order of their finish. The eliminated go under from the last place
// up, the camera moves in on a player who goes on, and the end-of-round screen is told to show its score.
// Figures are made while the player is in the pool, a few in a frame.
#pragma once

#include "game/meta/cups/showcase/EliminationRaceAvatarPool.h"
#include "game/meta/cups/showcase/EliminationRacePlayerSpot.h"

namespace flumeway {

class SharksManager;

class EliminationRaceEnvironmentManager : public engine::Component {
    COMPONENT_TYPE(EliminationRaceEnvironmentManager, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr float CAMERA_ZOOM_DURATION = 0.5f;  // seconds
    static constexpr int WARM_AVATARS_PER_FRAME = 2;

    Object content;  // active while it is shown; its camera sees its layer alone
    Object cameraContainer;
    Object trophy;  // goes to the side of a player on the podium
    engine::Ref<SharksManager> sharksManager;
    float fakeWaitForQualificationDuration = 0.01f;  // seconds; twice this passes before the first elimination
    float eliminationDuration = 0.025f;              // the first pause between two; later ones are shorter
    std::vector<engine::Ref<EliminationRacePlayerSpot>> eliminationRacePlayerSpots;  // from the first place

    void Show(int playerPosition);  // from 0
    void Hide();
    void ClearAllSpots();
    Object TakeWarmedAvatar(const std::string& characterId) { return _avatarPool.Take(characterId); }
    static bool IsEliminationScreenExpected();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    engine::Routine WaitForQualificationEnd(int playerPosition);
    engine::Routine DoEliminationSequence(int shown, int target, int playerPosition);
    void FrameSpots(int shown);
    bool IsBehindButtons(const EliminationRacePlayerSpot& spot) const;
    void DoCameraZoomIn(engine::Ref<EliminationRacePlayerSpot> player, std::function<void()> then);
    void BringTrophy(Object place);
    void SequenceEnded();
    void HideNames();
    void KeepQualifiedSpotAnimatorsAlive();
    static void SetGameplayRaceCharacterVisible(bool visible);

    void OnEnterPool();
    void OnCountDownStart();
    engine::Routine WarmAvatars();
    bool TryWarmAvatar(engine::Ref<PlayerProfile> profile);
    void StopWarming() { _warmRoutine.Stop(); }
    void ReleaseWarmedAvatars();

    engine::Vector3 cameraOriginalPosition;
    engine::RoutineHandle sequence;
    engine::TweenHandle zoom, prize;
    engine::Vector3 trophyPlace, trophyScale;
    EliminationRaceAvatarPool _avatarPool;
    engine::RoutineHandle _warmRoutine;
    bool _avatarsWarmed = false;  // for this race
};

}  // namespace flumeway
