#pragma once

#include "network/account.h"

// Whose account it is, in words for a window: short, and in one line.
struct AccountNames {
  std::string nickname = "Você";
  std::string email = "nenhum";
  bool has_email = false;
};
AccountNames names_of(const Account&);

// Who tries the game for a store has to find all of it, and gets no lesson first.
bool is_store_reviewer(const std::string& nickname, const std::string& email);
