/*
 * Works out for each playing seat who steers it, what it is called and at which level it plays.
 * The local seat is fixed first, since it decides who is an ally and who is a bot. Bot levels come
 * last, as they depend on the people's levels. Seats that don't play keep an empty plan.
 */
#include "battle/setup/rules/seat_plan.h"

#include "ai/bot_level.h"
#include "catalogue/ranks.h"
#include "profile/seat_names.h"
#include "social/word_filter.h"

namespace {

std::string roster_name(const RosterEntry& entry) {
  // A display name of mere blanks counts as none, and the nickname takes its place.
  const std::string name = trimmed(entry.display_name);
  return sanitize_text(name.empty() ? trimmed(entry.nickname) : name);
}

std::string name_of_local(const MatchSetup& setup, Seat seat) {
  // Alone against one rival offline, the player is always YOU, whatever the roster says.
  const bool leads_team_a = seat == Seat{0} && setup.team_size == 1;
  if (leads_team_a && !setup.is_online) return YOU;
  if (const std::string name = roster_name(setup.seats[seat]); !is_nobodys_name(name)) return name;
  const bool has_nickname = !setup.local_nickname.empty() && setup.local_nickname != SOMEBODY;
  // Without a usable roster name, the account's nickname is used only in team B. In team A the
  // player is YOU.
  return team_of(seat) == Team::B && has_nickname ? setup.local_nickname : YOU;
}

std::string name_of_other(const MatchSetup& setup, Seat seat) {
  if (const std::string name = roster_name(setup.seats[seat]); !is_nobodys_name(name)) return name;
  const bool is_duel = setup.team_size == 1;
  if (team_of(seat) == Team::B) return is_duel ? "Tarko_Sniper" : "Rival";
  return is_duel ? "Cap_Vortex" : format_text("Piloto_{}P", number_of(seat));
}

// All devices of a room get the same ones, whichever of them plays the bots.
void settle_levels_of_bots(BySeat<SeatPlan>& plans, int rival_level) {
  // People's levels are collected in a pass of their own, so every bot is measured against the
  // same list, whatever the order of seats.
  std::vector<int> people;
  for (const SeatPlan& it : plans)
    if (it.plays && !it.is_bot) people.push_back(it.level);
  for (SeatPlan& it : plans) {
    if (!it.plays || !it.is_bot) continue;
    BotLevel level(it.level, rival_level);
    level.resolve(people);
    it.level = level.now();
  }
}

}  // namespace

std::optional<Seat> playing_local_seat(const MatchSetup& setup) {
  if (!setup.local_seat) return {};
  const int first = int(first_seat(team_of(*setup.local_seat)));
  // Moves a seat that the team size leaves out to the last playing one of its team. In teams of
  // two, the fourth place becomes the second.
  return Seat(first + std::min(place_in_team(*setup.local_seat), setup.team_size - 1));
}

BySeat<SeatPlan> plan_seats(const MatchSetup& setup) {
  const std::optional<Seat> local = playing_local_seat(setup);
  BySeat<SeatPlan> plans;
  for (const Seat seat : ALL_SEATS) {
    if (!setup.plays(seat)) continue;
    const RosterEntry& entry = setup.seats[seat];
    const bool is_local = seat == local;
    // Offline, only the player's allies can be steered by hand, too.
    const bool is_ally = local && team_of(seat) == team_of(*local);
    // Without a local player all are bots. Offline, so is every opponent, whatever its entry says,
    // while an ally goes by its entry.
    const bool is_bot = !is_local && (!local || entry.is_bot || (!setup.is_online && !is_ally));
    const std::string name = is_local ? name_of_local(setup, seat) : name_of_other(setup, seat);

    // In a duel against a bot, the rival reads as 2P, though the seat is the fifth.
    const bool is_second =
        setup.team_size == 1 && seat == Seat{TEAM_SEATS} && !setup.is_online && local == Seat{0};
    // Only the label changes here: in a larger offline team, the name may still be the one from
    // the roster.
    const bool is_you = is_local && seat == Seat{0} && !setup.is_online;
    const int number = is_second ? 2 : number_of(seat);
    plans[seat] = {
        .plays = true,
        .number = number,
        .name = name,
        .label = format_text("{}P • {}", number, is_you ? YOU : name),
        .is_bot = is_bot,
        .is_local_human = is_local,
        .is_remote_human = setup.is_online && !is_bot && !is_local,
        .level = Ranks::clamp_level(entry.level)};
  }
  settle_levels_of_bots(plans, setup.rival_level);
  return plans;
}
