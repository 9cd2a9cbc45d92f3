// Scene objects as files. A template:
//
//     {"tag": "obstacle", "layer": "Props", "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2, "active": true,
//      "components": [{"type": "Sway", "speed": 3, "leaf": "#Crown/Leaf"}],
//      "children": [{"name": "Crown"}, {"template": "props/coconut", "position": [0, 4, 0]}]}
//
// All keys may be left out; the name is then that of the file. With "template" (or "extends") an object is a copy
// of another template, and the other keys change the copy: a component of a type that it has is changed, others
// are added, {"type": "Sway", "remove": true} takes one away; "children" are added; "changes" reach what stands
// below by its path: {"Crown/Leaf": {"scale": 3}, "Trunk": {"remove": true}}.
//
// A scene is {"roots": [objects], "settings": [{"type": a data asset's type, fields}]}.
//
// References in fields are texts: "#Crown/Leaf" an object of the same file ("#" a template's own root; in a scene
// the path begins with a root's name), or the component on it that the field wants; "@Game/Managers" an object of
// another loaded scene, only in scenes; anything else is an asset's address. A MethodCall adds ".Method".
#pragma once

#include "engine/data/Assets.h"
#include "engine/data/Json.h"

namespace engine {

// A file that was read but not yet built; made on any thread.
struct JsonFile {
    std::string path, address;
    Json json;

    enum class Kind { Template, DataAsset, Scene, Other };  // others are read by the room that knows them
    Kind GetKind() const;
};

class SceneFile : public Object {  // what stands behind a scene's address
    OBJECT_TYPE(SceneFile, Object)
public:
    std::shared_ptr<const JsonFile> file;
};

struct BuiltScene {
    std::vector<SceneObject*> roots;  // asleep
    std::vector<Ref<DataAsset>> settings;
};

// Each reports what is wrong, with file and line, and goes on with the rest. `announce` is told of the object before
// its fields are read, so that things may refer to each other.
SceneObject* BuildTemplate(const JsonFile& file, const std::function<void(Object*)>& announce);
DataAsset* BuildDataAsset(const JsonFile& file, const std::function<void(Object*)>& announce);
BuiltScene BuildScene(const JsonFile& file);
void CheckScenes(std::span<const std::shared_ptr<const JsonFile>> files);  // together, since they refer to each other

// The assets that a file refers to, with the types that its fields want.
std::vector<AssetNeed> NeedsOf(const JsonFile& file);

}  // namespace engine
