#pragma once

#include <string>

// How a nickname looks: "ANA", "1P Ana" and "Ana" with a letter that nobody sees are one, and no two players
// may look alike.
std::string look_of(const std::string& nickname);

bool may_be_called(const std::string& nickname);  // or his words would look like the game's own
