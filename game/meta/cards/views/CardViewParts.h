// What the views of cards do with their parts, of which a template may leave out those that it has no use for.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

struct CardViewParts {
    static void Write(const engine::Ref<engine::Label>& label, const std::string& text) {
        if (label) label->CopyText(text);
    }
    static void FitToWidth(engine::Image& image, float width);  // in its sprite's proportions
    static void Select(const class CardData& card);             // the player has chosen it
};

}  // namespace flumeway
