// Who a racer is and what it is doing. Everybody may read it; the rider alone changes it.
#pragma once

#include "engine/data/Fields.h"
#include "game/race/riders/RaceTally.h"

namespace flumeway {

enum class CharacterStatus {
    OnTube = 0,
    TrampolineJump = 1,
    BumpedJump = 2,
    ControlJumped = 3,
    CutTubeJumped = 4,
    InSlingshot = 5
};
ENUM_NAMES(CharacterStatus, OnTube, TrampolineJump, BumpedJump, ControlJumped, CutTubeJumped, InSlingshot)

enum class CharInteractionStatus {
    Normal = 0,
    BumpedToLeft = 1,
    BumpedToRight = 2,
    BumpedForward = 3,
    BumpedBackward = 4,
    Boosting = 5
};
ENUM_NAMES(CharInteractionStatus, Normal, BumpedToLeft, BumpedToRight, BumpedForward, BumpedBackward, Boosting)

// On another racer, or under one. Contacts and take-offs know it, but nothing lets a racer climb onto another yet.
enum class CharRidingStatus { Normal = 0, Riding = 1, Rode = 2 };
ENUM_NAMES(CharRidingStatus, Normal, Riding, Rode)

class RiderStatus {
public:
    enum class CharType { Player = 0, Bot = 1 };
    virtual CharType charType() const = 0;
    bool IsPlayer() const { return charType() == CharType::Player; }

    CharacterStatus GetCharacterStatus() const { return characterStatus; }
    bool IsOnTube() const { return characterStatus == CharacterStatus::OnTube; }
    CharInteractionStatus CharacterInteractionStatus() const { return charInteractionStatus; }
    bool IsBoosting() const { return charInteractionStatus == CharInteractionStatus::Boosting; }

    bool CharacterAlive() const { return isAlive; }
    bool ActiveCharacter() const { return isActive; }    // takes part in contacts
    int CurrentRacePos() const { return racePosition; }  // 0 leads
    bool IsPaused() const { return isPaused; }           // it stands until the pause ends, also once it lands
    bool SharkModeEnabled() const { return isShark; }
    bool isFinishJump() const { return isInFinishJump; }
    bool enteredPool() const { return isInPool; }
    const RaceTally& Tally() const { return tally; }

protected:
    ~RiderStatus() = default;

    CharacterStatus characterStatus = CharacterStatus::OnTube;
    CharInteractionStatus charInteractionStatus = CharInteractionStatus::Normal;
    bool isAlive = true, isActive = true;
    int racePosition = 0;
    bool rotationUnlocked = false;  // it may be steered
    bool isPaused = false;
    bool isShark = false;
    bool isInFinishJump = false;
    bool isInPool = false;
    RaceTally tally;
};

}  // namespace flumeway
