/*
 * Names background as the component's field; there is no other code.
 */
#include "game/sdk/BannerBackground.h"

namespace flumeway {

FIELDS(BannerBackground, background)

}  // namespace flumeway
