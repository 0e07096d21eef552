// A match changes by its commands alone, or by overrule(). The compiler checks that; there's nothing to run.
#include "battle/flow/match.h"

namespace {

// Each way to change a match stands in its own requires, so a single one that compiles makes this
// true. They depend on M, because only then does a forbidden expression give false instead of an
// error.
template <class M>
constexpr bool can_change =
    requires(M& match) { match.mobiles[Seat{0}]->take_damage(1); } ||
    requires(M& match) { match.mobiles.begin()->take_damage(1); } ||
    requires(M& match) { match.combatants[Seat{0}].kills = 9; } ||
    requires(M& match) { match.field.terrain.destroy_area(Vec(), 9); } ||
    requires(M& match) { match.rules.end_current_turn(); } ||
    requires(M& match) { match.rules.turn_started(Seat{0}); } ||
    requires(M& match) { match.bungee_fall(Seat{0}, Vec()); } ||
    requires(M& match) { match.flow.fire(ShotCommand()); } || requires(M& match) { match.time().advance(1); };
template <class M>
constexpr bool can_command = requires(M& match) { match.fire(ShotCommand()); };
template <class M>
constexpr bool can_overrule = requires(M& match) { match.overrule(); };

// A const match can be watched, but takes no commands.
static_assert(!can_change<const Match> && !can_command<const Match> && !can_overrule<const Match>);
// Even a match that isn't const opens its parts to nobody directly.
static_assert(!can_change<Match> && can_command<Match> && can_overrule<Match>);

}  // namespace
