#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string_view>

#include "engine/core/values.h"

// Names a row of one of the game's tables. A text from outside becomes one only if the table has it, so
// nothing unchecked gets as far as a file's name. In the code, a name that no row has doesn't compile:
//
//   MobileId mobile = "sky_diver";
//   if (mobile == "toy_soldier") …
//   mobile->health, mobile->id, *mobile, wins[mobile.index()]
template <const auto& NAMES, const auto& ROWS>
class Id {
 public:
  static constexpr int COUNT = std::size(NAMES);
  static constexpr std::optional<Id> named(std::string_view text) {  // no old names, and no blanks around it
    const int row = find(text);
    return row < COUNT ? std::optional(Id(row)) : std::nullopt;
  }
  static constexpr auto all() {  // in the table's order
    return []<size_t... ROW>(std::index_sequence<ROW...>) {
      return std::array{Id(int(ROW))...};
    }(std::make_index_sequence<COUNT>());
  }

  consteval Id(const char* name) : Id(find(name)) {
    if (_row >= COUNT) throw "no row has this name";
  }
  constexpr const auto& operator*() const { return ROWS[_row]; }
  constexpr const auto* operator->() const { return &ROWS[_row]; }
  constexpr int index() const { return _row; }
  constexpr Id next(int by = 1) const {  // so many rows further, in a circle; a negative number leads back
    return Id((_row + by % COUNT + COUNT) % COUNT);
  }
  friend constexpr bool operator==(Id, Id) = default;
  friend constexpr auto operator<=>(Id, Id) = default;

 private:
  explicit constexpr Id(int row) : _row(uint8_t(row)) {}
  static constexpr int find(std::string_view text) { return int(std::ranges::find(NAMES, text) - NAMES); }

  uint8_t _row;
};

// For the tables' own files.

// Whether each name has its row, in the same order.
constexpr bool in_order(const auto& names, const auto& rows) {
  for (size_t i = 0; i < std::size(names); ++i)
    if (!rows[i].id || names[i] != rows[i].id) return false;  // without one, a row is missing
  return true;
}

// Likewise for rows that are named by an enumeration.
constexpr bool in_order(const auto& rows, auto name, int count) {
  for (int i = 0; i < int(std::size(rows)); ++i)
    if (int(std::invoke(name, rows[i])) != i) return false;
  return std::size(rows) == size_t(count);
}

template <class Id>
struct OldName {  // by which older versions of the game knew a row
  std::string_view old;
  Id today;
};

template <class Id>
std::optional<Id> find_row(std::string_view name, std::span<const OldName<Id>> old_names) {
  const auto it = std::ranges::find(old_names, name, &OldName<Id>::old);
  return it != old_names.end() ? it->today : Id::named(name);
}
