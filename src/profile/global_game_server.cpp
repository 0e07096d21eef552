/*
 * Carries purchases and profile syncs to the server and brings the answers into the profile.
 * Callers only leave work in _purchases, _when_synced and the sync flags; begin_exchange() starts
 * exchange_all(), which works it off. Both kinds of request take the same steps: note the account,
 * write the profile to disk, ask only if that worked, and merge the answer. The account may change
 * during a wait, so it is compared again afterwards, along with expects_answer().
 */
#include "profile/global_game.h"
#include "profile/seat_names.h"

// The exchange with the game server. There is one request at a time, and purchases go before syncs.

using std::exchange;

constexpr Seconds CLOUD_SYNC_DEBOUNCE_SEC = 0.45, UNTIL_DISK_IS_TRIED_AGAIN = 5;

// Asking

void GlobalGame::sync_local_progress_to_cloud(bool immediate) {
  if (!_around.server || !_around.server->syncs_by_itself()) return;
  // Also set while an exchange is running: exchange_all() sees it at its end and starts the delay
  // then.
  _sync_wanted = true;
  if (immediate)
    begin_exchange();
  else if (!_exchange.running())
    sync_soon();
}

void GlobalGame::sync_soon() {
  _sync_soon = after(CLOUD_SYNC_DEBOUNCE_SEC, [this] { begin_exchange(); }, REAL);
}

void GlobalGame::sync_profile_with_vps(std::function<void(bool)> done) {
  if (!_around.server) {
    if (done) done(false);
    return;
  }
  // sync() takes the waiting calls when it begins, so one that is added during a sync gets the
  // result of the next.
  if (done) _when_synced.push_back(std::move(done));
  _sync_wanted = true;
  begin_exchange();
}

void GlobalGame::verify_playstore_purchase(
    const StoreReceipt& receipt, std::function<void(PurchaseResult)> done) {
  if (!_around.server) {
    if (done) done({});
    return;
  }
  _purchases.push_back({receipt, std::move(done)});
  begin_exchange();
}

void GlobalGame::begin_exchange() {
  // Set before the task looks at it. A task that is already running finds the new work in its
  // loop.
  _sync_due = _sync_wanted;
  if (!_exchange.running()) _exchange = exchange_all();
}

Task GlobalGame::exchange_all() {
  while (_sync_due || !_purchases.empty()) {
    if (_purchases.empty())
      co_await sync();
    else
      co_await check_purchase();
  }
  if (_sync_wanted) sync_soon();
}

// Answers

// A profile that is nobody's yet belongs to the first account that signs in.
void GlobalGame::switch_account(const std::string& account) {
  std::string& owner = _profile.server.account;
  if (account.empty()) return;
  if (owner.empty() || is_account(owner, account)) {
    owner = account;
    return;
  }
  change_account(_profile, account);
  // An answer to the former account's request must not be merged into this profile.
  _cloud.forget_requests();
  missions();
  refresh_seats();
  save_progress(false);
  inventory_or_loadout_changed();
}

bool GlobalGame::merge(const Record& reply, bool (CloudSync::*into_profile)(const ServerProfile&)) {
  const ServerProfile theirs = read_server_profile(reply);
  if (theirs.taken_over) {
    _around.server->session_taken_over(reply);
    return false;
  }
  const Date today(_around.device.local_day());
  // The server's date corrects the day before missions() decides whether a new one begins. Both
  // come before the merge, which then meets the missions of the right day.
  if (theirs.server_date) _profile.missions.day.correct(*theirs.server_date, today);
  missions();
  const bool more_to_say = (_cloud.*into_profile)(theirs);
  if (!is_nobodys_name(theirs.nickname)) player_nickname = theirs.nickname;
  refresh_seats();
  save_progress(false);
  inventory_or_loadout_changed();
  if (more_to_say) sync_local_progress_to_cloud();
  return true;
}

void GlobalGame::apply_cloud_sync_payload(const Record& profile) {
  if (profile.keys().empty()) return;
  // Comes before the merge, or one account's numbers would go into another's profile.
  if (_around.server) switch_account(_around.server->account());
  merge(profile, &CloudSync::merge_unasked);
}

// The profile goes to the account that signs in next, whose server knows nothing of it yet.
void GlobalGame::replace_account(const std::string& lost) {
  ServerCopy& server = _profile.server;
  // A profile of another account is left alone. Otherwise the account becomes empty, so that
  // switch_account() gives the profile to the next one, and all eight bits of unconfirmed are set,
  // so that nothing counts as known to the server.
  if (!server.account.empty() && is_account(server.account, lost))
    server = {.merged = true, .unconfirmed = uint8_t(~0)};
}

void GlobalGame::forget_account() {
  ::forget_account(_profile);
  _cloud.forget_requests();
  player_nickname.clear();
  // A match in progress holds back saves, so it ends before the flush.
  _in_match = false;
  missions();
  clear_active_online_room();
  setup_lobby_roster(1, true);
  save_progress(false);
  flush_pending_save_now();
  inventory_or_loadout_changed();
}

