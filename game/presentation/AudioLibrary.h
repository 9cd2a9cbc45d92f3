// The game's sounds by kind.
#pragma once

namespace flumeway {

enum class SFXAudioType {  // in the order of their numbers, from 0
    buttonClick, bumpBotSide, jumpOffTube, jumpOnTube, boosterPick, bumpBotBack, bumpBox, waterJetTrigger,
    bumpPlayerBack, finishWaterSplash, die, gliderPickup, specialOfferBuy, specialOfferPopUp, revive, fallOnGround,
    packReveal, movementSwoosh, cardReveal, cardPlace, pop, gliderJump, floatieLand, upgrade, missionComplete,
    cheer, pouf, sparkles, startBoost, startBoostBuildUp, opponentRemove, chestOpen, slideWaterLoop,
    slingshotStretchLoop, slingshotRelease, leagueRankUp, slideLoop, slideSpeedEffect, normalFlying, jumpOffTubeV2,
    jumpOnTubeV2, finishWaterSplashV2, bumpBoxV2, slingshotUpgradeSuccess, slingshotUpgradeInvalid, rocketBoost,
    birdFlockIdle, birdFlockDisperse, birdFlockBump
};

struct AudioLibrary {
    static void PlaySFX(SFXAudioType type);
    static void PlayFromPoolSFX(SFXAudioType type);  // one of its variants
};

}  // namespace flumeway
