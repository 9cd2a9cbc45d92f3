// Which kind of lanes a race has, and why it has none. Both go to analytics.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class BraidRaceType {
    None = 0,
    Intro = 1,   // a braid that the race table names
    Single = 2,  // one section by chance, or those of a downhill design
    Multi = 3,   // several, with a few plain tubes between them
    Intertwined = 4,
    Custom = 5,  // authored
};
ENUM_NAMES(BraidRaceType, None, Intro, Single, Multi, Intertwined, Custom)

inline constexpr const char* BraidSkipNoCatalog = "no_catalog";
inline constexpr const char* BraidSkipRaceNumber = "race_number";
inline constexpr const char* BraidSkipRaceTable = "race_table";
inline constexpr const char* BraidSkipMode = "mode";
inline constexpr const char* BraidSkipCustomLevel = "custom_level";
inline constexpr const char* BraidSkipAuthoredLevel = "authored_level";
inline constexpr const char* BraidSkipLevelGeneration = "level_generation";
inline constexpr const char* BraidSkipSlideWidth = "slide_width";
inline constexpr const char* BraidSkipNoPlan = "no_plan";
inline constexpr const char* BraidSkipNoRoom = "no_room";
inline constexpr const char* BraidSkipInvalidSection = "invalid_section";
inline constexpr const char* IntertwinedSkipRaceInterval = "race_interval";
inline constexpr const char* IntertwinedSkipDownhillBraids = "downhill_braids";

}  // namespace flumeway