Task GlobalGame::sync() {
  // Cleared at the start, so that a change made while the request is under way asks for another
  // sync.
  _sync_wanted = _sync_due = false;
  _last_sync = SyncAnswer::NOT_STORED;
  const auto done = exchange(_when_synced, {});
  ProfileServer* const server = _around.server;
  const std::string account = server->account();
  if (!account.empty()) {
    switch_account(account);
    const Record upload = _cloud.begin_upload();
    co_await write_profile();
    SyncAnswer reply = {SyncAnswer::NOT_STORED};
    // Sent only if the disk has the profile and the account is still the same after the write.
    // Otherwise the outcome stays NOT_STORED, and the waiting calls get false.
    if (_last_write_worked && server->account() == account && _cloud.expects_answer())
      reply =
          co_await inside::Later<SyncAnswer>([server, upload](auto bring) { server->sync(upload, bring); });

    _last_sync = reply.outcome;
    // Being stored isn't enough: if the answer is no longer expected or the merge turns it down,
    // the outcome becomes UNKNOWN.
    if (_last_sync == SyncAnswer::STORED &&
        !(_cloud.expects_answer() && merge(reply.reply, &CloudSync::merge_answer)))
      _last_sync = SyncAnswer::UNKNOWN;
    if (_last_sync == SyncAnswer::NOT_STORED) _cloud.upload_not_stored();
    if (_last_sync == SyncAnswer::UNKNOWN) _cloud.upload_lost();
  }
  tell_stats();
  for (const auto& call : done) call(_last_sync == SyncAnswer::STORED);
}

// A reply that has no whole profile tells balances of 0 when it means none.
static Record balances_of(const Record& reply) {
  if (reply.has("profile")) return reply;
  Record balances;
  // Zeros are left out. With coins 0 and new_gem_balance 300, the result holds gems 300 and
  // nothing else.
  for (const auto& [key, name] : {std::pair{"coins", "coins"}, {"gems", "gems"}, {"gems", "new_gem_balance"}})
    if (const double balance = reply.number(name, 0, 0, MOST_OF_ANYTHING)) balances.set(key, balance);
  return balances;
}

static int amount_in(const Record& reply, std::initializer_list<const char*> keys, int otherwise) {
  // The first amount that isn't 0 wins: gold_added 0 and coins_credited 500 give 500. If there is
  // none, the receipt's own amount counts.
  for (const char* key : keys)
    if (const int amount = int(reply.number(key, 0, 0, MOST_OF_ANYTHING))) return amount;
  return otherwise;
}

static std::string reason_in(const Record& reply) {
  for (const char* key : {"reason", "error", "detail"})
    if (const std::string reason = trimmed(reply.text(key, "", 200)); !reason.empty()) return reason;
  return "";
}

// A receipt without an id isn't remembered: an old one of the App Store may hold several purchases.
void GlobalGame::remember_receipt(const std::string& id) {
  if (id.empty()) return;
  std::vector<std::string>& all = _profile.credited_receipts;
  all.push_back(sha256(id));
  if (all.size() > MOST_RECEIPTS) all.erase(all.begin());
}

Task GlobalGame::check_purchase() {
  // Taken out of the queue before the first wait, as purchases added meanwhile may move the
  // vector's contents.
  const Purchase purchase = std::move(_purchases.front());
  _purchases.erase(_purchases.begin());
  const StoreReceipt receipt = purchase.receipt;
  const auto answer_with = [&](const PurchaseResult& result) {
    if (purchase.done) purchase.done(result);
  };
  if (std::ranges::count(_profile.credited_receipts, sha256(receipt.id())))
    co_return answer_with({PurchaseResult::KNOWN});

  ProfileServer* const server = _around.server;
  const std::string account = server->account();
  const auto must_sync_first = [&] {
    return !_cloud.knows_numbers() && !account.empty() && server->syncs_by_itself();
  };
  switch_account(account);
  _last_sync = SyncAnswer::STORED;
  // One sync is nearly always enough, but a sign-in may overtake its answer.
  for (int i = 0; i < 3 && must_sync_first() && _last_sync == SyncAnswer::STORED; ++i) co_await sync();
  if (_last_sync != SyncAnswer::STORED && must_sync_first()) co_return answer_with({});

  _cloud.begin_purchase();
  co_await write_profile();
  PurchaseAnswer reply;
  const bool asked = _last_write_worked && server->account() == account && _cloud.expects_answer();
  if (asked)
    reply = co_await inside::Later<PurchaseAnswer>(
        [server, receipt](auto bring) { server->verify_purchase(receipt, bring); });

  // Read before end_purchase() closes the request. That call is told whether the outcome is
  // certain, which it isn't if the server was asked and the answer is UNKNOWN.
  const bool is_ours = _cloud.expects_answer();
  _cloud.end_purchase(!asked || reply.outcome != PurchaseAnswer::UNKNOWN);
  if (_profile.server.must_be_asked) sync_local_progress_to_cloud();
  if (reply.outcome == PurchaseAnswer::REFUSED)
    co_return answer_with({PurchaseResult::REFUSED, 0, 0, reason_in(reply.reply)});
  if (reply.outcome != PurchaseAnswer::VERIFIED || !is_ours)
    co_return answer_with({PurchaseResult::UNKNOWN, 0, 0, reason_in(reply.reply)});

  const PurchaseResult credited = {
      PurchaseResult::CREDITED,
      amount_in(reply.reply, {"gold_added", "coins_credited"}, receipt.gold),
      amount_in(reply.reply, {"gems_added", "added_gems", "gems_credited"}, receipt.gems)};
  // Credit and receipt both change before the write below, so the disk can't hold one without the
  // other.
  _cloud.credit(credited.gold, credited.gems);
  remember_receipt(receipt.id());
  merge(balances_of(reply.reply), &CloudSync::merge_unasked);
  // A failed write is tried again every 5 seconds, and no other request starts meanwhile.
  while (true) {
    co_await write_profile();
    if (_last_write_worked) break;
    co_await seconds(UNTIL_DISK_IS_TRIED_AGAIN, REAL);
  }
  answer_with(credited);
}
