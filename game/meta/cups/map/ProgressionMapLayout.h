// Lays the map out for the areas that are configured, from the bottom up: a pedestal on an island for each node, in
// turn left and right, a sign before each area, and each world's sea. It stands on the scroll view's content. Only the
// islands near the view have their pictures loaded.
#pragma once

#include "engine/data/Assets.h"
#include "engine/interface/Image.h"

#include <map>

namespace flumeway {

class EnvironmentMapElement;
class UIPathProgressBar;
struct ProgressionArea;

class ProgressionMapLayout : public engine::Component {
    COMPONENT_TYPE(ProgressionMapLayout, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;

    // Templates.
    Object pedestal;  // with the parts Number and Reached
    Object island;    // with the part Picture
    engine::Ref<EnvironmentMapElement> sign;

    Object islands;  // parents, below and above the ribbons
    Object pedestals;
    engine::Ref<engine::RectTransform> start;  // of the path
    std::vector<engine::Ref<UIPathProgressBar>> ribbons;
    engine::Ref<engine::GradientImage> sea;
    std::map<std::string, engine::Color> seaColors;  // by world
    engine::Vector2 step{210, 330};                  // of a pedestal from the middle; from one to the next
    float margin = 420;                              // below the first and above the last

    void Build();                    // once
    void ShowPosition(float point);  // pedestals passed, and the way to the next

protected:
    void OnLateFrame() override;
    void OnDisable() override;

private:
    struct Station {
        Object reachedMark;
        engine::Ref<engine::Image> picture;
        std::string address;
        engine::AssetHandle<engine::Sprite> loaded;
    };
    struct Area {
        engine::Ref<EnvironmentMapElement> sign;
        int firstNode = 0;
        int nodes = 0;
    };

    engine::Vector2 PlaceOf(int number) const;
    engine::Ref<engine::RectTransform> AddStation(const ProgressionArea& area, int nodeInArea);
    void AddSign(const ProgressionArea& area);
    static void Forget(Station& station);

    std::vector<Station> stations;
    std::vector<Area> areas;
};

}  // namespace flumeway
