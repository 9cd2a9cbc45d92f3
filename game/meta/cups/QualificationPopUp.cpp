#include "game/meta/cups/QualificationPopUp.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(QualificationPopUp)

void QualificationPopUp::Init() { NOT_BUILT_YET(); }
void QualificationPopUp::ResetView() { NOT_BUILT_YET(); }
void QualificationPopUp::Show() { NOT_BUILT_YET(); }
void QualificationPopUp::Hide() { NOT_BUILT_YET(); }

}  // namespace flumeway
