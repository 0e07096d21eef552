/*
 * Checks that a phone's profile and the server's agree after uploads, replies, sign-ins, purchases
 * and restarts, whichever of them get lost or overtake each other. A sync begins with
 * begin_upload() and ends with merge_answer(), upload_not_stored() or upload_lost();
 * merge_unasked() takes in what the server tells outside of that. The expected sums rest on one
 * idea: what changed here since both sides last agreed is added to what the server has now. Single
 * cases come first, then History plays random ones against a simulated server and compares the
 * exact sums.
 */
#include "profile/cloud_sync.h"

#include <gtest/gtest.h>

#include "scripted_server.h"

namespace {

ServerProfile told_coins(int coins) {
  return read_server_profile(Record().set("profile", Record().set("coins", coins).set("player_level", 1)));
}

struct Phone {
  Profile profile;
  CloudSync sync{profile};

  // Merging the same 1000 that the profile holds gives both sides a common start, from which later
  // changes are counted.
  Phone() {
    profile.numbers.coins = 1000;
    sync.merge_unasked(told_coins(1000));
  }
  void earn(int coins) { profile.numbers.coins += coins; }
  void spend(int coins) {
    profile.numbers.coins -= coins;
    sync.mark_unconfirmed(SPENT);
  }
  // Only what the written profile holds survives. The profile is replaced in place, because sync
  // keeps referring to it, and forget_requests() drops what was known in memory about requests
  // under way.
  void restart() {
    profile = read_profile(*Record::read(written(profile).written()));
    sync.forget_requests();
  }
  int request_carries() { return int(sync.begin_upload().number("coins", 0, 0, 1e9)); }
};

// The request carried 1000 and the reply confirms 1000, so the 150 earned in between go on top.
TEST(CloudSync, adds_what_happened_while_a_reply_was_on_its_way) {
  Phone phone;
  EXPECT_EQ(phone.request_carries(), 1000);
  phone.earn(150);
  phone.sync.merge_answer(told_coins(1000));
  EXPECT_EQ(phone.profile.numbers.coins, 1150);
  EXPECT_FALSE(phone.profile.server.unconfirmed);
}

// The reply of 700 settles the first 300, but not the 100 spent after the upload. These are taken
// off again, which gives 600, and the mark has to stay or the next upload couldn't lower the
// server's number.
TEST(CloudSync, keeps_the_permission_for_what_was_spent_since) {
  Phone phone;
  phone.spend(300);
  const Record upload = phone.sync.begin_upload();
  EXPECT_TRUE(upload.flag("allow_currency_spend", false));
  phone.spend(100);
  phone.sync.merge_answer(told_coins(700));
  EXPECT_EQ(phone.profile.numbers.coins, 600);
  EXPECT_TRUE(phone.profile.server.unconfirmed & SPENT);
}

// The reply still says 1000, as if nothing had been spent. The 300 were in the request, and they
// must not come back to the player.
TEST(CloudSync, keeps_what_was_spent_though_the_server_didnt_take_it_off) {
  Phone phone;
  phone.spend(300);
  phone.sync.begin_upload();
  phone.sync.merge_answer(told_coins(1000));
  EXPECT_EQ(phone.profile.numbers.coins, 700);
}

// As the request is known to have failed, the server's 1150 can't be this phone's 150. Both count:
// 1150 + 150 = 1300.
TEST(CloudSync, knows_that_a_refused_request_has_left_nothing_there) {
  Phone phone;
  phone.earn(150);
  phone.sync.begin_upload();
  phone.sync.upload_not_stored();
  phone.sync.merge_unasked(told_coins(1150));  // so another phone has earned as much
  EXPECT_EQ(phone.profile.numbers.coins, 1300);
}

// Here nobody knows whether the request arrived. A server with 1000 hasn't seen the 150, and one
// with 1150 has, so both must end at 1150. The profile on the disk has to remember what the
// request carried for that.
TEST(CloudSync, knows_after_a_restart_what_a_lost_request_carried) {
  for (const int server_has : {1000, 1150}) {
    Phone phone;
    phone.earn(150);
    phone.sync.begin_upload();
    phone.restart();
    phone.sync.merge_unasked(told_coins(server_has));
    EXPECT_EQ(phone.profile.numbers.coins, 1150) << server_has;
  }
}

// The server's 5000 contain 4000 from elsewhere, and the 300 spent here still come off.
TEST(CloudSync, adds_what_another_phone_earned_to_what_was_spent_offline) {
  Phone phone;
  phone.spend(300);
  phone.restart();
  phone.sync.merge_unasked(told_coins(5000));
  EXPECT_EQ(phone.profile.numbers.coins, 4700);
}

// A changed account starts at 1200 without knowing the server's number, so the upload says 1200
// and asks for no permission to spend. The changes are kept apart: 150 - 50 + 10 = 110, added to
// 9000 once the server has answered.
TEST(CloudSync, adds_what_a_second_account_did_here_before_its_first_answer) {
  Phone phone;
  change_account(phone.profile, "bia");
  phone.earn(150);
  phone.spend(50);
  const Record upload = phone.sync.begin_upload();
  EXPECT_EQ(upload.number("coins", 0, 0, 1e9), 1200);  // as if new, and may lower nothing
  EXPECT_FALSE(upload.flag("allow_currency_spend", true));
  phone.earn(10);
  phone.sync.merge_answer(told_coins(9000));
  EXPECT_EQ(phone.profile.numbers.coins, 9110);
}

// A true from merge_answer() asks for one more round, so play() goes on until both sides agree.
// 1000 + 500 + 300 - 200 = 1600, and the first phone knows it because it synced last.
TEST(CloudSync, adds_up_what_two_phones_earned_in_turns) {
  ServerAccount server = {.coins = 1000};
  Phone one, other;
  const auto play = [&](Phone& phone, int coins) {
    phone.restart();
    coins < 0 ? phone.spend(-coins) : phone.earn(coins);  // before the phone is online
    for (bool more = true; more;) {
      server.take(phone.sync.begin_upload());
      more = phone.sync.merge_answer(read_server_profile(server.profile()));
    }
  };
  play(one, 500), play(other, 300), play(one, -200);
  EXPECT_EQ(server.coins, 1600);
  EXPECT_EQ(one.profile.numbers.coins, 1600);
}

// The 4000 that are new to the phone arrive twice, by the sign-in and by the answer to the older
// request. Adding them twice would give 9000.
TEST(CloudSync, does_not_count_twice_what_a_sign_in_told_during_a_sync) {
  Phone phone;
  phone.sync.begin_upload();
  EXPECT_TRUE(phone.sync.merge_unasked(told_coins(5000)));
  EXPECT_TRUE(phone.sync.merge_answer(told_coins(5000)));  // another should follow
  EXPECT_EQ(phone.profile.numbers.coins, 5000);
}

// A choice marked after the upload outlives the answer and a restart. Only when a later upload has
// carried it may the server's next answer replace it.
TEST(CloudSync, leaves_choices_alone_that_were_made_since) {
  const auto server_says = [](const char* mobile) {
    return read_server_profile(Record().set("selected_character", mobile).set("player_level", 1));
  };
  Phone phone;
  phone.sync.begin_upload();
  phone.profile.selected_character = "sky_diver";
  phone.sync.mark_unconfirmed(MOBILE_CHOSEN);
  phone.sync.merge_answer(server_says("toy_soldier"));
  EXPECT_EQ(phone.profile.selected_character, MobileId("sky_diver"));
  phone.restart();
  phone.sync.merge_unasked(server_says("toy_soldier"));
  EXPECT_EQ(phone.profile.selected_character, MobileId("sky_diver"));
  phone.sync.begin_upload();
  phone.sync.merge_answer(server_says("energy_monk"));  // another phone chose it later
  EXPECT_EQ(phone.profile.selected_character, MobileId("energy_monk"));
}

// Otherwise the defaults of a fresh install would overwrite what the player chose on another
// phone.
TEST(CloudSync, does_not_upload_the_choices_of_a_new_profile_before_it_has_seen_the_servers) {
  Profile profile;
  CloudSync sync(profile);
  EXPECT_FALSE(sync.begin_upload().has("selected_character"));
  sync.merge_answer(told_coins(1200));
  EXPECT_TRUE(sync.begin_upload().has("selected_character"));
}

// The first 300 were lost before this phone knew the account, so the server stays at 5000. The
// next 50 count against it, though they were lost while the first request was under way, and only
// the second upload brings them: 4950.
TEST(CloudSync, takes_nothing_from_an_account_for_what_a_new_phone_lost_before) {
  for (const bool told_at_sign_in : {true, false}) {
    SCOPED_TRACE(told_at_sign_in);
    ServerAccount server = {.coins = 5000, .trophies = 80};
    Profile profile;
    CloudSync sync(profile);
    const auto lose = [&](int coins) {
      profile.numbers.coins -= coins;
      sync.mark_unconfirmed(SPENT | PENALISED);
    };
    const auto answer = [&] { sync.merge_answer(read_server_profile(server.profile())); };
    lose(300);
    if (told_at_sign_in) sync.merge_unasked(read_server_profile(server.profile()));
    server.take(sync.begin_upload());
    lose(50);
    answer();
    EXPECT_EQ(server.coins, 5000);
    server.take(sync.begin_upload());
    answer();
    EXPECT_EQ(server.coins, 4950);  // but that was the account's
    EXPECT_EQ(server.trophies, 80);
    EXPECT_EQ(profile.numbers.coins, 4950);
  }
}

// Before the server's numbers are known, the larger purse wins: 1200 + 500 = 1700 against 600, but
// 9000 against 1700. The credit isn't added to the 9000.
TEST(CloudSync, makes_nobody_poorer_who_buys_before_the_server_has_told_its_numbers) {
  for (const auto& [server_has, expected] : {std::pair{600, 1700}, {9000, 9000}}) {
    Profile profile;  // 1200
    CloudSync sync(profile);
    sync.credit(500, 0);
    sync.merge_unasked(told_coins(server_has));
    EXPECT_EQ(profile.numbers.coins, expected);
  }
}

TEST(CloudSync, unites_what_both_own_and_have_done) {
  Phone phone;
  Missions& missions = phone.profile.missions;
  missions.update_day(*Date::read("2026-09-22"));
  missions.record_mission_progress("mission_play_matches");
  const auto server_says = [](const char* day) {
    return read_server_profile(*Record::read(
        R"({"owned_avatars": ["head_viking", "head_default", "hat_of_2031"],
            "avatar_loadout": {"head": "head_viking", "body": "body_gold_armor"},
            "progression_data": {"daily_missions_date_key": ")" +
        std::string(day) +
        R"(", "weekly_login_claimed_days": [true], "daily_missions": [
              {"id": "mission_play_matches", "progress": 0, "claimed": false},
              {"id": "mission_win_match", "progress": 9, "claimed": true}]}})"));
  };
  // Missions of another day are passed over. On the same day the further progress wins, so 0
  // doesn't undo 1, and 9 is cut to the single win that the mission asks for.
  phone.sync.merge_unasked(server_says("2026-09-21"));
  EXPECT_EQ(missions["mission_win_match"], Missions::Done());
  phone.sync.merge_unasked(server_says("2026-09-22"));
  EXPECT_EQ(missions["mission_win_match"], (Missions::Done{1, true}));
  EXPECT_EQ(missions["mission_play_matches"].progress, 1);
  EXPECT_TRUE(missions.weekly_login_claimed_days[0]);
  EXPECT_EQ(phone.profile.avatar.loadout.head, AvatarItemId("head_viking"));
  EXPECT_EQ(phone.profile.avatar.loadout.body, AvatarItemId("body_default"));  // which isn't owned
  EXPECT_EQ(phone.profile.owned_avatar_items.unknown, std::vector<std::string>{"hat_of_2031"});
}

// One phone lives through anything: it earns, spends and buys; requests and replies get lost or overtaken by
// a sign-in; the game ends at any moment, with or without its last save. In the end not a coin may be
// missing. A server that counts its revisions may hear lost requests late, and forget its last days.
class History {
 public:
  // The first save is needed because a restart reads from _saved, and it may come before any other
  // save.
  History(uint64_t seed, bool counts_revisions) : _random(seed) {
    _server.revision = counts_revisions;
    _sync.merge_unasked(whole_profile());
    save();
  }

