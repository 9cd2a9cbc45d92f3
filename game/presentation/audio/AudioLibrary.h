// The game's single sounds by kind. A kind may have several clips: the first is the usual one, the others vary it.
// Nothing sounds where there is no library, no audio manager or no clip.
#pragma once

#include "engine/sound/AudioClip.h"
#include "game/foundation/SingletonMB.h"

#include <map>

namespace flumeway {

enum class SFXAudioType {  // in the order of their numbers, from 0
    buttonClick,
    bumpBotSide,
    jumpOffTube,
    jumpOnTube,
    boosterPick,
    bumpBotBack,
    bumpBox,
    waterJetTrigger,
    bumpPlayerBack,
    finishWaterSplash,
    die,
    gliderPickup,
    specialOfferBuy,
    specialOfferPopUp,
    revive,
    fallOnGround,
    packReveal,
    movementSwoosh,
    cardReveal,
    cardPlace,
    pop,
    gliderJump,
    floatieLand,
    upgrade,
    missionComplete,
    cheer,
    pouf,
    sparkles,
    startBoost,
    startBoostBuildUp,
    opponentRemove,
    chestOpen,
    slideWaterLoop,
    slingshotStretchLoop,
    slingshotRelease,
    leagueRankUp,
    slideLoop,
    slideSpeedEffect,
    normalFlying,
    jumpOffTubeV2,
    jumpOnTubeV2,
    finishWaterSplashV2,
    bumpBoxV2,
    slingshotUpgradeSuccess,
    slingshotUpgradeInvalid,
    rocketBoost,
    birdFlockIdle,
    birdFlockDisperse,
    birdFlockBump
};
ENUM_NAMES(SFXAudioType, buttonClick, bumpBotSide, jumpOffTube, jumpOnTube, boosterPick, bumpBotBack, bumpBox,
           waterJetTrigger, bumpPlayerBack, finishWaterSplash, die, gliderPickup, specialOfferBuy, specialOfferPopUp,
           revive, fallOnGround, packReveal, movementSwoosh, cardReveal, cardPlace, pop, gliderJump, floatieLand,
           upgrade, missionComplete, cheer, pouf, sparkles, startBoost, startBoostBuildUp, opponentRemove, chestOpen,
           slideWaterLoop, slingshotStretchLoop, slingshotRelease, leagueRankUp, slideLoop, slideSpeedEffect,
           normalFlying, jumpOffTubeV2, jumpOnTubeV2, finishWaterSplashV2, bumpBoxV2, slingshotUpgradeSuccess,
           slingshotUpgradeInvalid, rocketBoost, birdFlockIdle, birdFlockDisperse, birdFlockBump)

struct SFXAudioClip {
    engine::Ref<engine::AudioClip> audioClip;
    SFXAudioType sfxAudioType{};
    static const engine::FieldTable& Fields();
};

class AudioLibrary : public SingletonMB<AudioLibrary> {
    COMPONENT_TYPE(AudioLibrary, SingletonMB<AudioLibrary>)

public:
    using Clip = engine::Ref<engine::AudioClip>;

    static Clip GetSFXAudioClip(SFXAudioType type);
    static Clip GetRandomSFXAudioClip(SFXAudioType type);
    static void PlaySFX(SFXAudioType type);  // as loud as the last one
    static void PlaySFX(SFXAudioType type, float volumeScale);
    static void PlayFromPoolSFX(SFXAudioType type);  // one of its variants
    static void WarmSFX(SFXAudioType type);          // so that it begins without delay

protected:
    void OnCreate() override;

private:
    static const std::vector<Clip>& ClipsOf(SFXAudioType type);

    std::vector<SFXAudioClip> sfxAudioClips;
    std::map<SFXAudioType, std::vector<Clip>> _clipsByType;
};

}  // namespace flumeway
