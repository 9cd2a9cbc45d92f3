/*
 * Says for each kind of value how it is written as JSON, read, copied and searched for references,
 * all through untyped pointers. A Plain<T> holds the format of a simple type, and PlainType<T>
 * makes a ValueType of it; enums, records, references, lists and method calls have classes of
 * their own. Records and lists hand each part on to the part's own type, so nested values need no
 * extra code. Reading reports a misfit to the ReadContext and returns false, and the same context
 * finds the objects that references name. Copying passes a CopyMap along, through which references
 * and method calls exchange their target.
 */
#include "engine/data/ValueTypes.h"

#include "engine/core/Log.h"
#include "engine/data/Palette.h"
#include "engine/scene/Scene.h"

#include <charconv>
#include <cstring>

namespace engine {
namespace {

using Kind = ValueType::Kind;

// Each plain type says how it is written and how it is read; false: of another kind.
template <class T>
struct Plain;

// Whole numbers are taken too: 1 is true, any other is false.
template <>
struct Plain<bool> {
    static constexpr Kind kind = Kind::Boolean;
    static constexpr const char* expected = "true or false";
    static Json Write(bool value) { return value; }
    static bool Read(const Json& json, bool& value) {
        if (!json.IsBoolean() && !json.IsInteger()) return false;
        value = json.IsBoolean() ? json.AsBoolean() : json.AsInteger() == 1;
        return true;
    }
};
// Refuses a number that T cannot hold instead of cutting it, and leaves the value as it was.
template <class T>
struct PlainInteger {
    static constexpr Kind kind = Kind::Integer;
    static constexpr const char* expected = "a whole number";
    static Json Write(T value) { return Json(int64_t(value)); }
    static bool Read(const Json& json, T& value) {
        // A number passes if it equals its own whole part: 3.0 is fine, 2.5 is not.
        if (!json.IsNumber() || json.AsNumber() != double(json.AsInteger())) return false;
        const int64_t number = json.AsInteger();
        // For unsigned the bounds are 0 and 4294967295, so -1 is refused. The upper test is left
        // out for eight bytes, where an int64_t fits anyway.
        if (number < int64_t(std::numeric_limits<T>::min()) ||
            (sizeof(T) < 8 && number > int64_t(std::numeric_limits<T>::max())))
            return false;
        value = T(number);
        return true;
    }
};
template <>
struct Plain<int> : PlainInteger<int> {};
template <>
struct Plain<unsigned> : PlainInteger<unsigned> {};
template <>
struct Plain<int64_t> : PlainInteger<int64_t> {};
// JSON has no number for infinity, so the text "Infinity" stands for it. Other texts are refused,
// "-Infinity" among them.
template <class T>
struct PlainNumber {
    static constexpr Kind kind = Kind::Number;
    static constexpr const char* expected = "a number";
    static Json Write(T value) { return value; }
    static bool Read(const Json& json, T& value) {
        if (json.IsNumber()) return value = T(json.AsNumber()), true;
        if (json.AsText() == "Infinity") return value = std::numeric_limits<T>::infinity(), true;
        return false;
    }
};
template <>
struct Plain<float> : PlainNumber<float> {};
template <>
struct Plain<double> : PlainNumber<double> {};
template <>
struct Plain<std::string> {
    static constexpr Kind kind = Kind::Text;
    static constexpr const char* expected = "a text";
    static Json Write(const std::string& value) { return value; }
    // Null empties the text, while a number or a list is refused and leaves it alone.
    static bool Read(const Json& json, std::string& value) {
        if (json.IsNull()) return value.clear(), true;
        if (!json.IsText()) return false;
        value = json.AsText();
        return true;
    }
};

// Structures of single floats: a list, or an object with their names.
template <class T, int Count, bool (*Extra)(const Json&, T&) = nullptr>
struct Floats {
    static constexpr Kind kind = Kind::Structure;
    // Looks at the value as bare memory, so T must begin with Count floats, in the same order as
    // the names given to Read.
    static Json Write(const T& value) {
        Json json = Json::Array();
        for (int i = 0; i < Count; ++i) json.Add(reinterpret_cast<const float*>(&value)[i]);
        return json;
    }
    // Works on a copy of the floats and writes it back at the end, so a bad list leaves the value
    // untouched. Parts that are not given keep what they had: a Rect of (0, 0, 10, 10) read from
    // {"width": 5} becomes (0, 0, 5, 10). A list may be shorter than Count, but not shorter than
    // least.
    static bool Read(const Json& json, T& value, const char* const (&names)[Count], int least = Count) {
        float read[Count];
        std::memcpy(read, &value, sizeof read);
        if (json.IsArray() && int(json.Size()) >= least && int(json.Size()) <= Count) {
            for (size_t i = 0; i < json.Size(); ++i) {
                if (!json[i].IsNumber()) return false;
                read[i] = json[i].AsSingle();
            }
        } else if (json.IsObject()) {
            for (int i = 0; i < Count; ++i) read[i] = json[names[i]].AsSingle(read[i]);
        } else {
            return false;
        }
        std::memcpy(static_cast<void*>(&value), read, sizeof read);
        return true;
    }
};
template <>
struct Plain<Vector2> : Floats<Vector2, 2> {
    static constexpr const char* expected = "[x, y]";
    static bool Read(const Json& json, Vector2& value) { return Floats::Read(json, value, {"x", "y"}); }
};
template <>
struct Plain<Vector3> : Floats<Vector3, 3> {
    static constexpr const char* expected = "[x, y, z]";
    static bool Read(const Json& json, Vector3& value) { return Floats::Read(json, value, {"x", "y", "z"}); }
};
template <>
struct Plain<Vector4> : Floats<Vector4, 4> {
    static constexpr const char* expected = "[x, y, z, w]";
    static bool Read(const Json& json, Vector4& value) { return Floats::Read(json, value, {"x", "y", "z", "w"}); }
};
template <>
struct Plain<Rect> : Floats<Rect, 4> {
    static constexpr const char* expected = "[x, y, width, height]";
    static bool Read(const Json& json, Rect& value) { return Floats::Read(json, value, {"x", "y", "width", "height"}); }
};
template <>
struct Plain<Quaternion> : Floats<Quaternion, 4> {
    static constexpr const char* expected = "[x, y, z, w], or three angles";
    // The length of the list decides: [0, 90, 0] is turned into a rotation by Quaternion::Euler,
    // while four numbers are the quaternion's own parts and are taken as they stand.
    static bool Read(const Json& json, Quaternion& value) {
        Vector3 angles;
        if (json.IsArray() && json.Size() == 3)
            return Plain<Vector3>::Read(json, angles) && (value = Quaternion::Euler(angles), true);
        return Floats::Read(json, value, {"x", "y", "z", "w"});
    }
};
template <>
struct Plain<Color> : Floats<Color, 4> {
    static constexpr const char* expected = "a name of the palette, \"#RRGGBB\" or [r, g, b, a]";
    // A text goes to the palette, anything else is read as floats, of which the alpha may be left
    // out.
    static bool Read(const Json& json, Color& value) {
        if (!json.IsText()) {
            // Floats::Read keeps the parts that are not given, so without this [1, 0, 0] over a
            // half transparent color would stay half transparent.
            if (json.IsArray() && json.Size() == 3) value.a = 1;
            return Floats::Read(json, value, {"r", "g", "b", "a"}, 3);
        }
        const std::optional<Color> color = Palette::Parse(json.AsText());
        if (color) value = *color;
        return color.has_value();
    }
};
template <>
struct Plain<Curve> {
    static constexpr Kind kind = Kind::Structure;
    static constexpr const char* expected =
        "a number, or a list of [time, value] or [time, value, in, out, inWeight, outWeight]";
    // Each key is written with its tangents, as four numbers, or as six if it is weighted. Read
    // takes both forms back as full keys and does not smooth the curve anew.
    static Json Write(const Curve& curve) {
        Json json = Json::Array();
        for (const Curve::Key& key : curve.Keys()) {
            std::vector<Json> numbers{key.time, key.value, key.inTangent, key.outTangent};
            if (key.weighted) numbers.insert(numbers.end(), {Json(key.inWeight), Json(key.outWeight)});
            json.Add(Json::Array(std::move(numbers)));
        }
        return json;
    }
    // A lone number makes a constant curve. In a list either no key has tangents, and a smooth
    // curve is laid through the points, or all have them; keys of four and of six numbers may be
    // mixed. The curve is assigned only at the end, so a bad key leaves it as it was.
    static bool Read(const Json& json, Curve& curve) {
        if (json.IsNumber()) return curve = Curve::Constant(json.AsSingle()), true;
        if (!json.IsArray()) return false;
        std::vector<Vector2> points;  // without tangents: a smooth curve through them
        std::vector<Curve::Key> keys;
        for (const Json& key : json.Elements()) {
            if (!key.IsArray() || (key.Size() != 2 && key.Size() != 4 && key.Size() != 6)) return false;
            for (const Json& number : key.Elements())
                if (!number.IsNumber()) return false;
            points.push_back({key[0].AsSingle(), key[1].AsSingle()});
            if (key.Size() == 2) continue;
            Curve::Key full{points.back().x, points.back().y, key[2].AsSingle(), key[3].AsSingle()};
            if (key.Size() == 6)
                full.inWeight = key[4].AsSingle(), full.outWeight = key[5].AsSingle(), full.weighted = true;
            keys.push_back(full);
        }
        // Every key adds a point, but only one with tangents adds a full key. Two keys of two
        // numbers and one of four give three points and one full key, and the curve is refused, as
        // two of its keys would have no tangents.
        if (!keys.empty() && keys.size() != points.size()) return false;
        curve = keys.empty() ? Curve::Smooth(std::move(points)) : Curve(std::move(keys));
        return true;
    }
};
template <>
struct Plain<Gradient> {
    static constexpr Kind kind = Kind::Structure;
    static constexpr const char* expected = "{\"colors\": [[time, color], ...], \"alphas\": [[time, alpha], ...]}";
    static Json Write(const Gradient& gradient) {
        Json json = Json::Object({{"colors", Json::Array()}, {"alphas", Json::Array()}});
        Json colors = Json::Array(), alphas = Json::Array();
        for (const auto& key : gradient.colorKeys) colors.Add(Json::Array({key.time, Plain<Color>::Write(key.color)}));
        for (const auto& key : gradient.alphaKeys) alphas.Add(Json::Array({key.time, key.alpha}));
        json.Set("colors", std::move(colors));
        json.Set("alphas", std::move(alphas));
        return json;
    }
    // Reads into a fresh Gradient, so a failure leaves the old one whole. Unlike with the float
    // structures, what is left out does not stay: without "alphas" the old alpha keys are gone.
    static bool Read(const Json& json, Gradient& gradient) {
        if (!json.IsObject()) return false;
        Gradient read;
        for (const Json& key : json["colors"].Elements()) {
            Color color;
            if (!Plain<Color>::Read(key[1], color)) return false;
            read.colorKeys.push_back({color, key[0].AsSingle()});
        }
        // The JSON has the time first, the key structure has it last, hence the turned order. An
        // alpha that is missing counts as 1.
        for (const Json& key : json["alphas"].Elements())
            read.alphaKeys.push_back({key[1].AsSingle(1), key[0].AsSingle()});
        gradient = std::move(read);
        return true;
    }
};
template <>
struct Plain<LayerMask> {
    static constexpr Kind kind = Kind::Structure;
    static constexpr const char* expected = "a number, or a list of layers' names";
    static Json Write(LayerMask mask) { return Json(int64_t(mask.bits)); }
    // A number is the mask itself: 5 has the bits 1 and 4 and so means the layers 0 and 2. From a
    // list each name sets one bit. One unknown name refuses the whole list, and the mask stays as
    // it was.
    static bool Read(const Json& json, LayerMask& mask) {
        if (json.IsNumber()) return mask.bits = uint32_t(json.AsInteger()), true;
        if (!json.IsArray()) return false;
        uint32_t bits = 0;
        for (const Json& name : json.Elements()) {
            const int layer = Layers::Find(name.AsText());
            if (layer < 0) return false;
            bits |= 1u << layer;
        }
        mask.bits = bits;
        return true;
    }
};

// Turns a Plain<T> into a ValueType. The pointers given to it must really point at a T, since
// nothing here can check that. The message for a misfit is made from expected, as in "expected a
// whole number".
template <class T>
class PlainType final : public ValueType {
public:
    Kind GetKind() const override { return Plain<T>::kind; }
    Json Write(const void* value) const override { return Plain<T>::Write(*static_cast<const T*>(value)); }
    bool Read(const Json& json, void* value, ReadContext& context) const override {
        if (Plain<T>::Read(json, *static_cast<T*>(value))) return true;
        context.Problem(json, std::string("expected ") + Plain<T>::expected);
        return false;
    }
    void Copy(const void* from, void* to, const CopyMap&) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

}  // namespace

// Unlike the reading of a list from JSON, an unknown name costs only a warning and the other
// layers still count. The names are looked up at the time of the call.
LayerMask LayerMask::Of(std::initializer_list<std::string_view> layerNames) {
    LayerMask mask;
    for (const std::string_view name : layerNames) {
        const int layer = Layers::Find(name);
        if (layer >= 0) mask.bits |= 1u << layer;
        else Log::Warning("There is no layer '{0}'", name);
    }
    return mask;
}

// One object for each type, made at the first call and kept until the program ends, so a reference
// to it can be held for good. A type listed below needs its own Plain.
#define PLAIN_TYPE(T)                   \
    template <>                         \
    const ValueType& ValueTypeOf<T>() { \
        static const PlainType<T> type; \
        return type;                    \
    }
PLAIN_TYPE(bool)
PLAIN_TYPE(int)
PLAIN_TYPE(unsigned)
PLAIN_TYPE(int64_t)
PLAIN_TYPE(float)
PLAIN_TYPE(double)
PLAIN_TYPE(std::string)
PLAIN_TYPE(Vector2)
PLAIN_TYPE(Vector3)
PLAIN_TYPE(Vector4)
PLAIN_TYPE(Quaternion)
PLAIN_TYPE(Color)
PLAIN_TYPE(Rect)
PLAIN_TYPE(Curve)
PLAIN_TYPE(Gradient)
PLAIN_TYPE(LayerMask)
#undef PLAIN_TYPE

MethodCall::MethodCall(Object* target, std::string method)
    : target(target), method(std::move(method)), call(target ? target->GetType().FindMethod(this->method) : nullptr) {}

namespace {
// A call to a method of an object, bound by name. Its kind is Reference because it points at an
// object that has to be found when it is read and exchanged when it is copied.
class MethodCallType final : public ValueType {
public:
    Kind GetKind() const override { return Kind::Reference; }
    Json Write(const void* value) const override {
        const auto& call = *static_cast<const MethodCall*>(value);
        return call ? Json(call.Target()->Name() + "." + call.Method()) : Json();
    }
    // The text names a SceneObject, but the call is bound to one of its components: the first
    // whose class or a base of it lists the method.
    bool Read(const Json& json, void* value, ReadContext& context) const override {
        const std::string& text = json.AsText();
        // The last point divides, so the part before it may have points too: "#Door 1.5.Open"
        // means the method Open of "#Door 1.5".
        const size_t point = text.rfind('.');
        if (!json.IsText() || point == std::string::npos)
            return context.Problem(json, "expected \"#Object.Method\""), false;
        auto* const object = dynamic_cast<SceneObject*>(
            context.FindObject(json, std::string_view(text).substr(0, point), &TypeOf<SceneObject>()));
        if (!object) return false;
        for (Component* const component : object->Components()) {
            // The constructor looks the method up in the component's type, so testing the call
            // tells whether the method was found.
            const MethodCall call(component, text.substr(point + 1));
            if (call) return *static_cast<MethodCall*>(value) = call, true;
        }
        context.Problem(json, "no component of '" + object->Name() + "' lists the method " + text.substr(point + 1));
        return false;
    }
    // Binds anew instead of copying the call as it is, so that the copy calls its own component
    // and not that of the original. A call that was not bound stays without a target but keeps the
    // method's name.
    void Copy(const void* from, void* to, const CopyMap& map) const override {
        const auto& call = *static_cast<const MethodCall*>(from);
        *static_cast<MethodCall*>(to) = MethodCall(call ? map.Find(call.Target()) : nullptr, call.Method());
    }
    void EachReference(const void* value, const std::function<void(Object&)>& visit) const override {
        if (Object* const target = static_cast<const MethodCall*>(value)->Target()) visit(*target);
    }
};
}  // namespace
template <>
const ValueType& ValueTypeOf<MethodCall>() {
    static const MethodCallType type;
    return type;
}

// Reads an enum by its size alone. One byte is taken without a sign, so 200 stays 200; the wider
// ones are taken with it, so -1 stays -1.
static int64_t ReadInteger(const void* value, size_t size) {
    if (size == 1) return *static_cast<const uint8_t*>(value);
    if (size == 2) return *static_cast<const int16_t*>(value);
    if (size == 4) return *static_cast<const int32_t*>(value);
    return *static_cast<const int64_t*>(value);
}
Json EnumValueType::Write(const void* value) const { return Json(ReadInteger(value, size)); }
// A text must be one of the enum's names. A number is taken as it is, without asking whether a
// name belongs to it.
bool EnumValueType::Read(const Json& json, void* value, ReadContext& context) const {
    std::optional<int64_t> number;
    if (json.IsText()) number = names.ValueOf(json.AsText());
    else if (json.IsInteger()) number = json.AsInteger();
    if (!number)
        return context.Problem(
                   json, json.IsText() ? "unknown name '" + json.AsText() + "'" : "expected a name or its number"),
               false;
    // The number is eight bytes long, the enum only size: for a one byte enum the value 3 lies in
    // memory as 3 followed by seven zeros, and copying the first byte is enough.
    std::memcpy(value, &*number, size);  // the lower bytes come first on all our processors
    return true;
}
void EnumValueType::Copy(const void* from, void* to, const CopyMap&) const { std::memcpy(to, from, size); }

Json RecordValueType::Write(const void* value) const { return WriteFields(table(), value); }
bool RecordValueType::Read(const Json& json, void* value, ReadContext& context) const {
    return ReadFields(table(), value, json, context);
}
void RecordValueType::Copy(const void* from, void* to, const CopyMap& map) const { CopyFields(table(), from, to, map); }
// Passes through every field, so references deep inside nested records and lists are visited too.
// The const_cast is there because address takes a pointer to something changeable; nothing is
// written here.
void RecordValueType::EachReference(const void* value, const std::function<void(Object&)>& visit) const {
    for (const Field& field : table().All()) field.type->EachReference(field.address(const_cast<void*>(value)), visit);
}

Json ReferenceValueType::Write(const void* value) const {
    const Object* const object = Get(value);
    return object ? Json(object->Name()) : Json();
}
// Null and an empty text are valid and clear the reference. Otherwise the context finds the
// object, and Set refuses it if it is not of the type that the field wants.
bool ReferenceValueType::Read(const Json& json, void* value, ReadContext& context) const {
    if (json.IsNull() || (json.IsText() && json.AsText().empty())) return Set(value, nullptr);
    if (!json.IsText()) return context.Problem(json, "expected a reference"), false;
    Object* const object = context.FindObject(json, json.AsText(), Wanted());
    if (!object) return false;  // reported by the context
    if (Set(value, object)) return true;
    // The text names an object while the field may want a component on it. If a field for a Sway
    // has "#Crown/Leaf", Set refuses the object Leaf, and the first Sway among its components is
    // taken.
    if (const auto* const tree = dynamic_cast<const SceneObject*>(object)) {
        for (Component* const component : tree->Components())
            if (Set(value, component)) return true;
    }
    context.Problem(json, "'" + json.AsText() + "' is no " + std::string(Wanted() ? Wanted()->name : "such object"));
    return false;
}
// The map is asked for what shall stand in the original target's place, so that a copied tree can
// refer to its own parts. A null reference stays null.
void ReferenceValueType::Copy(const void* from, void* to, const CopyMap& map) const {
    Object* const object = Get(from);
    Set(to, object ? map.Find(object) : nullptr);
}
void ReferenceValueType::EachReference(const void* value, const std::function<void(Object&)>& visit) const {
    if (Object* const object = Get(value)) visit(*object);
}

Json ListValueType::Write(const void* value) const {
    Json json = Json::Array();
    for (size_t i = 0; i < Count(value); ++i) json.Add(ElementType()->Write(Element(const_cast<void*>(value), i)));
    return json;
}
// The list gets the length of the JSON even if some elements are bad, and false then means that at
// least one was.
bool ListValueType::Read(const Json& json, void* value, ReadContext& context) const {
    if (!json.IsArray()) return context.Problem(json, "expected a list"), false;
    Resize(value, json.Size());
    bool good = true;
    // &= does not stop at the first failure as && would: in a list of numbers [1, "x", 3] the text
    // is reported and the 3 is still read.
    for (size_t i = 0; i < json.Size(); ++i) good &= ElementType()->Read(json[i], Element(value, i), context);
    return good;
}
void ListValueType::Copy(const void* from, void* to, const CopyMap& map) const {
    // Comes first, so that each element of the source has a place to be copied to.
    Resize(to, Count(from));
    for (size_t i = 0; i < Count(from); ++i)
        ElementType()->Copy(Element(const_cast<void*>(from), i), Element(to, i), map);
}
void ListValueType::EachReference(const void* value, const std::function<void(Object&)>& visit) const {
    for (size_t i = 0; i < Count(value); ++i) ElementType()->EachReference(Element(const_cast<void*>(value), i), visit);
}

// std::vector<bool> packs its elements into bits, which have no address of their own, so the
// general way over Element and a pointer cannot work and the list is handled as a whole.
Json VectorValueType<bool>::Write(const void* value) const {
    Json json = Json::Array();
    for (const bool element : *static_cast<const std::vector<bool>*>(value)) json.Add(element);
    return json;
}
bool VectorValueType<bool>::Read(const Json& json, void* value, ReadContext& context) const {
    if (!json.IsArray()) return context.Problem(json, "expected a list"), false;
    static_cast<std::vector<bool>*>(value)->clear();
    for (const Json& element : json.Elements()) static_cast<std::vector<bool>*>(value)->push_back(element.AsBoolean());
    return true;
}
void VectorValueType<bool>::Copy(const void* from, void* to, const CopyMap&) const {
    *static_cast<std::vector<bool>*>(to) = *static_cast<const std::vector<bool>*>(from);
}

// Keys of JSON objects are texts, so a numeric key goes through KeyText on the way out and ReadKey
// on the way in: 42 becomes "42" and 42 again.
std::string KeyText(const std::string& key) { return key; }
std::string KeyText(int64_t key) { return std::to_string(key); }
bool ReadKey(std::string_view text, std::string& key) { return key = text, true; }
// The number has to reach the end of the text: with "12a" parsing stops at the "a", and the result
// is false.
bool ReadKey(std::string_view text, int64_t& key) {
    return std::from_chars(text.data(), text.data() + text.size(), key).ptr == text.data() + text.size();
}

}  // namespace engine
