#include "game/foundation/MinMaxPair.h"

namespace flumeway {

FIELDS(MinMaxPair, Min, Max)

}  // namespace flumeway
