#pragma once

#include "profile/next_match.h"

// True for "", "Você" and "Você (3P)": they stand for a device's own player who has no name.
bool is_nobodys_name(const std::string&);

// What the lobby calls the player in this seat. Without a name it's "Piloto_3P", or "Você" for the host.
std::string name_in_room(const NextMatch&, Seat);
