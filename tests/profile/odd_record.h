/*
 * Turns a fuzzer's bytes into a Record, so that parsers meet nested, mistyped and out-of-range
 * values under keys they know. OddRecord eats its input from the front, a byte for each choice of
 * count, key, kind and value, and the same bytes give the same record. The helpers at the end
 * abort when a check fails, which is how the fuzzer learns of it.
 */
#pragma once

#include "engine/core/record.h"

// Makes records out of any bytes: the right keys, with right, odd and wrong values.
class OddRecord {
 public:
  OddRecord(const uint8_t* data, size_t size) : _data(data, size) {}

  // The list of keys must not be empty, since a byte is taken modulo its size; a key listed more
  // often is picked more often. Records nest at most three deep below the first, which bounds the
  // recursion.
  Record make(std::span<const char* const> keys, int depth = 0) {
    Record record;
    for (int count = next() % 24; count > 0 && !_data.empty(); --count) {
      const char* key = keys[next() % keys.size()];
      switch (next() % 8) {
        case 0:
          record.set(key, text());
          break;
        case 1:
          record.set(key, bool(next() & 1));
          break;
        case 2:
          record.set(key, ODD_NUMBERS[next() % std::size(ODD_NUMBERS)]);
          break;
        case 3:
          record.set(key, int(next()));
          break;
        case 4:
          record.set(key, std::vector<std::string>{text(), text(), text()});
          break;
        case 5:
          record.set(key, std::vector<double>{double(next()), ODD_NUMBERS[next() % std::size(ODD_NUMBERS)]});
          break;
        case 6:
          if (depth < 3) record.set(key, make(keys, depth + 1));
          break;
        case 7:
          if (depth < 3) record.set(key, std::vector<Record>{make(keys, depth + 1), make(keys, depth + 1)});
          break;
      }
    }
    return record;
  }

 private:
  // 2147483648 is one more than the largest 32-bit int, and 9.3e18 lies beyond the signed 64-bit
  // range. 7 and 8 straddle the last seat, 24 and 25 the highest level.
  static constexpr double ODD_NUMBERS[] = {
      -1, 0, 0.5, 7, 8, 24, 25, 1e9, 2147483648.0, -1e300, 1e300, 9.3e18};
  static constexpr const char* TEXTS[] = {
      "",
      " ",
      "toy_soldier",
      "knight",
      "head_crown",
      "body_pirate",
      "back_jetpack",
      "face_default",
      "../../x",
      "dual",
      "heal_pot",
      "mission_win_match",
      "female",
      "TAG ",
      "2026-09-21",
      "2026-02-30",
      "9999-12-31",
      "WEEK_2026-09-21",
      "room_7",
      "room_99999999999999",
      "phone",
      "phone_ana@x.com",
      "ana@x.com",
      "Piloto",
      "Você",
      "kicked"};

  // Zeros follow the last byte, so that make() can finish a value it has begun.
  uint8_t next() {
    if (_data.empty()) return 0;
    const uint8_t byte = _data[0];
    _data = _data.subspan(1);
    return byte;
  }
  std::string text() {
    const uint8_t which = next();
    // Bytes from 250 up make long texts of one letter: 252 followed by 3 gives 252 times "d".
    return which < 250 ? TEXTS[which % std::size(TEXTS)] : std::string(which, char('a' + next() % 26));
  }

  // This is a view, so the bytes must outlive the object.
  std::span<const uint8_t> _data;
};

inline void must(bool holds) {
  // Unlike assert(), this also checks in builds with NDEBUG.
  if (!holds) abort();
}
inline void must_be_same(const std::string& text, const std::string& other) {
  if (text != other) log_line(text), log_line(other), abort();
}
