/*
 * Answers where rock and ground lie at an x, from heights sampled at fixed columns instead of the
 * outlines. renew() collects where edges cross the columns, pairs the sorted heights into spans of
 * rock, and stores them in one list, with `_first` marking where a column begins. The lut_ arrays
 * keep the quick answers beside it. Queries read only these tables, so they describe the rock of
 * the last renew(). Heights grow downwards: a top is smaller than its bottom.
 */
#include "world/rules/column_table.h"

namespace {

constexpr float THINNEST = 0.25;          // rock that counts at all
constexpr double TO_STAND_ON = 1.5;       // thick enough
constexpr float SAME_HEIGHT = 0.05;       // no air between two spans
constexpr double STEP_BETWEEN_TOPS = 28;  // a higher one is a cliff, not a slope

// Heights of -500 and less stand for no reference at all.
constexpr bool given(double reference_y) {
  return reference_y > -500;
}
constexpr bool within(double x) {
  return x >= MAP_ISLAND_MIN_X && x <= MAP_ISLAND_MAX_X;
}
constexpr bool can_be_stood_on(ColumnTable::RockSpan rock) {
  return rock.bottom - rock.top >= TO_STAND_ON;
}
constexpr double in_columns(double x) {
  return (x - MAP_ISLAND_MIN_X) * ColumnTable::LUT_INV_STEP;
}

// The columns on both sides of a place, and how far between them it lies.
struct Between {
  int left;
  double part;
  explicit Between(double x) {
    // Stops one short of the last column, so that left + 1 exists. A place on the last column gets
    // a part of 1.
    left = std::clamp(int(in_columns(x)), 0, ColumnTable::LUT_COLUMN_COUNT - 2);
    part = in_columns(x) - left;
  }
  int nearer() const { return part < 0.5 ? left : left + 1; }
};

}  // namespace

ColumnTable::ColumnTable(std::shared_ptr<const IslandShape> uncarved, const std::vector<Outline>& rock)
    : _uncarved(std::move(uncarved)) {
  renew(rock);
}

int ColumnTable::nearest_column(double x) {
  return std::clamp(int(in_columns(x) + 0.5), 0, LUT_COLUMN_COUNT - 1);
}
double ColumnTable::sample_x(int column) {
  return MAP_ISLAND_MIN_X + LUT_STEP_PX * column;
}