  void live(int events) {
    while (events--) {
      // Backups and their return, events 10 and 11, are drawn only for a server that counts
      // revisions.
      const int what = _random.pick(_server.revision ? 12 : 10);
      if (what < 5) earn_or_spend();
      if (what == 5) sign_in();
      if (what == 6 || what == 7) exchange();
      if (what == 8) buy();
      if (what == 9) restart();
      if (what == 10) _backup = _server;
      // An older server state comes back only while no receipt is open, and the phone restarts
      // with it, losing what it hadn't saved.
      if (what == 11 && _backup.revision && _open.empty()) _server = _backup, restart();
    }
    // From here happens() is always false, so each request arrives and each save is made. That
    // lets the open receipts and the last exchanges settle all that is left.
    _unlucky = false;
    // buy() puts the receipt into _open again, so the loop must run over a list taken out of it.
    for (const StoreReceipt& receipt : std::exchange(_open, {})) buy(receipt);
    for (int i = 0; i < 3; ++i) exchange();
  }

  void expect_exact() const {
    // Purchases are counted apart from the other changes, as they are owed even when the game
    // ended before it saved them.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(_profile.numbers[i], _saved.should_be[i] + _bought[i]) << i;
    const Numbers<int> server = {_server.coins, _server.gems, _server.trophies, _server.climbed_xp};
    EXPECT_EQ(server, _profile.numbers);
  }

