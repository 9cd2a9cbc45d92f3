// One stored value with its default: PlayerPrefsInt coins("Coins", 0, true). With autosave every write asks for
// a save. Nothing is kept beside the store: whoever else writes the key is seen at once.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Maths.h"

#include <string>

namespace flumeway {

template <class T>
class PlayerPrefsVar {
public:
    PlayerPrefsVar(std::string key, T defaultValue = {}, bool autoSave = true)
        : _key(std::move(key)), _defaultValue(std::move(defaultValue)), _autoSave(autoSave) {}

    T Value() const;
    void SetValue(const T& value) const;
    void Add(int amount) const requires std::is_same_v<T, int> { SetValue(engine::CappedSum(Value(), amount)); }
    bool HasValue() const;
    void Clean() const;  // back to the default
    const std::string& Key() const { return _key; }

private:
    std::string _key;
    T _defaultValue;
    bool _autoSave;
};

using PlayerPrefsInt = PlayerPrefsVar<int>;
using PlayerPrefsBool = PlayerPrefsVar<bool>;  // stored as 1 or 0; nothing but 1 reads as true
using PlayerPrefsFloat = PlayerPrefsVar<float>;
using PlayerPrefsString = PlayerPrefsVar<std::string>;
using PlayerPrefsDateTime = PlayerPrefsVar<engine::DateTime>;
using PlayerPrefsVector2 = PlayerPrefsVar<engine::Vector2>;  // vectors keep two decimals
using PlayerPrefsVector3 = PlayerPrefsVar<engine::Vector3>;

extern template class PlayerPrefsVar<int>;
extern template class PlayerPrefsVar<bool>;
extern template class PlayerPrefsVar<float>;
extern template class PlayerPrefsVar<std::string>;
extern template class PlayerPrefsVar<engine::DateTime>;
extern template class PlayerPrefsVar<engine::Vector2>;
extern template class PlayerPrefsVar<engine::Vector3>;

}  // namespace flumeway
