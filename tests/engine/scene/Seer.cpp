/*
 * Defines the one list of notes that See appends to.
 */
#include "tests/engine/scene/Seer.h"

FIELDS(Seer, label, friendly, others)
FIELDS(EarlySeer)

std::vector<std::string> seen;
void See(std::string what) { seen.push_back(std::move(what)); }