void ColumnTable::renew(const std::vector<Outline>& rock) {
  struct Crossing {
    int column;
    float y;
  };
  std::vector<Crossing> crossings;
  crossings.reserve(4 * LUT_COLUMN_COUNT);
  // Counts are stored one place further on, so that the running sum turns them into starts: 2, 0
  // and 4 crossings give 0, 2, 2, 6.
  std::array<uint32_t, LUT_COLUMN_COUNT + 1> starts = {};  // of each column's heights, once they're counted
  for (const Outline& outline : rock)
    for (size_t i = 0; i < outline.size(); ++i) {
      const Vec from = outline[i], to = outline[i + 1 == outline.size() ? 0 : i + 1];
      const double low = std::min(from.x, to.x), high = std::max(from.x, to.x);
      // An upright edge has no slope to divide by. Its neighbours bring the crossings.
      if (low == high) continue;
      const double slope = (double(to.y) - from.y) / (double(to.x) - from.x);
      // Where two edges meet on a column, it crosses one of them.
      const int first = std::max(0, int(std::ceil(in_columns(low))));
      for (int column = first; column < LUT_COLUMN_COUNT && sample_x(column) < high; ++column) {
        crossings.push_back({column, float(from.y + slope * (sample_x(column) - from.x))});
        ++starts[size_t(column) + 1];
      }
    }
  for (size_t i = 1; i < starts.size(); ++i) starts[i] += starts[i - 1];
  std::vector<float> heights(crossings.size());
  // A copy to move on while filling; `starts` is still needed for the sorting.
  auto next = starts;
  for (const Crossing& it : crossings) heights[next[size_t(it.column)]++] = it.y;

  _spans.clear();
  for (size_t column = 0; column < LUT_COLUMN_COUNT; ++column) {
    _first[column] = uint32_t(_spans.size());
    std::sort(heights.begin() + starts[column], heights.begin() + starts[column + 1]);
    // From above, rock begins at one height and ends at the next. A last one without a partner is
    // left out.
    for (size_t i = starts[column]; i + 1 < starts[column + 1]; i += 2) {
      const RockSpan span = {heights[i], heights[i + 1]};
      if (span.bottom - span.top < THINNEST) continue;
      // The size is compared first, or a column's first span could melt into the last one of the
      // column before.
      if (_spans.size() > _first[column] && span.top - _spans.back().bottom <= SAME_HEIGHT)
        _spans.back().bottom = span.bottom;
      else
        _spans.push_back(span);
    }
    // Runs to the end of the list, which is right only while this column is the last one written.
    const std::span column_spans(_spans.begin() + _first[column], _spans.end());
    const auto ground = std::ranges::find_if(column_spans, can_be_stood_on);
    // Capped to fit a byte. Readers only tell none, one and more apart.
    lut_span_pairs[column] = uint8_t(std::min<size_t>(column_spans.size(), 255));
    lut_single_top_y[column] = column_spans.empty() ? float(NO_GROUND_Y) : column_spans.front().top;
    lut_single_bot_y[column] = column_spans.empty() ? float(NO_GROUND_Y) : column_spans.front().bottom;
    // This one skips rock too thin to stand on, unlike the two above. With a sliver at 300 and
    // thick rock at 340, the single top is 300 and this is 340.
    lut_top_y[column] = ground == column_spans.end() ? float(NO_GROUND_Y) : ground->top;
  }
  _first.back() = uint32_t(_spans.size());
}

std::span<const ColumnTable::RockSpan> ColumnTable::spans(int column) const {
  return {_spans.data() + _first[size_t(column)], _spans.data() + _first[size_t(column) + 1]};
}

bool ColumnTable::is_point_solid(Vec place) const {
  if (!within(place.x)) return false;
  const Between between(place.x);
  const size_t left = size_t(between.left), nearest = size_t(between.nearer());
  // With several spans there's no telling which belong together in the next column, so the nearest
  // column decides alone.
  if (lut_span_pairs[nearest] > 1)
    return std::ranges::any_of(
        spans(int(nearest)), [&](RockSpan span) { return place.y >= span.top && place.y <= span.bottom; });
  if (lut_span_pairs[nearest] == 0 || place.y > lut_single_bot_y[nearest]) return false;
  // Tops of 300 and 310 with a part of 0.3 put the surface at 303. With 300 and 340 it's a cliff,
  // and the nearest column's 300 holds.
  const double top = lut_single_top_y[left], step = lut_single_top_y[left + 1] - top;
  const bool slope =
      lut_span_pairs[left] == 1 && lut_span_pairs[left + 1] == 1 && std::abs(step) <= STEP_BETWEEN_TOPS;
  return place.y >= (slope ? top + step * between.part : lut_single_top_y[nearest]);
}

// What rock must be like to carry something.
struct ColumnTable::Carrying {
  // Limits on y: a span that begins or ends above them is refused. The defaults leave only the
  // thickness to matter.
  double highest_top = -1e9, highest_bottom = -1e9, thickness = TO_STAND_ON;
};

bool ColumnTable::carries(double x, const Carrying& least) const {
  return within(x) && std::ranges::any_of(spans(nearest_column(x)), [&](RockSpan span) {
           return span.top >= least.highest_top && span.bottom >= least.highest_bottom &&
                  span.bottom - span.top >= least.thickness;
         });
}

bool ColumnTable::has_solid_ground_below(double x, double from_y) const {
  if (!within(x)) return false;
  Carrying least;
  // From 400, rock must begin at 388 or lower and go down to at least 422. How far below it begins
  // isn't limited.
  if (given(from_y)) least = {from_y - 12, from_y + 22};
  if (carries(x, least)) return true;
  // Rock 10 to either side must be thicker to count, but only when a height was given.
  if (given(from_y)) least.thickness = 22;
  return carries(x - 10, least) || carries(x + 10, least);
}

