#include "engine/canvas/line_course.h"
#include "engine/canvas/shapes.h"

// A line becomes a ribbon of four rails, which run along it: clear, full, full, clear. At each of its points
// stands a rung, a corner on each rail. What comes before and after shares them, so that nothing is covered
// twice where the line bends.
namespace engine::inside {

namespace {

constexpr float GENTLE = 0.1f;        // pixels by which a corner may stick out where it should be round
constexpr float SLANTED = 0.9f;       // cosine of half a turn, below which a picture is cut instead of bent
constexpr float NEARLY_SOLID = 0.9f;  // nobody sees that such a line covers itself, and uniting it takes long
constexpr int RAILS = 4;
constexpr float ACROSS[RAILS] = {-1, -1, 1, 1}, SOFT[RAILS] = {0.5f, -0.5f, -0.5f, 0.5f};

using Rung = std::array<uint32_t, RAILS>;  // corners of the mesh, from the left of the way to its right

Vec left_of(Vec way) {
  return {way.y, -way.x};
}

class Ribbon {
 public:
  Ribbon(Mesh& mesh, const LineCourse& line) : _mesh(mesh), _line(line) {}

  void lay() {
    const bool plain = _tile <= 0 && _stroke.colours.empty();
    if (plain && _stroke.colour.a < NEARLY_SOLID && overlaps())
      unite();
    else
      _closed ? lay_closed() : lay_open();
  }

 private:
  // How far back from a corner its inner side begins, below 0 when it turns to the left.
  float turn_of(const Station& before, const Station& it) const {
    const float straight = std::max(1 + dot(before.way, it.way), 1e-6f);
    return reach(it, 0) * cross(before.way, it.way) / straight;
  }
  bool fits(const Station& before, const Station& it) const {
    return _smooth || (dot(before.way, it.way) > -0.9999f &&
                       std::abs(turn_of(before, it)) <= std::min(before.distance, it.distance));
  }
  // Are two corners so close to each other that the line's own width covers what lies between them?
  bool overlaps() const {
    if (_smooth) return false;
    const size_t count = _stations.size(), joints = count - (_closed ? 0 : 2);
    float last = _closed ? turn_of(_stations[count - 1], _stations[0]) : 0;
    for (size_t i = 1; i <= joints; ++i) {
      const Station &before = _stations[i - 1], &it = _stations[i % count];
      const float turn = turn_of(before, it);
      const bool same_side = turn * last > 0;
      if (!fits(before, it) || (same_side && std::abs(turn + last) > before.distance)) return true;
      last = turn;
    }
    return false;
  }

  // A half-clear line that covers itself: its pieces become one shape first, or one would see them.
  void unite() {
    std::vector<Outline> pieces;
    const auto add_bend = [&](const Station& it, Vec from, Vec across, double angle) {
      Outline piece = {it.at};
      const int count = _stroke.round ? pieces_of(angle, it.half / _pixel) : 1;
      for (int i = 0; i <= count; ++i)
        piece.push_back(
            it.at + (from * std::cos(angle * i / count) + across * std::sin(angle * i / count)) * it.half);
      const float straight = float(std::cos(angle / 2));
      if (!_stroke.round && straight >= 0.5f)
        piece.insert(
            piece.begin() + 2, it.at + (piece[1] + piece[2] - it.at * 2) * (0.5f / (straight * straight)));
      pieces.push_back(std::move(piece));
    };
    const size_t count = _stations.size();
    for (size_t i = 0; i < count - !_closed; ++i) {
      const Station &it = _stations[i], &next = _stations[(i + 1) % count];
      const Vec left = left_of(it.way);
      const Vec more = it.way * (_pixel / 4);  // where pieces only touch, cracks would stay
      const Vec from = !_closed && i == 0 ? it.at : it.at - more;
      const Vec to = !_closed && i + 2 == count ? next.at : next.at + more;
      pieces.push_back(
          {from + left * it.half, to + left * next.half, to - left * next.half, from - left * it.half});
      if (!_closed && i + 2 == count) break;
      const float turn = cross(it.way, next.way), ahead = dot(it.way, next.way);
      if (ahead > 0 && std::abs(turn) * next.half < GENTLE * _pixel) continue;  // splinters leave cracks
      add_bend(next, left * (turn > 0 ? 1 : -1), it.way, std::atan2(std::abs(turn), ahead));
    }
    if (_stroke.round && !_closed) {
      const Vec first = _stations[0].way, last = _stations[count - 2].way;
      add_bend(_stations[0], left_of(first), first * -1, PI);
      add_bend(_stations[count - 1], left_of(last), last, PI);
    }
    fill_outlines(_mesh, united(pieces, _pixel), _stroke.colour, _pixel);
  }

