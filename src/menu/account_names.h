#pragma once

#include "network/account.h"

// Whose account it is, for a window: short, and in one line. What he hasn't told is empty.
struct AccountNames {
  std::string nickname, email;
};
AccountNames names_of(const Account&);

// Somebody who tries the game for a store. He has to find all of it at once, so he's offered no lesson.
bool is_store_reviewer(const std::string& nickname, const std::string& email);
