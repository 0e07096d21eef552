#pragma once

#include <optional>
#include <string>

// What nobody may guess, and what nobody may read in the database.
std::string make_secret(int letters = 43);  // by which a session is known
std::string make_code();                    // six digits

// Slow on purpose: whoever steals the database has to try each password for as long. `cost` is a power of
// two. It takes 128 MB, too: nothing is known, and nothing hashed, where they can't be had.
std::string hash_password(const std::string& password, int cost);
std::optional<bool> is_password(const std::string& password, const std::string& hashed);

// One that strangers would try first, with whatever account.
bool is_soon_guessed(const std::string& password, const std::string& nickname);