  void lay_open() {
    const size_t last = _stations.size() - 1;
    const Station &first = _stations[0], &previous = _stations[last - 1];
    Rung before = cap(first, way_at_end(first, _stations[1]), -1, first.distance);
    for (size_t i = 1; i < last; ++i) {
      const auto [in, out] = joint(_stations[i - 1], _stations[i]);
      join(before, in);
      before = out;
    }
    const Vec way = way_at_end(previous, _stations[last > 1 ? last - 2 : 0]);
    join(before, cap(_stations[last], way, 1, previous.distance));
  }

  // An arc goes on bending to its very end, so that it's cut off along its radius.
  Vec way_at_end(const Station& outer, const Station& inner) const {
    if (!_smooth || _stations.size() < 3) return outer.way;
    const Vec way = outer.way * 1.5 - inner.way * 0.5;
    return way * (1 / way.length());
  }

  void lay_closed() {
    const auto [last, first] = joint(_stations.back(), _stations.front());
    Rung before = first;
    for (size_t i = 1; i < _stations.size(); ++i) {
      const auto [in, out] = joint(_stations[i - 1], _stations[i]);
      join(before, in);
      before = out;
    }
    Rung end;  // stands where the first does, at the end of all courses
    const uint32_t colour = Ink().mixed(_line.ink_at(1), std::min(1.f, _line.width_at(1) / _pixel)).packed();
    for (int rail = 0; rail < RAILS; ++rail) {
      Mesh::Corner corner = _mesh.corners[last[rail]];
      if (corner.colour != NO_INK) corner.colour = colour;
      if (_tile > 0) corner.on_picture.x += _line.length() / _tile;
      _mesh.corners.push_back(corner);
      end[rail] = uint32_t(_mesh.corners.size() - 1);
    }
    join(before, end);
  }

  void join(const Rung& from, const Rung& to) {
    for (int rail = 0; rail + 1 < RAILS; ++rail)
      add_quad(_mesh, from[rail], from[rail + 1], to[rail + 1], to[rail]);
  }

  // How far a rail lies from the middle.
  float reach(const Station& it, int rail) const { return it.half + SOFT[rail] * _pixel; }

  // `along` and `across` say where it lies on the picture: the latter from -1 on the left to 1.
  uint32_t corner(const Station& it, Vec from_middle, int rail, float along, float across) {
    Vec on_picture;
    if (_tile > 0) on_picture = {(it.along + along) / _tile, 0.5f + across / 2};
    return add_corner(_mesh, it.at + from_middle, SOFT[rail] < 0 ? it.ink.packed() : NO_INK, on_picture);
  }
  uint32_t corner(const Station& it, Vec from_middle, int rail, float along = 0) {
    const float edge = SOFT[rail] < 0 ? _pixel / (2 * it.half) : 0;
    return corner(it, from_middle, rail, along, ACROSS[rail] * (1 - edge));
  }

  // An end of an open line: its last rung, and what lies outside it. `side` is 1 at the end and -1 at the
  // beginning, `room` the way to the next station.
  Rung cap(const Station& it, Vec way, float side, float room) {
    const Vec left = left_of(way);
    const float back = _stroke.round ? 0 : std::min(_pixel, room) / 2;
    Rung rung, end;
    for (int rail = 0; rail < RAILS; ++rail) {
      const Vec aside = left * (-ACROSS[rail] * reach(it, rail));
      rung[rail] = corner(it, aside - way * (side * back), rail, -side * back);
      if (_stroke.round) continue;
      end[rail] = corner(it, aside + way * (side * _pixel / 2), rail, side * _pixel / 2);
      _mesh.corners[end[rail]].colour = NO_INK;
    }
    if (_stroke.round)
      fan(it, {rung[1], rung[0]}, {rung[2], rung[3]}, rung[1], left, way * side, PI, side);
    else
      join(rung, end);
    return rung;
  }

