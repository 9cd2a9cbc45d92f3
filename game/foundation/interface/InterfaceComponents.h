// Components that screens put on their elements: a height that follows the device, a grey-out for what cannot be used,
// and the button for a rewarded video.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/SafeArea.h"
#include "engine/interface/Selectable.h"

#include <map>

namespace flumeway {

struct DeviceHelper {
    static bool HasSafeArea();  // a notch, round corners or a gesture bar cover parts of the screen
};

// As high as authored on a canvas of the reference height; higher canvases make it higher.
class AdjustRectTransformHeight : public engine::Component {
    COMPONENT_TYPE(AdjustRectTransformHeight, engine::Component)

public:
    float defaultHeight = 1920;
    engine::Ref<engine::RectTransform> canvasRectTransform;    // none: the nearest canvas above
    engine::Ref<engine::RectTransform> safeAreaRectTransform;  // none: the nearest safe area above, where there is one
    void Initialize();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Apply();
    float rectTransformHeight = 0, screenHeight = 0;  // as authored; of the canvas, when last applied
};

class Grayscale : public engine::Component {
    COMPONENT_TYPE(Grayscale, engine::Component)

public:
    std::vector<engine::Ref<engine::RectTransform>> roots;
    std::vector<engine::Ref<engine::Graphic>> exceptions;  // never touched
    engine::Ref<engine::Material> material;                // for all but texts
    engine::Color TextColor{0.5f, 0.5f, 0.5f};
    std::vector<engine::Ref<engine::SceneObject>> objectsToEnable, objectsToDisable;  // while it is grey

    void Apply(bool keepInteractable = false);
    void Revert();
    bool IsApplied() const { return isApplied; }

private:
    std::vector<engine::Ref<engine::Graphic>> Graphics() const;  // below the roots
    void Switch(bool isGrey);
    std::map<engine::Ref<engine::Graphic>::Key, engine::Color> textColors;  // while it is grey
    bool isApplied = false;
};

// Can be pressed while a video is ready; until then its icon turns.
class RVButton : public engine::Component {
    COMPONENT_TYPE(RVButton, engine::Component)

public:
    std::string _placementId;  // told to the services whenever the button is shown; may be empty
    engine::Ref<engine::Image> _rvImage;
    engine::Ref<engine::Sprite> _rvIcon, _loadingIcon;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Apply(bool isLoaded);
    void Lock();
    void RestoreIcon();
    static engine::Routine TurnIcon(engine::Ref<RVButton> button);
    engine::Ref<engine::Button> _button;
    engine::Vector3 _defaultIconRotation;
    bool _isRVLoaded = false, hasLocked = false;
    engine::RoutineHandle turning;
};

}  // namespace flumeway
