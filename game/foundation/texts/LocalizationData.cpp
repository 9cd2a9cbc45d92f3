#include "game/foundation/texts/LocalizationData.h"

#include "engine/core/FormatCulture.h"
#include "engine/data/Assets.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(LocalizationRow, key, translations)
FIELDS(LocalizationSheet, name, folder, languageCodes, translationRows)
FIELDS(LocalizationData, selectedSheetIndex, sheetVersions)

void LocalizationSheet::ReadFolder() {
    languageCodes.clear();
    translationRows.clear();
    for (const std::string& address : Assets::AddressesBelow(folder))
        languageCodes.push_back(address.substr(folder.size() + 1));
    std::ranges::stable_partition(languageCodes, [](const std::string& code) { return code == "EN"; });

    std::map<std::string_view, size_t> places;  // of the keys; their texts stay where they are in the files
    std::vector<Json> files;
    for (const std::string& code : languageCodes) {
        try {
            files.push_back(Json::Parse(Assets::Text(folder + "/" + code)));
        } catch (const JsonError& error) {
            Log::Error("The texts {0}/{1} are broken: {2}", folder, code, error.what());
            files.push_back(Json::Object());
        }
    }
    for (size_t language = 0; language < files.size(); ++language) {
        const Json& file = files[language];
        for (size_t i = 0; i < file.Size(); ++i) {
            const auto [place, isNew] = places.try_emplace(file.Keys()[i], translationRows.size());
            if (isNew) translationRows.push_back({file.Keys()[i], std::vector<std::string>(languageCodes.size())});
            translationRows[place->second].translations[language] = file[i].AsText();
        }
    }
}

LocalizationSet LocalizationSheet::GetLocalizationSet() const {
    LocalizationSet set;
    for (size_t i = 0; i < languageCodes.size(); ++i) {
        LanguageRegistry& registry = set.languages[ToUpper(languageCodes[i])];
        for (const LocalizationRow& row : translationRows)
            if (i < row.translations.size()) registry.translations.emplace(row.key, row.translations[i]);
    }
    return set;
}

const LocalizationSheet* LocalizationData::SelectedSheet() const {
    if (selectedSheetIndex < 0 || sheetVersions.empty()) return nullptr;
    return &sheetVersions[std::min(size_t(selectedSheetIndex), sheetVersions.size() - 1)];
}
void LocalizationData::OnLoaded() {
    for (LocalizationSheet& sheet : sheetVersions)
        if (!sheet.folder.empty()) sheet.ReadFolder();
}

Ref<LocalizationData> LocalizationIO::Data() {
    return Assets::Exists("texts/LocData") ? Assets::Get<LocalizationData>("texts/LocData") : nullptr;
}
bool LocalizationIO::HasData() {
    const Ref<LocalizationData> data = Data();
    return data && !data->sheetVersions.empty();
}
const LocalizationSheet* LocalizationIO::Sheet() { return HasData() ? Data()->SelectedSheet() : nullptr; }

std::vector<std::string> LocalizationIO::GetSheetNames() {
    std::vector<std::string> names;
    if (HasData())
        for (const LocalizationSheet& sheet : Data()->sheetVersions) names.push_back(sheet.name);
    return names;
}
int LocalizationIO::SheetIndexOf(std::string_view name) {
    const std::vector<std::string> names = GetSheetNames();
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : int(found - names.begin());
}
void LocalizationIO::SelectSheet(int index) {
    if (!HasData() || index < 0 || size_t(index) >= Data()->sheetVersions.size()) return;
    Data()->selectedSheetIndex = index;
    sheetChanged.Raise();
}

}  // namespace flumeway
