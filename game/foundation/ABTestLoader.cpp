#include "game/foundation/ABTestLoader.h"

namespace flumeway {

FIELDS(ABTestLoader, _prefabLoader)

}  // namespace flumeway