bool ColumnTable::has_true_support_below_tank(double x, double tank_y, double half_width) const {
  // Put as a negation, so that an x that isn't a number is refused too.
  if (!(x >= ISLAND_SOLID_LEFT_X - 8 && x <= ISLAND_SOLID_RIGHT_X + 8)) return false;
  Carrying least = {tank_y - 36, tank_y - 4};
  if (carries(x, least)) return true;
  least.thickness = 24;
  const double aside = std::clamp(half_width, 4.0, 10.0);
  return carries(x - aside, least) || carries(x + aside, least);
}

double ColumnTable::floor_for(int column, double reference_y) const {
  for (const RockSpan span : spans(column)) {
    if (!can_be_stood_on(span) || span.bottom < reference_y - 4) continue;
    // For a reference of 400, a top at 390 is floor. One at 370 is too if its rock goes down to
    // 416, as one is then just sunk into it. A top at 350 is a ceiling, and the search goes on
    // below.
    if (span.top >= reference_y - 16 || (span.bottom >= reference_y + 16 && span.top >= reference_y - 36))
      return span.top;
  }
  return NO_GROUND_Y;
}

double ColumnTable::get_surface_y_at(double x, double reference_y) const {
  if (!within(x)) return NO_GROUND_Y;
  const Between between(x);
  const bool near = given(reference_y);
  const double left = near ? floor_for(between.left, reference_y) : lut_top_y[size_t(between.left)];
  const double right = near ? floor_for(between.left + 1, reference_y) : lut_top_y[size_t(between.left) + 1];
  // Blends gentle slopes. At a cliff the nearer column decides, since a blend would give a height
  // where there's no ground.
  if (std::abs(right - left) <= STEP_BETWEEN_TOPS) return left + (right - left) * between.part;
  return between.part < 0.5 ? left : right;
}

double ColumnTable::lowest_bottom(int column) const {
  // The search below runs past both ends of the table, so such columns simply have no rock.
  if (column < 0 || column >= LUT_COLUMN_COUNT) return -1;
  const std::span column_spans = spans(column);
  const auto lowest = std::find_if(column_spans.rbegin(), column_spans.rend(), can_be_stood_on);
  return lowest == column_spans.rend() ? -1 : lowest->bottom;
}

// Five columns beyond the first rock are looked at too: next to a hole's edge the rock is thinner.
double ColumnTable::get_column_bottom_y_near(double x) const {
  x = std::clamp(x, ISLAND_SOLID_LEFT_X, ISLAND_SOLID_RIGHT_X);
  const int nearest = nearest_column(x);
  double lowest = lowest_bottom(nearest);
  // With rock right here five more columns are enough; otherwise it looks up to 30 away.
  int last = lowest > 0 ? 5 : 30;
  for (int step = 1; step <= last; ++step) {
    const bool first = lowest < 0;
    lowest = std::max({lowest, lowest_bottom(nearest - step), lowest_bottom(nearest + step)});
    // Rock first found at step 12 ends the search at 17; found at 28, it still ends at 30.
    if (first && lowest > 0) last = std::min(last, step + 5);
  }
  if (lowest > 0) return lowest;
  // No rock near any more: the bottom comes from the shape before any carving.
  return _uncarved->compute_sculpted_bottom_y(_uncarved->compute_sculpted_surface_y(x), x);
}

double ColumnTable::find_safe_respawn_ground_y(double x) const {
  const double ground = get_surface_y_at(x);
  // Asking from 8 above the ground means that rock must go on for at least 14 below it. -1 tells
  // that there's no such place at this x.
  return ground < MAP_ISLAND_BOTTOM_Y - 14 && has_solid_ground_below(x, ground - 8) ? ground : -1;
}
