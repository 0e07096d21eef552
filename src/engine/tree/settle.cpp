#include "engine/core/runtime.h"
#include "engine/tree/touch.h"

// Brings a stage up to date, and tells widgets that they have entered it or leave.
namespace engine::inside {

namespace {

// A picture that depends on sizes is asked again when they change, and a widget that enters may change
// something. What still changes after so many rounds goes on in the next frame.
constexpr int MOST_ROUNDS = 8;

bool holds(const Answer& answer) {
  if (answer.name) return box_of(*answer.name) == answer.told;
  return Rect(0, 0, answer.widget->room.x, answer.widget->room.y) == answer.told;
}

using Cast = std::vector<std::shared_ptr<Root>>;

void gather(const Root& root, Cast& from_outside, Cast& from_inside) {
  for (const Node* slot : root.slots) {
    Root* const guest = slot->guest;
    if (!guest || !guest->widget) continue;
    const auto it = std::static_pointer_cast<Root>(guest->shared_from_this());
    from_outside.push_back(it);
    gather(*guest, from_outside, from_inside);
    from_inside.push_back(it);
  }
}

void enter(Root& root) {
  if (root.on_stage || !root.widget) return;
  root.on_stage = true;
  Backstage::enter(*root.widget);
}

// Tells widgets that have come onto the stage or left it; false when there were none. Everything is laid out
// already, so they find their sizes true. What they do may change the stage again, so each is checked just
// before its turn.
bool update_cast(Theatre& theatre) {
  if (!std::exchange(theatre.cast_stale, false)) return false;
  ++theatre.casts;
  const auto before = std::exchange(theatre.cast, {});
  Cast now;
  gather(*theatre.root, theatre.cast, now);
  for (const auto& it : now) it->cast_in = theatre.casts;
  bool told = false;
  for (const auto& it : before)
    if (it->on_stage && it->cast_in != theatre.casts) leave(*it), told = true;
  for (const auto& it : now)
    if (!it->on_stage && it->cast_in == theatre.casts) enter(*it), told = true;
  return told;
}

}  // namespace

void settle(Theatre& theatre) {
  if (theatre.settling || theatre.closed) return;
  const Call call;
  theatre.safe = theatre.stage.safe;
  for (int round = 0; round < MOST_ROUNDS; ++round) {
    theatre.settling = true;
    const uint64_t times_asked = here.times_asked;
    Theatre* const outer = std::exchange(settling_now, &theatre);
    describe(theatre);
    lay_out(theatre);
    theatre.gone.clear();
    const bool told_the_truth =
        clamp_lists(theatre) && std::ranges::all_of(theatre.answers, holds) && focus_one_field(theatre);
    settling_now = outer;
    theatre.shows_time = here.times_asked != times_asked;
    theatre.happened = here.happened;
    theatre.settling = false;
    if (!update_cast(theatre) && told_the_truth) return;
  }
  theatre.pictures_stale = true;
}

void settle_all() {
  for (Theatre* const it : std::vector(theatres)) settle(*it);
}

void leave(Root& root) {
  if (!std::exchange(root.on_stage, false) || !root.widget) return;
  Backstage::leave(*root.widget);
}

}  // namespace engine::inside
