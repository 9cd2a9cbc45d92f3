#include "game/ui/widgets/StruckText.h"

namespace flumeway {

using namespace engine;

FIELDS(StruckText, _text, _stroke, _overhang)

void StruckText::OnLateFrame() { _stroke->SetSizeDelta({_text->TextSize().x + 2 * _overhang, _stroke->SizeDelta().y}); }

}  // namespace flumeway
