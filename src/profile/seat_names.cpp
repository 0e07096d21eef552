#include "profile/seat_names.h"

std::string name_in_room(const NextMatch& match, Seat seat) {
  const RosterEntry& entry = match.seats[seat];
  const std::string name = trimmed(entry.display_name.empty() ? entry.nickname : entry.display_name);
  const bool is_nobody = name.empty() || name.starts_with(YOU) || name == "Voce" || name == "Jogador";
  if (!is_nobody) return name;
  const bool is_host = seat == match.room_host_slot_idx && !entry.is_bot;
  return is_host ? YOU : format_text("Piloto_{}P", number_of(seat));
}
