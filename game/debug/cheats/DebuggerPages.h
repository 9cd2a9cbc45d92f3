// Gives the debugger its pages, and scripts that run with --debugger a way through them:
//
//     {"debugger": "Cheats"}                          opens a page; false closes it
//     {"debug": "Add Coins", "text": "500"}           presses a button, turns a switch or a foldout; also by its row
//     {"print": "debugger"}                           the pages, and the rows of the open one
#pragma once

namespace flumeway {

struct DebuggerPages {
    static void Start();  // after the maker's services
};

}  // namespace flumeway
