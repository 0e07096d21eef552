/*
 * Lets bots play a whole match and writes down what happens in each turn. A Scribe listens to the
 * match and files its events under the current turn, while play_on_paper() starts the turns, steps
 * the match and adds each result, until one brings a verdict.
 */
#include "server/paper_match.h"

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match.h"
#include "battle/online/battle_records.h"
#include "battle/setup/rules/battle_map.h"

namespace {

struct Scribe : Living {
  PaperMatch paper;

  explicit Scribe(Match& match) : Living(match.time()) {
    const auto note = [this, &match](RoomEvent event, Record record) {
      write_air(record, match.field);
      // Goes to the newest turn, so a turn must have started before anything is noted.
      paper.turns.back().said.emplace_back(event, record);
    };
    listen(match.rules.turn_started, [this](Seat seat) { paper.turns.push_back({seat}); });
    listen(match.flow.shot_fired, [&match, note](const Volley& it) {
      note(RoomEvent::SHOT_FIRED, written(it, resolved_state(match.field, it.shooter)));
    });
    listen(match.arsenal.item_used, [&match, note](const Arsenal::UsedItem& it) {
      note(RoomEvent::ITEM_USED, written(resolved_state(match.field, it.seat)).set("item_id", it.item->id));
    });
  }
};

}  // namespace

PaperMatch play_on_paper(MatchRuleMode mode, int team_size, int64_t seed) {
  const Own<Match> match{
      draw_match_setup("", mode, team_size, seed), create_fallback_map(), initialize_all_match_bots};
  // Must listen before start(), or it could miss the first events.
  const Own<Scribe> scribe{*match};
  GameManager& rules = match->overrule().rules;
  rules.obey_room(true);  // so each turn's end can be read before the next one begins
  match->start();
  while (scribe->paper.winner.empty()) {
    rules.apply_authoritative_remote_turn(*rules.get_next_participant());
    // A turn may end while a shot is open or things still move. Waiting for all three means that
    // the result is read from a field at rest.
    do match->step();
    while (rules.is_turn_active() || match->flow.is_shot_open() || match->field.is_anything_moving());
    PaperTurn& turn = scribe->paper.turns.back();
    const ShotResolution result = match->flow.resolution(turn.seat);
    turn.said.emplace_back(RoomEvent::SHOT_RESOLUTION, written(result));
    // Without a verdict the winner stays empty, and the loop plays another turn.
    if (result.verdict) scribe->paper.winner = turn.said.back().second.text("winner_team");
  }
  return scribe->paper;
}
