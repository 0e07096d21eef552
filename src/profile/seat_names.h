#pragma once

#include "profile/next_match.h"

// "", "Você" and "Você (3P)" stand where each device's own player has no name. Nobody else is called so.
bool is_nobodys_name(const std::string&);

// As a room calls whoever sits there. Who has no name is called by his seat: "Piloto_3P".
std::string name_in_room(const NextMatch&, Seat);
