// The phone's own classes, reached by name. A machine that is no phone has stand-ins for some of them
// (sdk/local/LocalPhone.h); asking for any other throws, as it does on a phone that lacks the class.
//
//     const AndroidObject context = AndroidBridge::CurrentActivity()->Call("getApplicationContext").Object();
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace flumeway {

class AndroidHandle;
using AndroidObject = std::shared_ptr<AndroidHandle>;  // released with its last holder

// An argument or a result. Asking for another kind than it holds throws; nothing reads as empty.
class AndroidValue {
public:
    using Bytes = std::vector<uint8_t>;
    using Texts = std::vector<std::string>;

    AndroidValue() = default;
    AndroidValue(bool truth) : value(truth) {}
    AndroidValue(int number) : value(int64_t(number)) {}
    AndroidValue(int64_t number) : value(number) {}
    AndroidValue(const char* text) : value(std::string(text)) {}
    AndroidValue(std::string text) : value(std::move(text)) {}
    AndroidValue(Bytes bytes) : value(std::move(bytes)) {}
    AndroidValue(Texts texts) : value(std::move(texts)) {}
    AndroidValue(AndroidObject object) : value(std::move(object)) {}

    bool IsNothing() const { return value.index() == 0; }
    bool Truth() const { return As<bool>(); }
    int64_t Number() const { return As<int64_t>(); }
    std::string Text() const { return As<std::string>(); }
    Bytes ByteArray() const { return As<Bytes>(); }
    AndroidObject Object() const;  // throws where there is none

private:
    template <class T>
    T As() const {
        return IsNothing() ? T() : std::get<T>(value);
    }
    std::variant<std::monostate, bool, int64_t, std::string, Bytes, Texts, AndroidObject> value;
};

// An object, or a class with its static members.
class AndroidHandle {
public:
    using Arguments = std::vector<AndroidValue>;
    using Member = std::function<AndroidValue(const Arguments&)>;
    using Members = std::map<std::string, Member, std::less<>>;  // a field takes no arguments; "new" constructs

    static AndroidObject Make(Members members);
    AndroidValue Call(std::string_view method, const Arguments& arguments = {}) const;
    AndroidValue Get(std::string_view field) const { return Call(field); }

private:
    Members members;
};

// A component that the phone's classes can send messages to, by the name of its object.
class IAndroidMessageReceiver {
public:
    virtual ~IAndroidMessageReceiver() = default;
    virtual void OnAndroidMessage(std::string_view method, const std::string& text) = 0;
};

struct AndroidBridge {
    static constexpr const char* PlayerClass = "com.tolvex.flumeway.Player";

    static void AddClass(std::string name, AndroidObject type);  // in place of one of that name; none removes it
    static AndroidObject Class(std::string_view name);
    static AndroidObject New(std::string_view name, const AndroidHandle::Arguments& arguments);
    static void SendMessage(std::string_view objectName, std::string_view method, const std::string& text = {});
    static AndroidObject CurrentActivity();  // none while there is none
};

}  // namespace flumeway
