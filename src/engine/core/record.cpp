/*
 * Turns JSON text into values that are asked for by key, and turns them back into text. A text
 * must pass a check of its size and depth before the library parses it. The readings go through
 * value_at(), which gives a shared null for what is missing, so that their defaults apply. A
 * record taken out of another points into the same tree and keeps that tree alive, so nothing is
 * copied for reading. The setters end in put(), which first makes a copy if the tree is shared.
 */
#include "engine/core/record.h"

#include <utf8proc.h>

#include <nlohmann/json.hpp>

namespace engine {
namespace {

using Json = nlohmann::json;
// 4 << 20 is 4,194,304 bytes. A text of exactly that size still passes.
constexpr size_t LARGEST = 4 << 20;  // may take thirty times as much when it is read
// 64 brackets may be open at once; the 65th is refused.
constexpr int DEEPEST = 64;

// Where it gets too deep, or its end. The library reads any depth, but its copies would end on the stack.
size_t depth_ends(const std::string& json) {
  // Brackets are only counted, not matched by kind, since the parser refuses a wrong pair itself.
  int depth = 0;
  bool in_text = false;
  for (size_t i = 0; i < json.size(); ++i) {
    const char c = json[i];
    if (in_text) {
      // Skips whatever follows a backslash. In "a\"b" the quote after the backslash is passed
      // over, while c is still the backslash, so the text goes on.
      i += c == '\\';
      in_text = c != '"';
    } else if (c == '"') {
      in_text = true;
    } else if (c == '{' || c == '[') {
      // This place is always less than the size, so callers tell a fault from success by comparing
      // the two.
      if (++depth > DEEPEST) return i;
    } else if (c == '}' || c == ']') {
      --depth;
    }
  }
  return json.size();
}

// Builds nothing; it only hears where the library stops, and why.
struct FaultFinder : nlohmann::detail::json_sax_acceptor<Json> {
  size_t place = 0;
  // Stays if the parser finds no error. For a text that read() refused, this means that it is
  // valid JSON but a lone number, text, flag or null.
  std::string reason = "neither a record nor a list";

