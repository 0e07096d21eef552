/*
 * Runs the whole game on a simulated phone, with a disk that can fail, a clock that can be moved
 * and a server that can lose requests or replies. Most tests change something, end or restart the
 * game and check what the next start finds. Others count writes and syncs, change accounts or
 * follow a purchase from the receipt to the disk. The last ones test the save file and the device
 * id below the game. A reference from start() serves only until the phone ends or restarts the
 * game.
 */
#include "profile/global_game.h"

#include <gtest/gtest.h>

#include "phone.h"

namespace {

TEST(GlobalGame, finds_everything_again_after_the_end) {
  Phone phone;
  GlobalGame& before = phone.start();
  before.record_mission_progress("mission_win_match");
  EXPECT_TRUE(before.claim_mission_reward("mission_win_match").ok());
  EXPECT_EQ(before.claim_mission_reward("mission_win_match").reason, RewardClaimResult::ALREADY_CLAIMED);
  EXPECT_TRUE(before.claim_weekly_login_day(0).ok());
  EXPECT_EQ(before.coins(), 1200 + 200 + 150);
  EXPECT_EQ(before.gems(), 25 + 1);
  before.add_coins(10'000);
  EXPECT_TRUE(before.buy_avatar_item("body_pirate_vest"));
  // 1200 + 200 + 150 + 10,000 = 11,550, less 6,400 for the vest. The cape below is paid in gems
  // alone, 550 of them, so the coins must stay as they are.
  EXPECT_EQ(before.coins(), 11'550 - 6'400);
  before.add_gems(600, "");
  const int gems = before.gems();
  EXPECT_TRUE(before.buy_avatar_item("back_cape"));
  EXPECT_EQ(before.gems(), gems - 550);
  EXPECT_EQ(before.coins(), 11'550 - 6'400);
  EXPECT_FALSE(before.equip_avatar_item("head_crown"));
  EXPECT_FALSE(before.buy_avatar_item("head_crown"));  // for more gems than there are
  // gems is the count from before the cape, 626, of which 76 are left. A refused purchase takes
  // nothing.
  EXPECT_FALSE(before.spend_gems(gems, ""));
  EXPECT_EQ(before.gems(), gems - 550);
  before.select_character("sky_diver");
  before.set_battle_item_slot(1, "teleport");
  before.save_avatar_preset(2);
  before.set_volumes(40, 120);
  before.set_battery_saver_mode(true);
  before.set_haptics_enabled(false);
  before.set_match_rule_mode(MatchRuleMode::TAG);
  // The mode of the next match can differ from the player's own choice, and only the choice, TAG,
  // may come back after the restart.
  before.next_match.match_rule_mode = MatchRuleMode::SOLO;  // in a friend's room
  before.set_opponent_target_level(7);
  before.apply_xp_delta_with_demotion(840);
  const Record saved = written(before.profile());

  GlobalGame& after = phone.restart();
  EXPECT_EQ(written(after.profile()).written(), saved.written());
  EXPECT_EQ(after.get_equipped_avatar().body, AvatarItemId("body_pirate_vest"));
  EXPECT_EQ(after.player_level(), 4);
  EXPECT_EQ(after.profile().match_rule_mode, MatchRuleMode::TAG);
  EXPECT_EQ(after.next_match.local_player().character_id, MobileId("sky_diver"));
  // Slots count from 0, so slot 1 is the second in the deck.
  const std::vector<std::string> deck = {"dual", "teleport", "dual_plus", "energy_kit"};
  EXPECT_EQ(BattleItems::texts_of(after.profile().equipped_battle_items), deck);
}

// Each round starts from the same files with 1500 coins and lets the disk do only so many steps.
// One step beyond the size is the renaming, and only then may the 50 new coins be found. Anything
// shorter must leave the old save whole, never a mixture.
TEST(GlobalGame, has_the_old_or_the_new_profile_after_a_save_cut_off_anywhere) {
  Phone phone;
  phone.start().add_coins(300);
  phone.end();
  const auto files = phone.disk->files;
  const long size = long(files.at(SAVE_FILE).size());
  for (const long steps : {0L, 1L, size / 2, size - 1, size, size + 1}) {  // the last one renames
    phone.disk->files = files;
    GlobalGame& game = phone.start();
    phone.disk->steps = steps;
    game.add_coins(50);
    phone.end();
    // The limit is lifted only after the end, so that the last save is cut off as well.
    phone.disk->steps = -1;
    EXPECT_EQ(phone.start().coins(), steps > size ? 1550 : 1500) << steps;
    phone.end();
  }
}

// Nothing of the first start could be written. The game must go on trying rather than give up
// saving: 1200 + 300 = 1500.
TEST(GlobalGame, keeps_what_follows_a_first_start_on_a_full_disk) {
  Phone phone;
  phone.disk->kill(true);
  GlobalGame& game = phone.start();
  phone.disk->kill(false);
  game.add_coins(300);
  EXPECT_EQ(phone.restart().coins(), 1500);
}

TEST(GlobalGame, keeps_a_save_aside_that_it_cannot_read) {
  Phone phone;
  phone.start().add_coins(300);
  phone.end();
  // One flipped bit is enough to make the save unreadable. The game starts anew with 1200, and
  // later saves must not touch the damaged text that was put aside.
  phone.disk->files[SAVE_FILE][60] ^= 1;
  const std::string damaged = phone.disk->files[SAVE_FILE];
  GlobalGame& game = phone.start();
  EXPECT_EQ(game.coins(), 1200);
  game.add_coins(1);
  EXPECT_EQ(phone.restart().coins(), 1201);
  EXPECT_EQ(phone.disk->files.at("savegame.dat.broken-1"), damaged);
}

TEST(GlobalGame, reads_and_seals_the_save_of_an_older_version) {
  Phone phone;
  // A save in plain text, as older games wrote it. One hat has become another, the jetpack is
  // taken off because it isn't among the owned things, and the hat that this game doesn't know is
  // kept by name for one that does.
  phone.disk->files[SAVE_FILE] = R"({"coins": 77, "owned_avatar_items": ["head_noir_fedora", "hat_of_2031"],
                                "equipped_avatar": {"head": "head_noir_fedora", "back": "back_jetpack"}})";
  GlobalGame& game = phone.start();
  EXPECT_EQ(game.coins(), 77);
  EXPECT_EQ(game.get_equipped_avatar().head, AvatarItemId("head_pirate_hat"));
  EXPECT_EQ(game.get_equipped_avatar().back, AvatarItemId("back_none"));  // which isn't owned
  phone.end();
  EXPECT_TRUE(phone.disk->files[SAVE_FILE].starts_with("SEALED"));
  const auto owned = written(phone.start().profile()).texts("owned_avatar_items");
  EXPECT_TRUE(std::ranges::count(owned, "hat_of_2031"));
}

