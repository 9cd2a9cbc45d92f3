// Counts, at the edge of the race's screens, those who have qualified.
#pragma once

#include "game/ui/views/UIView.h"

namespace flumeway {

class QualificationPopUp : public UIView {
    COMPONENT_TYPE(QualificationPopUp, UIView)

public:
    void Init();
    void ResetView();
    void Show();
    void Hide();
};

}  // namespace flumeway
