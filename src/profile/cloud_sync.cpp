/*
 * Turns the profile into uploads and works what the server answers back into it. begin_upload()
 * notes the four numbers it sends and widens the bounds for the server's copy by them;
 * merge_answer() later takes the server's figures and adds what has changed here since. Profiles
 * that come by another way go through merge_unasked(), which adds only what lies outside those
 * bounds. Both share the ServerCopy inside the profile, while the pending request and purchase
 * live only in this object.
 */
#include "profile/cloud_sync.h"

using Range = ServerCopy::Range;

constexpr uint8_t LOSSES = SPENT | PENALISED;
// Two numbers share each bit: one for coins and gems, one for trophies and climbed experience. A
// loss of coins therefore also lets the gems go down.
constexpr uint8_t LOSS_OF[] = {SPENT, SPENT, PENALISED, PENALISED};  // by number
constexpr int XP = 3;

// Takes 64 bits, so that a sum of two ints can't overflow before it is cut.
static int clamped(int64_t number) {
  return int(std::clamp<int64_t>(number, 0, MOST_OF_ANYTHING));
}
static Range widened(Range range, int number) {
  return {std::min(range.low, number), std::max(range.high, number)};
}
// With bounds 100 to 120, 130 gives 10, 90 gives -10 and 110 gives 0.
static int outside(Range range, int number) {  // by how much; below 0 if it's less
  return number - std::clamp(number, range.low, range.high);
}

// An answer that still arrives finds no request, and merge_answer() leaves the profile alone.
// end_purchase() notices the same by the cleared flag.
void CloudSync::forget_requests() {
  _request.reset();
  _purchase_under_way = false;
}

void CloudSync::mark_unconfirmed(uint8_t changes) {
  _profile.server.unconfirmed |= changes;
  // Noted in the request too, because its answer clears the bits it carried and must not clear a
  // loss or choice made after it left.
  if (_request) _request->changed_since |= changes;
}

// What a new player lost before his first sign-in was never the account's, and mustn't lower it.
void CloudSync::forget_early_losses() {
  ServerCopy& server = _profile.server;
  if (!server.merged && !server.may_hold.coins) server.unconfirmed &= ~LOSSES;
}

// Keeps the bounds as they were before, for the case that nothing gets stored. Until the first
// merge it carries no unconfirmed bits, so it asks for no loss to be accepted.
Record CloudSync::begin_upload() {
  forget_early_losses();
  ServerCopy& server = _profile.server;
  Request request = {
      .carried = _profile.numbers,
      .carried_unconfirmed = server.merged ? server.unconfirmed : uint8_t(0),
      .may_hold_without = server.may_hold,
      .only_asks = server.must_be_asked};
  for (int i = 0; i < 4; ++i)
    if (auto& range = server.may_hold[i]) {
      // If the server holds 100 and we have 130, an ordinary upload carries 130 and the bounds
      // become 100 to 130, as either may be there until the answer comes. One that only asks
      // carries 100 and leaves them as they are.
      if (request.only_asks) request.carried[i] = range->low;
      range = widened(*range, request.carried[i]);
    }
  _request = request;
  return upload(request);
}

// Before a profile was merged once, nobody has chosen its outfit, items and settings: they aren't sent.
Record CloudSync::upload(const Request& request) const {
  // A request that only asks carries the lower bounds, which aren't losses, so it never permits
  // one.
  const bool spent = !request.only_asks && request.carried_unconfirmed & SPENT;
  const bool penalised = !request.only_asks && request.carried_unconfirmed & PENALISED;
  const Progress progress = Progress::at(request.carried.climbed_xp);
  Record progression = written(_profile.missions), record;
  // These fields go both into the record itself and into its progression_data.
  for (Record* it : {&record, &progression}) {
    it->set("tutorial_completed", _profile.tutorial_completed);
    if (!_profile.server.merged) continue;
    it->set("avatar_presets", written(_profile.avatar_presets));
    it->set("equipped_battle_items", BattleItems::texts_of(_profile.equipped_battle_items));
    it->set("haptics_enabled", _profile.haptics_enabled);
  }
  record.set("progression_data", progression);
  record.set("coins", request.carried.coins).set("gems", request.carried.gems);
  record.set("trophies", request.carried.trophies);
  record.set("player_level", progress.level).set("player_xp", progress.xp);
  record.set("allow_currency_spend", spent);
  record.set("allow_xp_penalty", penalised);
  record.set("allow_spend", spent || penalised);
  if (_profile.server.revision) record.set("revision", _profile.server.revision);
  record.set("matches_played", _profile.matches_played);
  record.set("owned_avatar_items", _profile.owned_avatar_items.texts());
  if (!_profile.server.merged) return record;

  const Record outfit = written(std::span(&_profile.avatar, 1))[0];
  record.set("selected_character", _profile.selected_character->id);
  record.set("avatar_gender", name_of(_profile.avatar.loadout.gender));
  record.set("avatar_loadout", outfit).set("equipped_avatar", outfit);
  return record;
}

// The upload certainly didn't arrive, so the bounds needn't include its numbers any longer.
void CloudSync::upload_not_stored() {
  if (_request) _profile.server.may_hold = _request->may_hold_without;
  _request.reset();
}