TEST(GlobalGame, writes_once_for_all_changes_of_a_frame_and_not_during_a_battle) {
  Phone phone;
  GlobalGame& game = phone.start();
  // Reads the save as the next start would, past the running game. It gives 0 when the file can't
  // be read, so a missing save can't pass for a written one.
  const auto coins_on_disk = [&] {
    std::string text;
    const std::string key = sha256("orvalis-v1.0" + phone.device.id + "_" + game.device_id());
    return sealed(*phone.files, key)->read(SAVE_FILE, text) == READ
               ? Record::read(text)->number("coins", 0, 0, 1e9)
               : 0;
  };
  phone.disk->writes = 0;
  for (int i = 0; i < 10; ++i) game.add_coins(1);
  ASSERT_TRUE(phone.until([&] { return coins_on_disk() == 1210; }));
  EXPECT_EQ(phone.disk->writes, 1);

  game.begin_match();
  game.add_coins(5);
  // Time enough for a save, which must wait for the end of the match. Going to the background
  // writes at once even so, as the game may not get another chance.
  phone.live(0.5);
  EXPECT_EQ(coins_on_disk(), 1210);
  phone.device.background(true);  // it may end there
  EXPECT_EQ(coins_on_disk(), 1215);

  game.add_coins(5);
  EXPECT_TRUE(game.end_match());
  EXPECT_FALSE(game.end_match());  // or he'd pay a second penalty
  EXPECT_TRUE(phone.until([&] { return coins_on_disk() == 1220; }));
}

