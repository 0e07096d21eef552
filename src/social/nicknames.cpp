/*
 * Splits the label before a line into seat and name; read_sender() does the work, and
 * nickname_key() adds lower case, so that different spellings of one player compare equal.
 */
#include "social/nicknames.h"

#include "engine/core/values.h"

static std::optional<Seat> seat_at(const std::string& text, size_t at) {  // "3P" or "3p"
  if (text.size() < at + 2 || (text[at + 1] != 'P' && text[at + 1] != 'p')) return {};
  return find_seat(text[at] - '1');
}

static size_t bullet_at(const std::string& text, size_t at) {  // how many bytes it has
  for (const std::string_view bullet : {"•", ":", "-"})
    if (text.compare(at, bullet.size(), bullet) == 0) return bullet.size();
  return 0;
}

Sender read_sender(const std::string& label) {
  Sender it = {.nickname = trimmed(label)};
  std::string& name = it.nickname;
  if (name.size() >= 5 && name[0] == '[' && name[3] == ']' && seat_at(name, 1)) {
    it.seat = seat_at(name, 1);
    name = trimmed(name.substr(4));
  }
  // "3P" alone gives the seat and stays as the name.
  if (name.size() == 2 && !it.seat) it.seat = seat_at(name, 0);  // of somebody without a name
  // "3P • Ana" loses "3P", then the bullet, which leaves "Ana". "3Pedro" stays whole, as neither a
  // blank nor a bullet follows. A seat in brackets takes precedence.
  if (name.size() >= 3 && seat_at(name, 0) && (name[2] == ' ' || bullet_at(name, 2))) {
    if (!it.seat) it.seat = seat_at(name, 0);
    name = trimmed(name.substr(2));
    name = trimmed(name.substr(bullet_at(name, 0)));
  }
  return it;
}

std::string extract_clean_nickname(const std::string& label) {
  return read_sender(label).nickname;
}

std::string nickname_key(const std::string& label) {
  return lower_case(extract_clean_nickname(label));
}
