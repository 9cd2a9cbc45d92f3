// The texts as data: versions ("sheets") of a table of keys by language.
//
// A sheet's texts stand in a folder for each topic, one file for each language: content/texts/main/common/DE.json is
// {"PLAY": "Spielen", ...}. What a file leaves out shows in the language's base ("PT" for "PT-BR"), then in English.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/data/DataAsset.h"

namespace flumeway {

struct LanguageRegistry {
    std::map<std::string, std::string, std::less<>> translations;  // by key
};

struct LocalizationSet {
    std::map<std::string, LanguageRegistry, std::less<>> languages;  // by code, in upper case
};

struct LocalizationRow {
    std::string key;
    std::vector<std::string> translations;  // one for each of the sheet's languages; empty: none
    static const engine::FieldTable& Fields();
};

struct LocalizationSheet {
    std::string name;
    std::string folder;  // of the language files, below content/; empty: the rows stand here
    std::vector<std::string> languageCodes;
    std::vector<LocalizationRow> translationRows;

    void ReadFolder();  // English first: its file says which keys there are, and in which order
    LocalizationSet GetLocalizationSet() const;
    static const engine::FieldTable& Fields();
};

class LocalizationData : public engine::DataAsset {
    OBJECT_TYPE(LocalizationData, engine::DataAsset)

public:
    int selectedSheetIndex = -1;
    std::vector<LocalizationSheet> sheetVersions;

    const LocalizationSheet* SelectedSheet() const;  // null: none is selected

protected:
    void OnLoaded() override;
};

// The sheet in use. The asset is "texts/LocData".
struct LocalizationIO {
    static engine::Ref<LocalizationData> Data();
    static bool HasData();
    static const LocalizationSheet* Sheet();
    static int SheetIndexOf(std::string_view name);  // -1: there is none
    static void SelectSheet(int index);              // raises sheetChanged; others are ignored
    static std::vector<std::string> GetSheetNames();
    inline static engine::StaticEvent<> sheetChanged;
};

}  // namespace flumeway
