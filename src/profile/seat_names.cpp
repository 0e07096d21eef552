/*
 * Decides which names stand for nobody, and what the lobby shows in place of them.
 */
#include "profile/seat_names.h"

bool is_nobodys_name(const std::string& name) {
  // "Você (3P)" is cut at the bracket to "você"; without a bracket, find gives npos and the whole
  // text stays.
  const std::string text = lower_case(trimmed(name)), word = trimmed(text.substr(0, text.find('(')));
  return text.empty() || word == "você" || word == "voce";
}

std::string name_in_room(const NextMatch& match, Seat seat) {
  const RosterEntry& entry = match.seats[seat];
  const std::string name = trimmed(entry.display_name.empty() ? entry.nickname : entry.display_name);
  if (!is_nobodys_name(name) && name != "Jogador") return name;
  const bool is_host = seat == match.room_host_slot_idx && !entry.is_bot;
  return is_host ? YOU : format_text("Piloto_{}P", number_of(seat));
}