 private:
  bool happens(double part) { return _unlucky && _random.chance(part); }
  ServerProfile whole_profile() { return read_server_profile(_server.profile()); }

  // The change lies between -m and m, where m is the smaller of 300 and what is there. With 50
  // gems it is -50 to 50, so no number falls below zero.
  void earn_or_spend() {
    const int i = _random.pick(4), now = _profile.numbers[i],
              by = _random.pick(2 * std::min(now, 300) + 1) - std::min(now, 300);
    _profile.numbers[i] += by;
    _should_be[i] += by;
    if (by < 0) _sync.mark_unconfirmed(i < 2 ? SPENT : PENALISED);
    if (!happens(0.3)) save();  // some changes are yet to be written when the game ends
  }
  void sign_in() {
    _late.clear();  // that session has ended
    _sync.merge_unasked(whole_profile());
    if (!happens(0.3)) save();
  }
  void meanwhile() {
    while (happens(0.4)) happens(0.3) ? sign_in() : earn_or_spend();
    // A late request isn't removed from the list, so it may arrive more than once.
    if (_server.revision && !_late.empty() && happens(0.3)) _server.take(_late[_random.pick(_late.size())]);
  }

  bool exchange() {  // whether an answer came
    const Record upload = _sync.begin_upload();
    save();
    // Three fates: the request arrives, before or after other events; it leaves and gets no
    // answer, and may turn up late; or it never leaves. Only the last one lets the phone say
    // upload_not_stored(). In the second it can only say upload_lost(), as it does when the reply
    // to an arrived request goes missing.
    const bool arrives = !happens(0.3), at_once = happens(0.5), leaves = arrives || happens(0.5);
    if (!arrives && leaves) _late.push_back(upload);
    ServerProfile reply;
    if (arrives && at_once) reply = read_server_profile(_server.take(upload));
    meanwhile();
    if (arrives && !at_once) reply = read_server_profile(_server.take(upload));
    if (happens(0.1)) return restart(), false;
    meanwhile();
    if (!leaves)
      _sync.upload_not_stored();
    else if (!arrives || happens(0.3))
      _sync.upload_lost();
    else
      _sync.merge_answer(reply);
    if (!happens(0.3)) save();
    return arrives;
  }

