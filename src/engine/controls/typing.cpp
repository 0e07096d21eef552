/*
 * Edits a text and its caret, where the caret counts characters and the text is stored as bytes.
 * characters() lists the byte offsets that translate between the two, and caret_of() brings the
 * caret within that list. An edit makes the list obsolete, so each function works it out anew, and
 * set_caret() must come after the text has changed.
 */
#include "engine/controls/typing.h"

#include <utf8proc.h>

namespace engine::inside {

namespace {

// Where each character of a reader begins, and the end of the last.
std::vector<size_t> characters(std::string_view text) {
  std::vector<size_t> begins;
  const auto* const first = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
  utf8proc_int32_t state = 0, before = 0;
  for (size_t at = 0; at < text.size();) {
    utf8proc_int32_t code = 0;
    const utf8proc_ssize_t length = utf8proc_iterate(first + at, utf8proc_ssize_t(text.size() - at), &code);
    if (length <= 0) code = 0xfffd;
    if (at == 0 || utf8proc_grapheme_break_stateful(before, code, &state)) begins.push_back(at);
    before = code;
    at += size_t(std::max<utf8proc_ssize_t>(1, length));
  }
  // Even an empty text gets this entry, so size() - 1 is both the count of characters and a valid
  // index. "aé" gives 0, 1, 3.
  begins.push_back(text.size());
  return begins;
}

// Without what no line can show: damaged bytes and control characters.
std::string readable(std::string_view text) {
  std::string clean;
  const auto* const first = reinterpret_cast<const utf8proc_uint8_t*>(text.data());
  for (size_t at = 0; at < text.size();) {
    utf8proc_int32_t code = 0;
    const utf8proc_ssize_t length = utf8proc_iterate(first + at, utf8proc_ssize_t(text.size() - at), &code);
    // A damaged byte gives no positive length. It's passed over alone, and reading goes on with
    // the next one.
    const size_t bytes = size_t(std::max<utf8proc_ssize_t>(1, length));
    if (code == '\n' || code == '\t')
      clean += ' ';
    else if (length > 0 && utf8proc_category(code) != UTF8PROC_CATEGORY_CC)
      clean += text.substr(at, bytes);
    at += bytes;
  }
  return clean;
}

size_t caret_of(const Typing& field, const std::vector<size_t>& begins) {
  return std::min(size_t(std::max(0, field.caret)), begins.size() - 1);
}

}  // namespace

// A caret at or behind the last character is stored as AT_THE_END, not as a number. In an empty
// text that is so for 0 too.
void set_caret(Typing& field, size_t caret) {
  const size_t count = characters(field.text).size() - 1;
  field.caret = caret >= count ? Typing::AT_THE_END : int(caret);
}

// Starts from the bounded count, not from field.caret: with a caret of 9 in a text of 3
// characters, -1 leads to 2.
void move_caret(Typing& field, int by) {
  set_caret(field, size_t(std::max(0, characters_before_caret(field) + by)));
}

int characters_before_caret(const Typing& field) {
  return int(caret_of(field, characters(field.text)));
}

int erase_before_caret(Typing& field) {
  const std::vector<size_t> begins = characters(field.text);
  const size_t caret = caret_of(field, begins);
  if (caret == 0) return 0;
  const size_t from = begins[caret - 1], size = begins[caret] - from;
  // Bytes like 10xxxxxx continue a letter and don't count. An e with a separate accent has 3 bytes
  // and 2 letters, but is 1 character.
  const auto begins_letter = [](char c) { return (c & 0xc0) != 0x80; };
  const auto letters = std::ranges::count_if(std::string_view(field.text).substr(from, size), begins_letter);
  field.text.erase(from, size);
  set_caret(field, caret - 1);
  return int(letters);
}

void erase_after_caret(Typing& field) {
  const std::vector<size_t> begins = characters(field.text);
  const size_t caret = caret_of(field, begins);
  if (caret + 1 == begins.size()) return;
  field.text.erase(begins[caret], begins[caret + 1] - begins[caret]);
  set_caret(field, caret);
}

void add(Typing& field, std::string_view typed) {
  const std::vector<size_t> begins = characters(field.text);
  std::string text = readable(typed);
  if (field.most > 0) {
    const std::vector<size_t> fresh = characters(text);
    const size_t left = size_t(std::max(0, field.most - int(begins.size() - 1)));
    // Cuts between characters, never inside one. With most = 5 and 3 characters there, "abcd"
    // becomes "ab".
    text.resize(fresh[std::min(left, fresh.size() - 1)]);
  }
  const size_t at = begins[caret_of(field, begins)];
  field.text.insert(at, text);
  // Counted again because the new text may join its neighbours: an accent typed after an e adds no
  // character. The caret goes to the first boundary at or behind the inserted bytes.
  const std::vector<size_t> now = characters(field.text);
  set_caret(field, size_t(std::ranges::lower_bound(now, at + text.size()) - now.begin()));
}

// One dot for each character, so the caret's count fits the dots too, but byte offsets into
// field.text don't.
std::string shown_text(const Typing& field) {
  if (!field.masked) return field.text;
  std::string dots;
  for (size_t count = characters(field.text).size() - 1; count > 0; --count) dots += "•";
  return dots;
}

}  // namespace engine::inside
