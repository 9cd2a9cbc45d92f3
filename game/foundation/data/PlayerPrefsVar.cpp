/*
 * Reads and writes typed values in the preferences under one key each. Value and SetValue pick the
 * Get and Set overload by T: numbers and bools are stored as numbers, dates go through
 * DateTimeUtility, vectors become text. A new type needs a Get and Set pair, an instantiation at
 * the end and its extern declaration in the header.
 */
#include "game/foundation/data/PlayerPrefsVar.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/data/Preferences.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/data/PlayerPrefsFlush.h"

#include <charconv>

namespace flumeway {

using namespace engine;

namespace {

// Two decimals are kept, so 1.234 comes back as 1.23.
std::string ToStored(Vector2 value) { return Format("({0:F2}, {1:F2})", value.x, value.y); }
std::string ToStored(Vector3 value) { return Format("({0:F2}, {1:F2}, {2:F2})", value.x, value.y, value.z); }

// The numbers of "(1.50, 2.00)"; false when they are not exactly that many.
template <size_t count>
bool ReadNumbers(std::string_view text, std::array<float, count>& numbers) {
    // The first and last characters are cut off as the brackets. In a shorter text the unsigned
    // size() - 2 would wrap around.
    if (text.size() < 2) return false;
    text = text.substr(1, text.size() - 2);
    for (size_t i = 0; i < count; ++i) {
        const size_t comma = text.find(',');
        // A comma must follow every number but the last: for two numbers, "(1)" fails in the first
        // round and "(1, 2, 3)" in the second.
        if ((comma == std::string_view::npos) != (i + 1 == count)) return false;
        std::string_view part = text.substr(0, comma);
        while (part.starts_with(' ')) part.remove_prefix(1);
        while (part.ends_with(' ')) part.remove_suffix(1);
        const auto [end, error] = FromChars(part.data(), part.data() + part.size(), numbers[i]);
        if (error != std::errc() || end != part.data() + part.size()) return false;
        if (comma != std::string_view::npos) text.remove_prefix(comma + 1);
    }
    return true;
}

template <class V, size_t count>
V ReadVector(const std::string& key, V defaultValue) {
    // Left unset, since it is read only after ReadNumbers has filled all of it.
    std::array<float, count> numbers;
    // For a missing key the default itself is written as text and read back, so it is rounded like
    // a stored value. Only an unreadable text returns it untouched.
    const std::string text = Preferences::GetText(key, ToStored(defaultValue));
    if (!ReadNumbers(text, numbers)) {
        Log::Error("The stored value of {0} is no vector: {1}", key, text);
        return defaultValue;
    }
    return std::apply([](auto... parts) { return V(parts...); }, numbers);
}

// These overloads must stand above the class's methods, or the templates would not find those for
// int, bool and float. Pass the exact type: a string literal would turn into bool before it turned
// into std::string.
int Get(const std::string& key, int otherwise) { return Preferences::GetInt(key, otherwise); }
void Set(const std::string& key, int value) { Preferences::SetInt(key, value); }
bool Get(const std::string& key, bool otherwise) { return Preferences::GetInt(key, otherwise) == 1; }
void Set(const std::string& key, bool value) { Preferences::SetInt(key, value); }
float Get(const std::string& key, float otherwise) { return Preferences::GetFloat(key, otherwise); }
void Set(const std::string& key, float value) { Preferences::SetFloat(key, value); }
std::string Get(const std::string& key, const std::string& otherwise) { return Preferences::GetText(key, otherwise); }
void Set(const std::string& key, const std::string& value) { Preferences::SetText(key, value); }
DateTime Get(const std::string& key, DateTime otherwise) { return DateTimeUtility::LoadDateTime(key, otherwise); }
void Set(const std::string& key, DateTime value) { DateTimeUtility::SaveDateTime(key, value); }
Vector2 Get(const std::string& key, Vector2 otherwise) { return ReadVector<Vector2, 2>(key, otherwise); }
void Set(const std::string& key, Vector2 value) { Preferences::SetText(key, ToStored(value)); }
Vector3 Get(const std::string& key, Vector3 otherwise) { return ReadVector<Vector3, 3>(key, otherwise); }
void Set(const std::string& key, Vector3 value) { Preferences::SetText(key, ToStored(value)); }

}  // namespace

template <class T>
T PlayerPrefsVar<T>::Value() const {
    return Get(_key, _defaultValue);
}
template <class T>
void PlayerPrefsVar<T>::SetValue(const T& value) const {
    Set(_key, value);
    if (_autoSave) PlayerPrefsFlush::RequestFlush();
}
template <class T>
bool PlayerPrefsVar<T>::HasValue() const {
    return Preferences::Has(_key);
}
template <class T>
void PlayerPrefsVar<T>::Clean() const {
    // Asks for no flush, whatever _autoSave says.
    Preferences::Delete(_key);
}

// The header declares these as extern, so each one must be instantiated here or its users fail to
// link.
template class PlayerPrefsVar<int>;
template class PlayerPrefsVar<bool>;
template class PlayerPrefsVar<float>;
template class PlayerPrefsVar<std::string>;
template class PlayerPrefsVar<DateTime>;
template class PlayerPrefsVar<Vector2>;
template class PlayerPrefsVar<Vector3>;

}  // namespace flumeway