// The room may send news ten times a second. But the save only tells where to look for the player's seat,
// which is kept for less than a minute.
TEST(GlobalGame, writes_only_now_and_then_that_it_is_in_a_room) {
  Phone phone;
  GlobalGame& game = phone.start();
  phone.live(1);
  phone.disk->writes = 0;
  // The clock is moved on by 30 seconds in 300 steps, and three writes are all that the repeated
  // news may cause.
  for (int time = 0; time < 300; ++time, phone.device.clock += 0.1) {
    game.set_active_online_room("room_7");
    phone.live(0.02);
  }
  EXPECT_EQ(phone.disk->writes, 3);
}

TEST(GlobalGame, syncs_once_after_many_saves_and_again_after_one_in_between) {
  Phone phone;
  phone.is_online = true;
  GlobalGame& game = phone.start(true);
  ASSERT_TRUE(phone.until([&] { return game.profile().server.merged; }));
  EXPECT_EQ(game.coins(), 5000);  // the account's
  phone.live(1);
  phone.syncs = 0;
  for (int i = 0; i < 10; ++i) game.add_coins(10), phone.live(0.02);
  EXPECT_EQ(phone.syncs, 0);
  // The seven coins come while the first sync is under way, too late for its upload. They need a
  // second one, and no third: 5000 + 100 + 7 = 5107.
  phone.on_sync = [&] { phone.syncs == 1 ? game.add_coins(7) : void(); };
  ASSERT_TRUE(phone.until([&] { return phone.account_there().coins == 5107; }));
  phone.live(2);
  EXPECT_EQ(phone.syncs, 2);
  EXPECT_EQ(game.coins(), 5107);
}

