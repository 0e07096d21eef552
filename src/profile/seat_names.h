#pragma once

#include "profile/next_match.h"

// As a room calls whoever sits there. Who has no name is called by his seat: "Piloto_3P".
std::string name_in_room(const NextMatch&, Seat);
