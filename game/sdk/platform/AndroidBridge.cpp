#include "game/sdk/platform/AndroidBridge.h"

#include "engine/core/Static.h"
#include "engine/scene/Scene.h"

namespace flumeway {

namespace {

engine::Static<std::map<std::string, AndroidObject, std::less<>>> classes;

}  // namespace

AndroidObject AndroidValue::Object() const {
    const AndroidObject object = As<AndroidObject>();
    if (!object) throw std::runtime_error("the phone gave no object");
    return object;
}

AndroidObject AndroidHandle::Make(Members members) {
    const auto handle = std::make_shared<AndroidHandle>();
    handle->members = std::move(members);
    return handle;
}

AndroidValue AndroidHandle::Call(std::string_view method, const Arguments& arguments) const {
    const auto found = members.find(method);
    if (found == members.end()) throw std::runtime_error("no such member: " + std::string(method));
    return found->second(arguments);
}

void AndroidBridge::AddClass(std::string name, AndroidObject type) { (*classes)[std::move(name)] = std::move(type); }

AndroidObject AndroidBridge::Class(std::string_view name) {
    const auto found = classes->find(name);
    if (found == classes->end() || !found->second) throw std::runtime_error("no such class: " + std::string(name));
    return found->second;
}

AndroidObject AndroidBridge::New(std::string_view name, const AndroidHandle::Arguments& arguments) {
    return Class(name)->Call("new", arguments).Object();
}

void AndroidBridge::SendMessage(std::string_view objectName, std::string_view method, const std::string& text) {
    const engine::Ref<engine::SceneObject> object = engine::Scenes::FindObject(objectName);
    if (!object) return engine::Log::Warning("No object {0} takes the message {1}", objectName, method);
    const std::vector<engine::Component*> components(object->Components().begin(), object->Components().end());
    for (engine::Component* const component : components)
        if (auto* const receiver = dynamic_cast<IAndroidMessageReceiver*>(component))
            receiver->OnAndroidMessage(method, text);
}

AndroidObject AndroidBridge::CurrentActivity() {
    const AndroidValue activity = Class(PlayerClass)->Get("currentActivity");
    return activity.IsNothing() ? nullptr : activity.Object();
}

}  // namespace flumeway