  void buy() {
    const int number = ++_receipts;
    buy({.purchase_token = std::to_string(number), .gold = _random.pick(2) * 500, .gems = 100});
  }
  // Each early return leaves the receipt in _open, to be tried again at the end of live().
  void buy(const StoreReceipt& receipt) {
    _open.push_back(receipt);
    if (!_sync.knows_numbers()) exchange();
    if (!_sync.knows_numbers()) return;
    // The purchase is noted and saved before the server is asked, so a restart in between still
    // finds the note.
    _sync.begin_purchase();
    save();
    meanwhile();
    if (happens(0.2)) return _sync.end_purchase(false);
    // The server may be asked again for a receipt it has paid; only the first time adds to the
    // expected sum.
    if (_paid.insert(receipt.purchase_token).second)
      _bought.coins += receipt.gold, _bought.gems += receipt.gems;
    const Record reply = _server.pay(receipt);
    meanwhile();
    if (happens(0.1)) return restart();
    if (happens(0.3)) return _sync.end_purchase(false);
    _sync.end_purchase(true);
    _sync.credit(receipt.gold, receipt.gems);
    _sync.merge_unasked(read_server_profile(reply));
    save();
    // The receipt is closed only after the save. It's still the last one, because meanwhile() buys
    // nothing.
    _open.pop_back();
  }

  // The profile and the expected sums are saved as a pair, so a restart takes both back to the
  // same moment.
  void save() { _saved = {_profile, _should_be}; }
  void restart() {
    _profile = read_profile(*Record::read(written(_saved.profile).written()));
    _should_be = _saved.should_be;
    _sync.forget_requests();
  }

  struct Saved {
    Profile profile;
    Numbers<int> should_be;
  };

  Random _random;
  ServerAccount _server, _backup;
  std::vector<Record> _late;  // what may still arrive
  // Has to stand before _sync, which is built with a reference to it.
  Profile _profile;
  CloudSync _sync{_profile};
  // These must match what the server holds at first, since the first merge takes its numbers over.
  Numbers<int> _should_be = {1000, 50, 30, 400}, _bought = {};
  Saved _saved;
  std::vector<StoreReceipt> _open;  // the store asks again until there's an answer
  std::set<std::string> _paid;
  int _receipts = 0;
  bool _unlucky = true;
};

// Odd seeds use a server with revisions, even ones a server without. The trace names the seed, and
// the same seed plays the same history again.
TEST(CloudSync, ends_any_history_of_one_phone_at_the_exact_sum) {
  for (uint64_t seed = 1; seed <= 200 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    History history(seed, seed % 2);
    history.live(40);
    history.expect_exact();
  }
}

}  // namespace
