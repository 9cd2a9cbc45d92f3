#include "engine/interface/Mask.h"

#include "engine/interface/InterfaceTree.h"

namespace engine {

FIELDS(RectMask, padding)
FIELDS(Mask, radius, inset, showGraphic)

RectMask::RectMask() { InterfaceTree::Changed(); }
RectMask::~RectMask() { InterfaceTree::Changed(); }
Mask::Mask() { InterfaceTree::Changed(); }
Mask::~Mask() { InterfaceTree::Changed(); }

}  // namespace engine