bool CloudSync::merge_answer(const ServerProfile& theirs) {
  // Emptied first, so that merge_unasked(), when reached from here, finds no upload under way and
  // doesn't mark this one as overtaken.
  const auto request = std::exchange(_request, {});
  if (!request) return false;
  // A newer profile was merged meanwhile. This answer is dropped, and true asks for another
  // upload.
  if (request->overtaken) return true;
  ServerCopy& server = _profile.server;
  server.must_be_asked = false;
  if (theirs.changed_nothing) return merge_answer_to_question(*request, theirs);
  // What the upload carried is now confirmed, except losses if it only asked, since it didn't
  // permit them.
  const uint8_t said = request->carried_unconfirmed & (request->only_asks ? ~LOSSES : ~0);
  server.unconfirmed = (server.unconfirmed & ~said) | request->changed_since;
  if (request->only_asks) return merge_answer_to_question(*request, theirs);

  server.revision = theirs.revision;
  const auto numbers = theirs.numbers(Progress::at(request->carried.climbed_xp));
  for (int i = 0; i < 4; ++i) {
    if (!numbers[i]) continue;
    const int carried = request->carried[i];
    const bool keeps_lower = i != XP && request->carried_unconfirmed & LOSS_OF[i];
    const int64_t merged = keeps_lower ? std::min(carried, *numbers[i]) : *numbers[i];
    // If we sent 100, have 130 now and the server says 105, the result is 135: the 30 earned
    // meanwhile are kept. If we sent 80 after spending and it says 100, the lower 80 stays. For
    // experience the server's figure always counts.
    _profile.numbers[i] = clamped(merged + _profile.numbers[i] - carried);
    server.may_hold[i] = Range{*numbers[i], *numbers[i]};
  }
  merge_choices(_profile, theirs, server.unconfirmed);
  // Must be worked out before merged is set: the first upload left the choices out, so they need
  // another one.
  const bool choices_wait = !server.merged && server.unconfirmed & ~LOSSES;
  server.merged = true;
  return choices_wait;
}

// The request changed nothing there, so whatever is new to us happened elsewhere.
bool CloudSync::merge_answer_to_question(const Request& request, const ServerProfile& theirs) {
  ServerCopy& server = _profile.server;
  server.may_hold = request.may_hold_without;
  // Where no bounds were known, the number sent takes their place. If 100 was sent and the server
  // says 150, 50 is added to ours, instead of ours being replaced.
  for (int i = 0; i < 4; ++i)
    if (auto& range = server.may_hold[i]; !range) range = Range{request.carried[i], request.carried[i]};
  merge_unasked(theirs);
  return server.unconfirmed || !server_holds_ours();
}

bool CloudSync::merge_unasked(const ServerProfile& theirs) {
  forget_early_losses();
  ServerCopy& server = _profile.server;
  // The server was restored from an older copy, so nothing of ours is confirmed there.
  const bool has_forgotten = theirs.level && theirs.revision < server.revision;
  if (has_forgotten) server.unconfirmed = ~0;
  server.revision = theirs.revision;
  const auto numbers = theirs.numbers(_profile.progress());
  for (int i = 0; i < 4; ++i) {
    if (!numbers[i]) continue;
    int& ours = _profile.numbers[i];
    auto& range = server.may_hold[i];
    const bool keeps_lower = server.unconfirmed & LOSS_OF[i] && !(i == XP && theirs.confirmed);
    const Range told = {*numbers[i], *numbers[i]};
    // With no bounds there is nothing to compare with, so the server's number replaces ours,
    // unless an unconfirmed loss made ours lower. With bounds 100 to 130, a reported 150 adds 20
    // and a reported 120 adds nothing.
    if (!range)
      ours = keeps_lower ? std::min(ours, *numbers[i]) : *numbers[i];
    else if (!has_forgotten)
      ours = clamped(int64_t(ours) + outside(*range, *numbers[i]));

    range = range && has_forgotten ? widened(*range, *numbers[i]) : told;
    if (!_request) continue;
    // The upload under way may still be stored after this, so the bounds include its number as
    // well, and the told one alone is kept in case it never arrives.
    _request->may_hold_without[i] = range;
    range = widened(*range, _request->carried[i]);
  }
  merge_choices(_profile, theirs, server.unconfirmed);
  server.merged |= theirs.level.has_value();  // a whole profile, and not just balances
  // Both balances are exact now, but a purchase still under way may change them again.
  if (theirs.coins && theirs.gems) server.must_be_asked = _purchase_under_way;
  if (_request) _request->overtaken = true;
  return _request || has_forgotten;
}

// Only an answer to a purchase that wasn't forgotten makes the numbers known; in any other case
// the next upload asks.
void CloudSync::end_purchase(bool answered) {
  const bool was_forgotten = !std::exchange(_purchase_under_way, false);
  _profile.server.must_be_asked = was_forgotten || !answered;
}

// A number without bounds is passed over and doesn't count as a difference.
bool CloudSync::server_holds_ours() const {
  for (int i = 0; i < 4; ++i)
    if (const auto& range = _profile.server.may_hold[i])
      if (range->low != _profile.numbers[i] || range->high != _profile.numbers[i]) return false;
  return true;
}

bool CloudSync::knows_numbers() const {
  const ServerCopy& server = _profile.server;
  // An upload that changes coins or gems spreads their bounds, so no purchase can begin until they
  // meet again.
  const auto is_known = [](const std::optional<Range>& range) { return range && range->low == range->high; };
  return !server.must_be_asked && is_known(server.may_hold.coins) && is_known(server.may_hold.gems);
}

// Where nothing is known of the server's number, what it tells after a purchase may only raise ours.
void CloudSync::credit(int gold, int gems) {
  const auto add = [&](int i, int amount) {
    int& ours = _profile.numbers[i];
    auto& range = _profile.server.may_hold[i];
    ours = clamped(int64_t(ours) + amount);
    // The bounds move along with ours, so that the credited amount isn't taken for something
    // earned on another phone and added twice. Ours is raised first, as the new upper bound must
    // include the credit.
    range = range ? Range{clamped(int64_t(range->low) + amount), clamped(int64_t(range->high) + amount)}
                  : Range{0, ours};
  };
  add(0, gold);
  add(1, gems);
}
