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
    const auto codeOf = [](const std::string& address) { return address.substr(address.rfind('/') + 1); };
    std::vector<std::string> addresses = Assets::AddressesBelow(folder);
    std::ranges::stable_partition(addresses, [&](const std::string& address) { return codeOf(address) == "EN"; });
    languageCodes.clear();
    translationRows.clear();
    for (const std::string& address : addresses)
        if (!std::ranges::count(languageCodes, codeOf(address))) languageCodes.push_back(codeOf(address));

    std::unordered_map<std::string, size_t> rows;  // by key
    for (const std::string& address : addresses) {
        const size_t language = size_t(std::ranges::find(languageCodes, codeOf(address)) - languageCodes.begin());
        try {
            const Json file = Json::Parse(Assets::Text(address));
            for (size_t i = 0; i < file.Size(); ++i) {
                const auto [row, isNew] = rows.try_emplace(file.Keys()[i], translationRows.size());
                if (isNew) translationRows.push_back({row->first, std::vector<std::string>(languageCodes.size())});
                std::string& text = translationRows[row->second].translations[language];
                if (!text.empty()) Log::Error("The text {0} of {1} stands in another topic too", row->first, address);
                text = file[i].AsText();
            }
        } catch (const JsonError& error) { Log::Error("The texts {0} are broken: {1}", address, error.what()); }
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
