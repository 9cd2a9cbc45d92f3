// From a recipe to a finished sound.
#pragma once

#include "tools/soundmaker/Recipe.h"
#include "tools/soundmaker/Sound.h"

namespace soundmaker {

struct Member {  // of a family: one recipe may give several sounds
    std::string name;
    double tune = 0;
    uint32_t seed = 1;
};

std::vector<Member> MembersOf(const std::vector<Statement>& recipe, const std::string& name);

struct Takes {  // of one sound: the game plays another each time
    std::vector<Member> members;
    bool areClimbing = false;  // in a row each is the next one; otherwise any but the last
};
Takes TakesOf(const std::vector<Statement>& recipe, const Member& member);
bool IsLoop(const std::vector<Statement>& recipe);
Sound Render(const std::vector<Statement>& recipe, const Member& member);

}  // namespace soundmaker
