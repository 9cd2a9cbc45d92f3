// Many small data assets or templates in one file, which ends in ".table": a list of groups, each with what they share.
//
//     [{"address": "ui/portraits/ring_*", "asset": {"type": "ModelSprite", "model": "models/ring_*"},
//       "rows": ["duck", "swan"]}]
//
// A row's name takes the place of * in the address and in the asset's texts. Rows with fields of their own are written
// as an object: "rows": {"duck": {"turn": 40}, "swan": {}}.
#pragma once

#include "engine/data/Template.h"

namespace engine {

// Each row as if it were a file. Throws JsonError.
std::vector<JsonFile> RowsOfTable(const JsonFile& table);

}  // namespace engine
