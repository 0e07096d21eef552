#pragma once

#include "profile/next_match.h"

// True for "", "Você" and "Você (3P)": they stand for a device's own player who has no name.
bool is_nobodys_name(const std::string&);

// What the others in a room read. A player without a name is called after the seat: "Piloto_3P".
std::string name_in_room(const NextMatch&, Seat);
