/*
 * Turns craters from messages into rounded entries and back. An entry that can't be read gets a
 * radius of 0, so the one test in valid() sorts out both the unreadable and the out of range.
 * Rounding happens in the constructor, before that test.
 */
#include "world/rules/craters.h"

namespace {

constexpr double FARTHEST = 10000, WIDEST = 400;
constexpr size_t MOST = 10000;  // far more than any match has

// Halves go up, below 0 too: 0.125 becomes 0.13 and -0.125 becomes -0.12.
double rounded(double value) {
  return std::floor(value * 100 + 0.5) / 100;
}

double number(const Record& record, const char* key = nullptr) {
  return record.number(key, 0, -1e9, 1e9);
}

// Takes a list of x, y and radius, or a record whose place is a list in "pos", a record in "pos",
// or its own "x" and "y".
CraterEntry read_crater(const Record& record) {
  if (record.kind(nullptr) == Record::LIST) {
    const std::vector<Record> values = record.list(nullptr, 3);
    const auto is_number = [](const Record& it) { return it.kind(nullptr) == Record::NUMBER; };
    if (values.size() < 3 || !std::ranges::all_of(values, is_number)) return {};
    return {number(values[0]), number(values[1]), number(values[2])};
  }
  const double radius = number(record, record.has("radius") ? "radius" : "r");
  const std::vector<double> place = record.numbers("pos", 2);
  if (place.size() == 2) return {place[0], place[1], radius};
  const Record from = record.has("pos") ? record.record("pos") : record;
  return {number(from, "x"), number(from, "y"), radius};
}

}  // namespace

CraterEntry::CraterEntry(double x, double y, double radius)
    : x(rounded(x)), y(rounded(y)), radius(rounded(radius)) {}

// A NaN fails these comparisons and is invalid. So is a radius of 0.004, which was rounded to 0.
bool CraterEntry::valid() const {
  return std::abs(x) <= FARTHEST && std::abs(y) <= FARTHEST && radius > 0 && radius <= WIDEST;
}

bool CraterEntry::same_as(const CraterEntry& other) const {
  const double dx = x - other.x, dy = y - other.y;
  return dx * dx + dy * dy <= 0.25 && std::abs(radius - other.radius) <= 0.5;
}

bool CraterEntry::reaches(double at_x, double at_y, double beyond_radius) const {
  const double dx = at_x - x, dy = at_y - y, reach = radius + beyond_radius;
  return dx * dx + dy * dy <= reach * reach;
}

std::optional<std::vector<CraterEntry>> read_craters(const Record& message, const char* key) {
  if (message.kind(key) != Record::LIST) return {};
  // Asking for one more than MOST lets a list that is too long show itself.
  const std::vector<Record> all = message.list(key, MOST + 1);
  if (all.size() > MOST) return {};
  std::vector<CraterEntry> craters;
  for (const Record& it : all)
    if (const CraterEntry crater = read_crater(it); crater.valid()) craters.push_back(crater);
  return craters;
}

// Two decimals lose nothing, since entries are already in steps of 0.01.
std::vector<Record> written(const std::vector<CraterEntry>& craters) {
  std::string list;
  for (const CraterEntry& it : craters)
    list += format_text("{}[{:.2f},{:.2f},{:.2f}]", list.empty() ? "" : ",", it.x, it.y, it.radius);
  return Record::read("[" + list + "]")->list(nullptr, int(craters.size()));
}
