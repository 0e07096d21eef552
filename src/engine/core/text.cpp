/*
 * Fills values into patterns, trims texts, changes their case and writes log lines. format_all()
 * cuts the pattern into fields and gives them to fmt one by one, with numbers passing through
 * add_number(), which picks the type that shows them shortest.
 */
#include <fmt/format.h>
#include <utf8proc.h>

#include <cassert>
#include <cstdio>

#include "engine/core/values.h"

namespace engine {

// Nothing here asks for the phone's language: a dot stays a dot.
static void add_number(std::string& all, std::string_view pattern, double number) {
  const auto end = std::back_inserter(all);
  const bool digits_named = pattern.find_first_of(".f") != pattern.npos;
  // 3.0 under "{}" shows as 3. The size is tested first, as the cast is undefined for numbers
  // beyond int64_t. NaN fails both comparisons and is formatted as a double.
  if (!digits_named && std::abs(number) < 1e15 && number == double(int64_t(number)))
    fmt::format_to(end, fmt::runtime(pattern), int64_t(number));
  else if (!digits_named && number == double(float(number)))  // 0.1f is 0.1, not 0.10000000149
    fmt::format_to(end, fmt::runtime(pattern), float(number));
  else
    fmt::format_to(end, fmt::runtime(pattern), number);
}

std::string format_all(std::string_view pattern, std::initializer_list<Shown> values) {
  std::string all;
  for (const Shown& value : values) {
    // Values fill the fields in order: "{} of {}" with 3 and 10 gives "3 of 10". There must be a
    // field for each value, and a doubled brace is no escape here.
    const size_t begin = pattern.find('{'), end = pattern.find('}', begin);
    assert(end != pattern.npos);
    all += pattern.substr(0, begin);
    const std::string_view one = pattern.substr(begin, end + 1 - begin);
    if (value.is_text)
      fmt::format_to(std::back_inserter(all), fmt::runtime(one), value.text);
    else
      add_number(all, one, value.number);
    pattern.remove_prefix(end + 1);
  }
  return all += pattern;
}

std::string trimmed(const std::string& text) {
  // Unsigned, or the bytes of UTF-8 letters could be negative and be trimmed like spaces.
  const auto shows = [](char c) { return uint8_t(c) > ' '; };
  const auto begin = std::ranges::find_if(text, shows);
  // Searches back no further than begin, so a text of mere spaces gives an empty one.
  const auto end = std::find_if(text.rbegin(), std::make_reverse_iterator(begin), shows).base();
  return {begin, end};
}

static std::string each_letter(const std::string& text, utf8proc_int32_t (*change)(utf8proc_int32_t)) {
  std::string all;
  all.reserve(text.size());
  const auto* at = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
  for (auto left = utf8proc_ssize_t(text.size()); left > 0;) {
    utf8proc_int32_t letter;
    // Broken bytes give a negative length; a step of at least 1 keeps the loop from standing
    // still.
    const utf8proc_ssize_t length = std::max<utf8proc_ssize_t>(utf8proc_iterate(at, left, &letter), 1);
    if (letter < 0) {
      all += char(*at);  // broken UTF-8 stays as it is
    } else {
      // One code point becomes exactly one other, in at most four bytes, though the text's length
      // in bytes may change.
      utf8proc_uint8_t bytes[4];
      all.append(reinterpret_cast<char*>(bytes), size_t(utf8proc_encode_char(change(letter), bytes)));
    }
    at += length, left -= length;
  }
  return all;
}
std::string upper_case(const std::string& text) {
  return each_letter(text, utf8proc_toupper);
}
std::string lower_case(const std::string& text) {
  return each_letter(text, utf8proc_tolower);
}

void log_line(const std::string& line) {
  std::fprintf(stderr, "%s\n", line.c_str());  // one call, so that threads don't mix their lines
}

}  // namespace engine
