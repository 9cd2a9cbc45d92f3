/*
 * Defines the field tables of both range types, Min before Max.
 */
#include "game/foundation/MinMaxPair.h"

namespace flumeway {

FIELDS(MinMaxPair, Min, Max)
FIELDS(MinMaxPairInt, Min, Max)

}  // namespace flumeway