TEST(GlobalGame, keeps_a_profile_for_each_account) {
  Phone phone;
  GlobalGame& game = phone.start(true);
  phone.sign_in("ana");
  // Coins, vest and purse must be put aside under ana's name. The volumes belong to the phone and
  // stay the same for bia.
  game.add_coins(50'000);  // the server never hears of it
  game.buy_avatar_item("body_pirate_vest");
  game.set_volumes(10, 20);
  const int left = game.coins();
  phone.sign_in("bia");
  EXPECT_EQ(game.coins(), 9000);
  EXPECT_FALSE(game.is_avatar_item_owned("body_pirate_vest"));
  EXPECT_EQ(game.profile().bgm_volume_percent, 10);

  // A third account in between must not push ana's profile out, nor may the restart.
  phone.sign_in("a visitor");
  phone.sign_in("bia");
  phone.end();
  GlobalGame& later = phone.start(true);
  EXPECT_EQ(later.coins(), 9000);
  phone.sign_in("ana");
  EXPECT_EQ(later.coins(), left);
  EXPECT_EQ(later.get_equipped_avatar().body, AvatarItemId("body_pirate_vest"));

  // Older games didn't know on which server that was.
  for (const char* account :
       {"ana http://here",
        "bia http://here",
        "ana http://there",
        "ana http://here http://there",
        "ana http://here"}) {
    phone.accounts[account].coins = 100;
    phone.sign_in(account);
    EXPECT_EQ(later.is_avatar_item_owned("body_pirate_vest"), account == std::string("ana http://here"));
  }
}

// The status counts whatever spaces surround it, and whether it stands at the top or within the
// profile. The 3 coins beside it must not be taken, and the player is signed out.
TEST(GlobalGame, merges_nothing_when_another_device_has_taken_the_account_over) {
  const Record kicked = Record().set("status", " KICKED ").set("coins", 3);
  for (const Record& told : {kicked, Record().set("profile", kicked)}) {
    Phone phone;
    GlobalGame& game = phone.start(true);
    game.apply_cloud_sync_payload(told);
    EXPECT_EQ(game.coins(), 1200);
    EXPECT_EQ(phone.signed_in, "");
  }
}

TEST(GlobalGame, credits_a_purchase_once_though_the_answer_got_lost) {
  Phone phone;
  phone.is_online = true;
  GlobalGame& game = phone.start(true);
  ASSERT_TRUE(phone.until([&] { return game.profile().server.merged; }));
  const StoreReceipt receipt = {.purchase_token = "one", .gems = 100};
  std::vector<PurchaseResult::Outcome> answers;
  const auto ask = [&] {
    // Waits for one more answer than there was, as each question must be answered exactly once
    // before the next is asked.
    const size_t before = answers.size();
    game.verify_playstore_purchase(receipt, [&](const PurchaseResult& answer) {
      if (answer.outcome == PurchaseResult::CREDITED)
        EXPECT_EQ(game.gems(), 150);  // before the store hears it
      answers.push_back(answer.outcome);
    });
    return phone.until([&] { return answers.size() > before; });
  };
  phone.loses_replies = true;
  ASSERT_TRUE(ask());
  // This brings a sync between the lost answer and the second question, so the gems paid on the
  // server could reach the phone by two ways. They must count once: 50 + 100 = 150.
  game.add_coins(5000);
  phone.loses_replies = false;
  ASSERT_TRUE(phone.until([&] { return phone.account_there().coins == 10'000; }));
  ASSERT_TRUE(ask());
  ASSERT_TRUE(ask());  // the store reports it once more
  phone.live(1);
  // The lost reply leaves the outcome open, the second question settles it, and the third finds a
  // receipt that has been credited.
  EXPECT_EQ(answers, (std::vector{PurchaseResult::UNKNOWN, PurchaseResult::CREDITED, PurchaseResult::KNOWN}));
  EXPECT_EQ(game.gems(), 150);
  EXPECT_EQ(phone.account_there().gems, 150);
}

// The store forgets a purchase as soon as it's told to, and then only the save knows of it.
TEST(GlobalGame, answers_for_a_purchase_when_it_lies_on_the_disk) {
  Phone phone;
  phone.is_online = true;
  GlobalGame& game = phone.start(true);
  ASSERT_TRUE(phone.until([&] { return game.profile().server.merged; }));
  game.begin_match();  // other saves wait
  bool answered = false;
  game.verify_playstore_purchase({.purchase_token = "one", .gems = 100}, [&](const PurchaseResult& answer) {
    EXPECT_EQ(answer.outcome, PurchaseResult::CREDITED);
    answered = true;
  });
  // The disk fails just before the game hears the answer. The gems show in the purse at once, but
  // the callback must wait until they are written, or the store would forget a purchase that no
  // save contains.
  phone.answers = [&](auto answer) { phone.disk->kill(true), answer(); };  // it's full from here on
  phone.live(7);
  EXPECT_EQ(game.gems(), 150);
  EXPECT_FALSE(answered);
  // With room on the disk again, the game has to write and answer by itself, though the match
  // still runs.
  phone.disk->kill(false);
  ASSERT_TRUE(phone.until([&] { return answered; }));
  phone.disk->kill(true);  // and it dies at once
  phone.end();
  phone.disk->kill(false);
  EXPECT_EQ(phone.start().gems(), 150);
}

// Without a balance in the reply, the receipt alone says what to add: 5000 + 500 coins and 50 +
// 100 gems. A missing number must not be read as zero.
TEST(GlobalGame, keeps_its_purse_when_the_answer_to_a_purchase_names_no_balance) {
  Phone phone;
  phone.is_online = phone.tells_no_balance = true;
  GlobalGame& game = phone.start(true);
  ASSERT_TRUE(phone.until([&] { return game.profile().server.merged; }));
  bool answered = false;
  game.verify_playstore_purchase(
      {.purchase_token = "one", .gold = 500, .gems = 100}, [&](const PurchaseResult&) { answered = true; });
  ASSERT_TRUE(phone.until([&] { return answered; }));
  EXPECT_EQ(game.coins(), 5500);
  EXPECT_EQ(game.gems(), 150);
}

TEST(GlobalGame, asks_the_server_for_nothing_while_nobody_is_signed_in) {
  Phone phone;
  phone.signed_in = "";
  GlobalGame& game = phone.start(true);
  bool told = false;
  // The callback still comes, with false, so whoever waits for it isn't left hanging.
  game.sync_profile_with_vps([&](bool synced) { told = !synced; });
  ASSERT_TRUE(phone.until([&] { return told; }));
  EXPECT_EQ(phone.syncs, 0);
}

// He has 10 trophies and 50 coins. The result names the full 15 trophies, while both numbers stop
// at 0. Of 130 XP, 30 are left on level 1, so he also falls a level.
TEST(GlobalGame, takes_no_more_than_there_is_from_who_abandons_a_match) {
  Phone phone;
  GlobalGame& game = phone.start();
  game.add_trophies(10);
  game.add_coins(-1150);
  game.apply_xp_delta_with_demotion(130);
  const AbandonPenaltyResult result = game.apply_match_abandon_penalty();
  EXPECT_EQ(result.trophies_delta, -15);
  EXPECT_EQ(game.trophies(), 0);
  EXPECT_EQ(game.coins(), 0);
  EXPECT_TRUE(result.xp.leveled_down());
  EXPECT_EQ(result.xp.after, (Progress{1, 30}));
  // The marks let the next upload lower the server's numbers. The mask leaves other marks out of
  // the comparison.
  EXPECT_EQ(game.profile().server.unconfirmed & 3, SPENT | PENALISED);
}

TEST(GlobalGame, tells_the_server_once_of_each_item_that_was_paid) {
  Phone phone;
  GlobalGame& game = phone.start(true);
  game.add_coins(10'000);
  // The second round succeeds because the vest is owned already, but it must neither cost nor tell
  // anything again.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(game.buy_avatar_item("body_pirate_vest"));
  EXPECT_FALSE(game.buy_avatar_item("head_crown"));
  EXPECT_EQ(phone.bought, std::vector<AvatarItemId>{"body_pirate_vest"});
}

TEST(GlobalGame, forgets_one_player_and_no_other) {
  Phone phone;
  phone.is_online = true;
  GlobalGame& game = phone.start(true);
  phone.live(2);
  phone.sign_in("bia");
  game.set_volumes(40, 40);
  // The sign-out comes first, so that nothing after it runs in bia's name.
  phone.signed_in.clear();
  game.forget_account();
  phone.live(1);
  EXPECT_EQ(game.coins(), 1200);
  GlobalGame& after = phone.restart();
  EXPECT_EQ(after.coins(), 1200);
  EXPECT_EQ(after.profile().bgm_volume_percent, 40);
  // Only the other player's profile is left aside, with the coins the server gave it, and the
  // volume survives as a setting of the phone.
  ASSERT_EQ(after.profile().other_saves.size(), 1u);
  EXPECT_EQ(read_profile(*Record::read(after.profile().other_saves[0])).numbers.coins, 5000);
}

TEST(SaveFile, keeps_the_newest_text_though_another_thread_comes_late_with_an_older_one) {
  const std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>());
  SaveFile save(*files, vault_in(*files, "open sesame"), "");
  // The order is fixed when writing() is called, not when its function runs. The late one has
  // nothing left to do and still reports success, since a newer text is on the disk.
  const auto late = save.writing("older");
  EXPECT_TRUE(save.write("newer"));
  EXPECT_TRUE(late());
  EXPECT_EQ(save.read().text, "newer");
}

// The third argument is the old pass phrase, tried for files that the vault's own key doesn't
// open. is_old tells the caller that the text came that way.
TEST(SaveFile, opens_what_was_sealed_with_the_old_pass_phrase) {
  const std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>());
  sealed(*files, "abracadabra")->write(SAVE_FILE, "a long life");
  const SaveFile::Content content = SaveFile(*files, vault_in(*files, "open sesame"), "abracadabra").read();
  EXPECT_EQ(content.text, "a long life");
  EXPECT_TRUE(content.is_old);
}

// An id in the file wins, without the spaces around it. An empty file or the word unknown, in any
// case, counts as none, and a new id is made from the system's, or from android when that is
// unknown too. Only the beginning is compared, as the rest isn't fixed.
TEST(DeviceId, is_made_once_and_holds_though_it_cannot_be_written) {
  struct Case {
    const char *system_id, *in_file, *expected;
  };
  for (const Case& it : {
           Case{"abc", nullptr, "abc_1790000000_"},
           Case{" Unknown ", "", "android_1790000000_"},
           Case{"abc", " UNKNOWN\n", "abc_1790000000_"},
           Case{"abc", " old \n", "old"},
       }) {
    Phone phone;
    phone.device.id = it.system_id;
    if (it.in_file) phone.disk->files["orvalis_device_id.txt"] = it.in_file;
    const std::string id = phone.start().device_id();
    EXPECT_TRUE(id.starts_with(it.expected)) << id;
    EXPECT_EQ(phone.restart().device_id(), id);
  }
}

}  // namespace
