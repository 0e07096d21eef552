#pragma once

#include <string>

#include "catalogue/seats.h"

// Who is meant by the name that stands before a line. It may carry his seat: "3P Ana", "3P • Ana" and
// "[3P] Ana" are one player, wherever he sits.
struct Sender {
  std::optional<Seat> seat;  // nothing: the name tells none
  std::string nickname;
};
Sender read_sender(const std::string& label);

std::string extract_clean_nickname(const std::string& label);
std::string nickname_key(const std::string& label);  // the same for "Ana" and "[3P] ANA"
