// A designer's data asset that a JSON text from remote configuration may overwrite.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

class ExportableScripableObject : public engine::DataAsset {
    OBJECT_TYPE(ExportableScripableObject, engine::DataAsset)

public:
    // Fields that the text doesn't mention keep their values; a broken text is reported and changes nothing.
    void ImportFromJson(std::string_view text);
    std::string ExportToJson() const;
};

}  // namespace flumeway
