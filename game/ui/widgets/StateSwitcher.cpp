#include "game/ui/widgets/StateSwitcher.h"

namespace flumeway {

FIELDS(TransformData, Transform, Scale, LocalPosition)
FIELDS(ColorData, Graphic, Color)

}  // namespace flumeway