  bool parse_error(size_t read, const std::string&, const Json::exception& error) {
    place = read - std::min<size_t>(read, 1);  // the last letter read is the one that's wrong
    reason = error.what();
    for (const char* end : {"] ", ": "})  // of the error's number, and of the place
      if (const size_t at = reason.find(end); at != reason.npos) reason.erase(0, at + 2);
    return false;
  }
};

// Counts code points, not bytes, and so never cuts one in half: of "äb" with most = 1 the two
// bytes of "ä" remain. A broken byte counts as one letter, which also keeps the loop moving.
std::string cut(const std::string& text, int most) {
  size_t at = 0;
  for (int count = 0; count < most && at < text.size(); ++count) {
    utf8proc_int32_t letter;
    const auto* from = reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + at;
    at += size_t(
        std::max<utf8proc_ssize_t>(1, utf8proc_iterate(from, utf8proc_ssize_t(text.size() - at), &letter)));
  }
  return text.substr(0, at);
}

// The reference points into the tree, so it holds only as long as a record keeps that tree and
// nobody changes it. A key asked of something that isn't an object gives null as well.
const Json& value_at(const std::shared_ptr<void>& json, const char* key) {
  static const Json NONE;
  const Json& it = *static_cast<const Json*>(json.get());
  if (!key) return it;
  const auto found = it.is_object() ? it.find(key) : it.end();
  return found == it.end() ? NONE : *found;
}

// Copied only if somebody else has it, too.
Json taken(const std::shared_ptr<void>& json) {
  Json& it = *static_cast<Json*>(json.get());
  return json.use_count() > 1 ? it : std::move(it);
}

// Writes 3.0 as 3. Below 9e15, which is a little less than 2^53, a double holds whole numbers
// exactly and they fit into int64_t. JSON knows neither NaN nor infinity, so these become 0.
Json whole_or_not(double number) {
  if (!std::isfinite(number)) return 0;
  return std::abs(number) < 9e15 && number == std::trunc(number) ? Json(int64_t(number)) : Json(number);
}

}  // namespace

// There is a value from the start, because value_at() follows the pointer without a check.
Record::Record() : _json(std::make_shared<Json>(Json::object())) {}

std::optional<Record> Record::read(const std::string& json) {
  if (json.size() > LARGEST || depth_ends(json) < json.size()) return {};
  Record record;
  *static_cast<Json*>(record._json.get()) = Json::parse(json, nullptr, false);
  const Json& it = value_at(record._json, nullptr);
  // The parser was told not to throw. Damaged text gives a discarded value, which is neither of
  // the two kinds and so ends here, too.
  if (!it.is_object() && !it.is_array()) return {};
  return record;
}

// Checks in the same order as read(), so that it names the limit which stopped that one.
Record::Fault Record::fault_in(const std::string& json) {
  FaultFinder finder;
  if (json.size() > LARGEST)
    finder.reason = format_text("larger than {} bytes", LARGEST);
  else if (const size_t end = depth_ends(json); end < json.size())
    finder.place = end, finder.reason = format_text("deeper than {} levels", DEEPEST);
  else
    std::ignore = Json::sax_parse(json, &finder);
  return {1 + int(std::ranges::count(json.substr(0, finder.place), '\n')), finder.reason};
}

std::string Record::written() const {
  return value_at(_json, nullptr).dump(-1, ' ', false, Json::error_handler_t::replace);
}

// A JSON null is NOTHING, just like a missing key, so has() can't tell them apart.
Record::Kind Record::kind(const char* key) const {
  const Json& it = value_at(_json, key);
  return it.is_string()    ? TEXT
         : it.is_number()  ? NUMBER
         : it.is_boolean() ? FLAG
         : it.is_array()   ? LIST
         : it.is_object()  ? RECORD
                           : NOTHING;
}

// The library's objects are sorted by key, so this is not the order in which the text had them.
std::vector<std::string> Record::keys() const {
  std::vector<std::string> keys;
  const Json& it = value_at(_json, nullptr);
  if (it.is_object())
    for (const auto& [key, unused] : it.items()) keys.push_back(key);
  return keys;
}

std::string Record::text(const char* key, const char* otherwise, int most) const {
  const Json& it = value_at(_json, key);
  return it.is_string() ? cut(it.get_ref<const std::string&>(), most) : otherwise;
}

// The default is clamped as well: 0 with a low of 1 gives 1. Only a default that isn't finite
// comes back untouched.
double Record::number(const char* key, double otherwise, double low, double high) const {
  const Json& it = value_at(_json, key);
  const double number = it.is_number() ? it.get<double>() : otherwise;
  return std::isfinite(number) ? std::clamp(number, low, high) : otherwise;
}

bool Record::flag(const char* key, bool otherwise) const {
  const Json& it = value_at(_json, key);
  return it.is_boolean() ? it.get<bool>() : otherwise;
}

Record Record::value(const char* key) const {
  Record part;
  const Json& it = value_at(_json, key);
  // The new pointer shares the count of the whole tree but points at the part. While others hold
  // the tree, put() sees that count and copies before it writes.
  if (!it.is_null()) part._json = {_json, const_cast<Json*>(&it)};
  return part;
}

Record Record::record(const char* key) const {
  return kind(key) == RECORD ? value(key) : Record();
}

std::vector<Record> Record::list(const char* key, int most) const {
  std::vector<Record> all;
  const Json& list = value_at(_json, key);
  if (!list.is_array()) return all;
  for (const Json& it : list) {
    if (int(all.size()) >= most) break;
    all.emplace_back()._json = {_json, const_cast<Json*>(&it)};
  }
  return all;
}

// Entries of another kind are skipped and don't count towards the most.
std::vector<std::string> Record::texts(const char* key, int most, int most_characters) const {
  std::vector<std::string> all;
  const Json& list = value_at(_json, key);
  if (!list.is_array()) return all;
  for (const Json& it : list)
    if (it.is_string() && int(all.size()) < most)
      all.push_back(cut(it.get_ref<const std::string&>(), most_characters));
  return all;
}

std::vector<double> Record::numbers(const char* key, int most) const {
  std::vector<double> all;
  const Json& list = value_at(_json, key);
  if (!list.is_array()) return all;
  for (const Json& it : list)
    if (it.is_number() && int(all.size()) < most && std::isfinite(it.get<double>()))
      all.push_back(it.get<double>());
  return all;
}

template <class Value>
Record& Record::put(const char* key, Value value) {
  // Copies just the value this record points at, not the tree around it. From then on changes no
  // longer reach the records that shared it.
  if (_json.use_count() > 1) _json = std::make_shared<Json>(*static_cast<Json*>(_json.get()));
  Json& it = *static_cast<Json*>(_json.get());
  // A list or any other value gives way to an empty object, and its content is lost. Unlike the
  // readings, this needs a key that isn't null.
  if (!it.is_object()) it = Json::object();
  it[key] = std::move(value);
  return *this;
}

Record& Record::set(const char* key, const std::string& text) {
  return put(key, text);
}
Record& Record::set(const char* key, const char* text) {
  return put(key, std::string(text));
}
Record& Record::set(const char* key, double number) {
  return put(key, whole_or_not(number));
}
Record& Record::set(const char* key, int number) {
  return put(key, number);
}
Record& Record::set(const char* key, bool flag) {
  return put(key, flag);
}
Record& Record::set(const char* key, Record record) {
  Json value = taken(record._json);
  record._json.reset();  // it may be a part of this one, which then would be copied as a whole
  return put(key, std::move(value));
}
Record& Record::set(const char* key, const std::vector<std::string>& texts) {
  return put(key, texts);
}
Record& Record::set(const char* key, std::vector<Record> records) {
  Json list = Json::array();
  // Records from one list() share a tree, so they are copied; one that nobody else holds is moved.
  for (const Record& record : records) list.push_back(taken(record._json));
  return put(key, std::move(list));
}
Record& Record::set(const char* key, const std::vector<bool>& flags) {
  return put(key, flags);
}
Record& Record::set(const char* key, const std::vector<double>& numbers) {
  Json list = Json::array();
  for (const double number : numbers) list.push_back(whole_or_not(number));
  return put(key, std::move(list));
}

}  // namespace engine