  struct Pair {
    uint32_t full, clear;
  };
  // Goes round a station's outside from one rung to another, and fills what lies between that and the pivot.
  // `from` and `across` are the directions where it begins and a quarter turn on.
  void fan(
      const Station& it,
      Pair last,
      Pair end,
      uint32_t pivot,
      Vec from,
      Vec across,
      double angle,
      float side) {
    const int pieces = pieces_of(angle, it.half / _pixel + 0.5);
    const float begins =
        side == 0 && cross(from, across) < 0 ? 1 : -1;  // on the picture: on the right or left
    for (int i = 1; i <= pieces; ++i) {
      const double turn = angle * i / pieces, aside = std::cos(turn), ahead = std::sin(turn);
      const Vec out = from * aside + across * ahead;
      const auto place = [&](int rail) {
        const float far = reach(it, rail);
        return corner(it, out * far, rail, float(ahead) * far * side, begins * float(aside));
      };
      const Pair next = i == pieces ? end : Pair{place(1), place(0)};
      add_quad(_mesh, last.clear, last.full, next.full, next.clear);
      if (pivot != last.full) add_triangle(_mesh, pivot, last.full, next.full);
      last = next;
    }
  }

  // Where two stretches meet: the last rung of the one before and the first of the next.
  std::pair<Rung, Rung> joint(const Station& before, const Station& it) {
    const Vec in = before.way, out = it.way;
    const bool right = cross(in, out) > 0;  // it turns to the right, so its outside is on the left
    const int clear = right ? 0 : 3, full = right ? 1 : 2, inner_clear = 3 - clear, inner_full = 3 - full;
    const Vec from = left_of(in) * (right ? 1 : -1), to = left_of(out) * (right ? 1 : -1);
    const Vec both = from + to;
    const float straight = both.length() / 2;  // cosine of half the turn, and its sine
    const float bend = std::sqrt(std::max(0.f, 1 - straight * straight));
    const Vec outwards = straight > 1e-3f ? both * (0.5f / straight) : in;

    const float room = std::min(before.distance, it.distance);
    const bool fits = this->fits(before, it);
    const bool cut = _tile > 0 && straight < SLANTED;
    Rung first, second;
    for (const int rail : {inner_clear, inner_full}) {
      const float far = reach(it, rail);
      if (!fits) {  // both stretches run on to the point, one above the other
        first[rail] = corner(it, from * -far, rail);
        second[rail] = corner(it, to * -far, rail);
        continue;
      }
      const float inwards = std::min(far / straight, _smooth ? room / 2 / std::max(bend, 1e-6f) : INFINITY);
      first[rail] = corner(it, outwards * -inwards, rail, cut ? -inwards * bend : 0);
      second[rail] = cut ? corner(it, outwards * -inwards, rail, inwards * bend) : first[rail];
    }

    const bool gentle = it.half * (1 / straight - 1) < GENTLE * _pixel;
    if (gentle || (!_stroke.round && straight >= 0.5f)) {
      for (const int rail : {clear, full}) {
        const float far = reach(it, rail) / straight;
        first[rail] = corner(it, outwards * far, rail, cut ? far * bend : 0);
        second[rail] = cut ? corner(it, outwards * far, rail, -far * bend) : first[rail];
      }
      return {first, second};
    }

    // Round, or so sharp that its tip is cut off: at twice the line's half width, and less the sharper it is.
    const float tip = _stroke.round ? 0 : (1 + straight) / bend;
    for (const int rail : {clear, full}) {
      const float far = reach(it, rail), ahead = tip * far;
      first[rail] = corner(it, from * far + in * ahead, rail, ahead);
      second[rail] = corner(it, to * far - out * ahead, rail, -ahead);
    }
    const uint32_t pivot = fits ? first[inner_full] : corner(it, {}, full, 0, 0);
    if (_stroke.round) {
      const double angle = 2 * std::acos(std::min(1.f, straight));
      fan(it, {first[full], first[clear]}, {second[full], second[clear]}, pivot, from, in, angle, 0);
    } else {
      add_quad(_mesh, first[clear], first[full], second[full], second[clear]);
      add_triangle(_mesh, pivot, first[full], second[full]);
    }
    return {first, second};
  }

  Mesh& _mesh;
  const LineCourse& _line;
  const Stroke& _stroke = _line.stroke();
  const std::span<const Station> _stations = _line.stations();
  const float _pixel = _line.pixel(), _tile = _line.tile();
  const bool _smooth = _line.is_smooth(), _closed = _line.is_closed();
};

}  // namespace

void lay_ribbon(Mesh& mesh, const LineCourse& line) {
  Ribbon(mesh, line).lay();
}

}  // namespace engine::inside
