/*
 * Plays whole stories of accounts in a Meeting, which brings together a server, its database and
 * Guests that stand for phones. A test acts through a phone's account, game and room, lets time
 * pass with answer, until or play, and often looks at the result from another phone, which can
 * know it from the server only. So time has to be played between a change in one game and the look
 * from another. Some tests also open the database themselves, to age it, fill it or make it fail.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "server/meeting.h"

namespace {

TEST(Accounts, follow_a_player_to_his_second_phone) {
  Meeting meeting;
  Guest& first = meeting.guest("Ana");
  ASSERT_TRUE(first->account->is_signed_in());
  first->game->add_gems(500);
  const AvatarItemId hat = "head_crown";
  EXPECT_TRUE(first->game->buy_avatar_item(hat));
  first->game->record_mission_progress("mission_win_match");
  EXPECT_TRUE(first->game->claim_mission_reward("mission_win_match").ok());
  first->game->select_character("sky_diver");
  const int coins = first->game->coins();
  // Gives the first phone time to send its changes. Without that, the second would sign in to a
  // profile that lacks them.
  meeting.play(3);

  Guest& second = meeting.guest();
  // A new guest has 1200 coins. The wrong password below is refused, and only the right one
  // replaces this profile by Ana's.
  EXPECT_EQ(second->game->coins(), 1200);
  EXPECT_FALSE(meeting.answer(second->account->login_account({"ana", "errado"})).ok);
  ASSERT_TRUE(meeting.answer(second->account->login_account({"ana", "segredo"})).ok);
  EXPECT_EQ(second->game->coins(), coins);
  EXPECT_EQ(second->game->player_nickname, "Ana");
  EXPECT_TRUE(second->game->is_avatar_item_owned(hat));
  EXPECT_EQ(second->game->profile().selected_character, MobileId("sky_diver"));
  // The claim belongs to the account and not to the phone, or each new phone would bring the
  // reward once more.
  EXPECT_EQ(
      second->game->claim_mission_reward("mission_win_match").reason, RewardClaimResult::ALREADY_CLAIMED);

  meeting.play(3);
  // The second sign-in took the session over. A change makes the first phone turn to the server,
  // and that's how it learns of it.
  first->game->add_coins(50);
  EXPECT_TRUE(meeting.until([&] { return first->account->takeover().has_value(); }));
  EXPECT_FALSE(first->account->is_signed_in());

  // It wasn't she, so she locks it. Then only her password opens it again, once she has confirmed that.
  EXPECT_TRUE(meeting.answer(first->account->lock_compromised_account()).ok);
  EXPECT_FALSE(first->account->takeover());
  second->game->add_coins(50);
  EXPECT_TRUE(meeting.until([&] { return !second->account->is_signed_in(); }));
  // With the account locked, the right password alone gives only is_locked. The same login with
  // both flags set opens it again.
  const AccountAnswer locked = meeting.answer(first->account->login_account({"ana", "segredo"}));
  EXPECT_TRUE(locked.is_locked);
  EXPECT_TRUE(meeting.answer(first->account->login_account({"ana", "segredo", true, true})).ok);
}

TEST(Accounts, are_made_once_however_often_somebody_asks) {
  Meeting meeting;
  std::set<std::string> ids;
  for (int time = 0; time < 2; ++time) {
    Guest& phone = meeting.guest();
    // The second phone sends the same registration as the first. It must succeed and give the same
    // player, so the set holds one id. With another password it's somebody else who wants a taken
    // name, and that fails below.
    EXPECT_TRUE(meeting.answer(phone->account->register_account(registration_of("Ana"))).ok);
    ids.insert(phone->account->holder().player_id);
  }
  EXPECT_EQ(ids.size(), 1u);
  const Registration other = registration_of("Ana", "outra123");
  EXPECT_FALSE(meeting.answer(meeting.guest()->account->register_account(other)).ok);
}

TEST(Accounts, take_only_one_email_address) {
  Meeting meeting;
  Registration bia = registration_of("Bia");
  for (const char* email : {"bia@x.com,eva@x.com", "bia@x.com;eva@x.com", "<eva@x.com>"}) {
    bia.email = email;
    EXPECT_FALSE(meeting.answer(meeting.guest()->account->register_account(bia)).ok) << email;
  }
}

// Somebody may try the commonest passwords with every name of the ranking.
TEST(Accounts, have_no_password_that_is_guessed_at_once) {
  Meeting meeting;
  const auto takes = [&](const char* password) {
    Registration bia = registration_of("Bia07", password);
    bia.email = "bia@x.com";
    return meeting.answer(meeting.guest()->account->register_account(bia)).ok;
  };
  // The last of these is the wanted name Bia07 with other digits and in capitals. As all are
  // refused, the name stays free, and so 250812 can still succeed for it afterwards.
  for (const char* password : {"a123456", "987654", "777777", "Flamengo", "123mudar", "1qaz2wsx", "BIA2015"})
    EXPECT_FALSE(takes(password)) << password;
  EXPECT_TRUE(takes("250812"));
}

TEST(Accounts, let_in_whoever_reads_the_accounts_mail) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  ana->account->logout();
  meeting.play(0.1);
  EXPECT_TRUE(meeting.answer(ana->account->recover_password({"ana", true})).ok);
  const std::string code = meeting.recovery_code();
  // The wrong code is chosen after a look at the right one, so the two can never be equal by
  // chance.
  const std::string other = code == "00000000" ? "00000001" : "00000000";
  const auto choose = [&](const std::string& by, const char* password) {
    return meeting.answer(ana->account->recover_password({"ana", false, by, password, password}));
  };
  EXPECT_EQ(choose(other, "ana123").text, choose(other, "novo123").text);  // or it would tell her name
  // Here the code is right, and it's the password with her name in it that is refused. That must
  // not use up the code, since the next line needs it. After that success the same code is worth
  // nothing.
  EXPECT_FALSE(choose(code, "ana123").ok);
  EXPECT_TRUE(choose(code, "novo123").ok);
  EXPECT_FALSE(choose(code, "nova123").ok);
  EXPECT_FALSE(meeting.answer(ana->account->login_account({"ana", "segredo"})).ok);
  EXPECT_TRUE(meeting.answer(ana->account->login_account({"ana", "novo123"})).ok);
}

TEST(Accounts, of_one_phone_keep_their_own_profiles) {
  Meeting meeting;
  Guest& phone = meeting.guest("Ana");
  phone->game->add_coins(300);
  meeting.play(2);
  phone->account->logout();
  meeting.play(0.1);
  Registration bia = registration_of("Bia");
  bia.display_name = "ANA";
  // Names are compared without regard to case, so ANA is the same as Ana.
  EXPECT_FALSE(meeting.answer(phone->account->register_account(bia)).ok);  // that name is taken
  bia.display_name = "Bia";
  EXPECT_TRUE(meeting.answer(phone->account->register_account(bia)).ok);
  meeting.play(2);
  // Bia starts with the 1200 of a new account, though Ana left 1500 on this phone. Ana's 1200 +
  // 300 must be there again when she comes back after Bia's account is deleted.
  EXPECT_EQ(phone->game->coins(), 1200);
  EXPECT_FALSE(meeting.answer(phone->account->delete_account("errado", "EXCLUIR")).ok);
  EXPECT_TRUE(meeting.answer(phone->account->delete_account("segredo", "EXCLUIR")).ok);
  EXPECT_FALSE(meeting.answer(phone->account->login_account({"bia", "segredo"})).ok);
  EXPECT_TRUE(meeting.answer(phone->account->login_account({"ana", "segredo"})).ok);
  EXPECT_EQ(phone->game->coins(), 1500);
}

TEST(Accounts, outlive_the_server_and_rooms_do_not) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  ana->game->add_coins(300);
  meeting.play(3);
  // Elsewhere this column holds her name in small letters. The restarted server must still find
  // her by "ana" when it meets a capital there.
  Database(meeting.settings.database).tell("UPDATE players SET called = 'Ana'");  // as an older one has it
  meeting.restart_server();
  EXPECT_TRUE(meeting.until([&] { return ana->room->where() == RoomLink::NOWHERE; }));
  EXPECT_FALSE(meeting.answer(ana->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  Guest& other = meeting.guest();
  EXPECT_TRUE(meeting.answer(other->account->login_account({"ana", "segredo"})).ok);
  EXPECT_EQ(other->game->coins(), 1500);
}

// Otherwise somebody could sign in all day long, and everybody would wait while his sessions are deleted.
TEST(Accounts, remember_only_their_last_sessions) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  Database base(meeting.settings.database);
  // Writes 21,000 sessions for Ana straight into the table. Her next sign-in must cut them down to
  // 20,000, and her own new session has to be among those kept, or she couldn't enter a room at
  // the end.
  base.tell(
      "WITH RECURSIVE numbers (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM numbers WHERE i < 21000) "
      "INSERT INTO sessions SELECT i, ?, ?, 1 FROM numbers",
      {ana->account->holder().player_id, int64_t(4e9)});
  EXPECT_TRUE(meeting.answer(ana->account->login_account({"ana", "segredo"})).ok);
  EXPECT_EQ(base.ask("SELECT count(*) FROM sessions")[0].number(0), 20'000);
  meeting.play(3);
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
}

// On a full disk, say.
TEST(Accounts, are_not_said_to_have_changed_when_they_could_not) {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &other = meeting.guest();
  EXPECT_TRUE(meeting.answer(other->account->recover_password({"ana", true})).ok);
  const std::string code = meeting.recovery_code();
  Database base(meeting.settings.database);
  // Each trigger aborts one kind of change and is named after it, so that a single one can be
  // dropped by that name later. Reading still works, so passwords and codes can be checked and
  // only the storing fails.
  for (const char* change : {"INSERT ON sessions", "UPDATE ON players", "DELETE ON players"})
    EXPECT_TRUE(base.tell(format_text(
        "CREATE TRIGGER \"{}\" BEFORE {} BEGIN SELECT RAISE(ABORT, 'full'); END", change, change)));
  EXPECT_FALSE(meeting.answer(ana->account->delete_account("segredo", "EXCLUIR")).ok);
  const PasswordRecovery recovery = {"ana", false, code, "novo123", "novo123"};
  EXPECT_FALSE(meeting.answer(other->account->recover_password(recovery)).ok);
  EXPECT_FALSE(meeting.answer(other->account->login_account({"ana", "segredo"})).ok);
  EXPECT_TRUE(base.tell("DROP TRIGGER \"UPDATE ON players\""));
  // The same code again: the try that couldn't be stored must not have used it up.
  EXPECT_TRUE(meeting.answer(other->account->recover_password(recovery)).ok);
}

// To check a password takes much memory. Here it's made more than the server may have.
TEST(Accounts, count_no_wrong_password_when_memory_is_short) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  // Changes the cost in the server's settings and also in the stored password texts, where it
  // stands before a `$`. The hash itself stays as it was, so Ana's password fits again only when
  // the usual cost is back. The restart makes the server take up the new settings.
  const auto change_cost = [&](int before, int now) {
    Database(meeting.settings.database)
        .tell(format_text("UPDATE players SET password = replace(password, '{}$', '{}$')", before, now));
    meeting.settings.password_cost = now;
    meeting.restart_server();
  };
  const int usual = meeting.settings.password_cost, most = 1 << 19;
  change_cost(usual, most);
  EXPECT_TRUE(meeting.answer(ana->account->recover_password({"ana", true})).ok);
  const std::string code = meeting.recovery_code();
  // One record carries the keys for registering, recovering and signing in, so that the same
  // question can go to all three routes.
  Record question = Record().set("identifier", "ana").set("recovery_code", code);
  question.set("display_name", "Bia").set("email", "bia@x.com").set("accepted_terms", true);
  for (const char* key : {"password", "new_password", "confirm_password"}) question.set(key, "segredo");
  const auto ask = [&](Route route) { return meeting.answer(ana->api.ask(route, question)).status; };
  // Twelve is more than the ten wrong passwords or codes that one address may try at once. If a
  // 503 counted as a wrong guess, the last of these would be refused with another status, and so
  // would her sign-in with the usual cost below.
  for (const Route route : {Route::REGISTER, Route::RECOVER_PASSWORD, Route::SIGN_IN})
    for (int time = 0; time < 12; ++time) EXPECT_EQ(ask(route), 503) << int(route);
  change_cost(most, usual);
  for (const Route route : {Route::REGISTER, Route::SIGN_IN}) EXPECT_EQ(ask(route), 200) << int(route);
}

// Otherwise all phones would ask their players to sign in, and then say that their passwords are wrong.
TEST(Accounts, are_not_said_to_be_unknown_when_the_base_cannot_be_read) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  Database base(meeting.settings.database);
  // Renaming the table makes all queries on it fail but keeps its rows, so her session is valid
  // again as soon as the name is back. Until then the server must say 503 and not that it doesn't
  // know her.
  EXPECT_TRUE(base.tell("ALTER TABLE sessions RENAME TO lost"));
  EXPECT_EQ(meeting.answer(ana->api.ask(Route::SYNC_PROFILE)).status, 503);
  // Breaks her connection, so that her phone must come back to the room while the server can't
  // look up her session.
  ana.net.cut(), ana.net.mend();
  meeting.play(10);
  EXPECT_EQ(ana->room->where(), RoomLink::CUT_OFF);  // and not out of her room
  EXPECT_TRUE(base.tell("ALTER TABLE lost RENAME TO sessions"));
  EXPECT_TRUE(meeting.until([&] { return ana->room->where() == RoomLink::IN_ROOM; }));
  EXPECT_TRUE(base.tell("ALTER TABLE players RENAME TO lost_players"));
  const Record login = Record().set("identifier", "ana").set("password", "segredo");
  EXPECT_EQ(meeting.answer(ana->api.ask(Route::SIGN_IN, login)).status, 503);
}

// A store that asks about each purchase until it has an answer.
struct Store {
  std::vector<StoreReceipt> open = {};
  int sold = 0;

  void ask_again(GlobalGame& game) {
    // Goes through a copy, because an answer that came at once would erase from `open` in the
    // middle of the loop.
    for (const StoreReceipt& receipt : std::vector(open))
      game.verify_playstore_purchase(
          receipt, [this, token = receipt.purchase_token](const PurchaseResult& answer) {
            // Outcomes up to KNOWN are final, so the order of that enum matters. After any other
            // the receipt stays open and is asked about again.
            if (answer.outcome <= PurchaseResult::KNOWN)
              std::erase_if(open, [&](const StoreReceipt& it) { return it.purchase_token == token; });
          });
  }
  // Returns what the sale will bring in the end, even if the answer is still to come. Callers add
  // it to their expected sum at once.
  int sell(GlobalGame& game) {
    open.push_back(
        {.product_id = "orvalis_gold_5000", .purchase_token = std::to_string(++sold), .gold = 5000});
    ask_again(game);
    return 5000;
  }
};

// Apple doesn't always tell a purchase's number.
TEST(Accounts, are_paid_once_for_each_receipt) {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &bia = meeting.guest("Bia");
  meeting.play(3);
  const struct {
    Guest* who;
    const char* receipt;
    int pays;
  } purchases[] = {{&ana, "one", 5000}, {&bia, "two", 5000}, {&bia, "one", 0}, {&bia, "", 0}};
  // The third purchase shows that a receipt pays once among all players: Ana was paid for "one",
  // so Bia gets nothing for it. A purchase without a number pays nothing at all, as it couldn't be
  // told from the next one.
  for (const auto& [who, receipt, pays] : purchases) {
    GlobalGame& game = *(*who)->game;
    const int before = game.coins();
    game.verify_playstore_purchase(
        {.store = StoreReceipt::APP_STORE, .product_id = "orvalis_gold_5000", .purchase_token = receipt}, {});
    meeting.play(3);
    EXPECT_EQ(game.coins() - before, pays) << receipt;
  }
}

// After a broken disk, say. Only the phones still know what the copy lacks: the store doesn't ask again about
// purchases that were answered.
TEST(Accounts, lose_nothing_when_an_old_copy_takes_the_place_of_the_base) {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &bia = meeting.guest("Bia");
  meeting.play(3);
  const std::string copy = meeting.settings.database + "-copy";
  // The copy is made before Caio signs up, before Bia's second sign-in and before any of the
  // sales. All of that is unknown to the server once it runs on the copy.
  EXPECT_TRUE(Database(meeting.settings.database).tell("VACUUM INTO ?", {copy}));
  EXPECT_TRUE(meeting.answer(bia->account->login_account({"bia", "segredo"})).ok);  // that's forgotten, too
  Guest& caio = meeting.guest("Caio");
  Store store;
  for (Guest* guest : {&ana, &bia, &caio}) {
    GlobalGame& game = *(*guest)->game;
    store.sell(game);
    meeting.play(3);
    // Each of them now has 1200 + 5000 - 300 = 5900, and the server has told the store that the
    // purchases are settled.
    game.add_coins(-300);
    meeting.play(3);
  }
  EXPECT_TRUE(store.open.empty());

  // The copy may also come from a server that counted no revisions yet.
  Database(copy).tell("UPDATE players SET profile = json_remove(profile, '$.revision') WHERE called = 'ana'");
  meeting.settings.database = copy;
  meeting.restart_server();
  ana->game->add_coins(10);
  meeting.play(3);
  // The copy doesn't know Bia's session, so she signs in again, and it doesn't know Caio at all,
  // so he signs up again. Ana's session is older than the copy, and for her a change is enough.
  EXPECT_TRUE(meeting.answer(bia->account->login_account({"bia", "segredo"})).ok);
  meeting.sign_up(caio, "Caio");
  meeting.play(3);
  Guest& other = meeting.guest();
  // Ana has her 5900 and the 10 earned after the change of bases. It's read from another phone, so
  // the lost part must have gone from their phones to the server.
  for (const auto& [name, coins] : {std::pair("ana", 5910), {"bia", 5900}, {"caio", 5900}}) {
    EXPECT_TRUE(meeting.answer(other->account->login_account({name, "segredo"})).ok);
    EXPECT_EQ(other->game->coins(), coins) << name;
  }
  for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(copy + end);
}

// A slow connection may deliver a question long after the phone has given it up.
TEST(Accounts, are_not_changed_by_what_comes_late) {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  meeting.play(3);
  // Asks to lower the coins to 100 and allows that expressly, but with the revision from before
  // the 500 were earned. The server must go by the revision and keep 1200 + 500.
  const Record late = Record()
                          .set("coins", 100)
                          .set("allow_currency_spend", true)
                          .set("revision", ana->game->profile().server.revision);
  ana->game->add_coins(500);
  meeting.play(3);
  const Answer answer = meeting.answer(ana->api.ask(Route::SYNC_PROFILE, late));
  EXPECT_EQ(answer.data.record("profile").number("coins", 0, 0, 1e9), 1700);
}

// Ana earns, spends and buys, her connection breaks, and her game ends at any moment.
TEST(Accounts, end_any_life_at_the_exact_sum) {
  for (uint64_t seed = 1; seed <= 4; ++seed) {
    SCOPED_TRACE(seed);
    Meeting meeting(seed);
    Random random(seed);
    Guest& ana = meeting.guest("Ana");
    Store store;
    int coins = 1200;
    for (int event = 0; event < 60; ++event) {
      // Takes away no more than she has, and at most 250: with 100 coins, `by` is -100 at the
      // lowest, so the sum can't fall below zero. Both numbers are drawn for each event, whether
      // used or not.
      const int by = random.pick(600) - std::min(coins, 250), what = random.pick(8);
      if (what < 3) ana->game->add_coins(by), coins += by;
      if (what == 3) ana.net.cut();
      if (what == 4) ana.net.mend();
      if (what == 5) meeting.play(random.between(0, 1.2));
      if (what == 6) ana.start_game();  // the old one saves before it ends, and does nothing more
      // Counted when sold, though the payment may come much later, through ask_again.
      if (what == 7) coins += store.sell(*ana->game);
    }
    ana.net.mend();
    // Several rounds, since the game that asked may have ended, or the line been cut, before an
    // answer came.
    for (int time = 0; time < 5; ++time) {
      store.ask_again(*ana->game);
      meeting.play(2);
    }
    EXPECT_TRUE(store.open.empty());
    // One more change after all that, to show that the account still takes changes and that phone
    // and server agree on the sum.
    ana->game->add_coins(1);
    meeting.play(4);
    EXPECT_EQ(ana->game->coins(), coins + 1);
    Guest& other = meeting.guest();
    EXPECT_TRUE(meeting.answer(other->account->login_account({"ana", "segredo"})).ok);
    EXPECT_EQ(other->game->coins(), coins + 1);
  }
}

TEST(Accounts, leave_no_secret_where_somebody_could_read_it) {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &bia = meeting.guest("Bia");
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .pin = "47114711"})).entered);
  meeting.answer(bia->room->enter({.kind = RoomWish::BY_NUMBER, .target = "1", .pin = "47114711"}));
  meeting.answer(bia->account->login_account({"bia", "errado"}));
  meeting.answer(ana->account->recover_password({"ana", true}));
  meeting.answer(ana->account->recover_password({"ana", false, "123123", "segredo2", "segredo2"}));
  meeting.play(3);

  // These were all typed in above. A search for "segredo" finds "segredo2" as well.
  std::vector<std::string> secrets = {"segredo", "errado", "47114711", "123123"};
  for (Guest* guest : {&ana, &bia})
    for (const std::string& token : tokens_in(*guest->net.heard)) secrets.push_back(token);
  // Four words and at least two tokens. Without this check the test would also pass if tokens_in
  // found nothing.
  EXPECT_GE(secrets.size(), 6u);
  for (const std::string& secret : secrets) {
    EXPECT_EQ(meeting.stored().find(secret), std::string::npos);
    for (Guest* guest : {&ana, &bia}) {
      for (const NetworkLog::Entry& entry : (*guest)->log.recent())
        EXPECT_EQ(entry.line.find(secret), entry.line.npos) << entry.line;
      for (const auto& [name, text] : guest->disk->files) EXPECT_EQ(text.find(secret), text.npos) << name;
    }
  }
  for (const char* others : {"ana@x.com", "phone-1"})
    EXPECT_EQ(bia.net.heard->find(others), std::string::npos);
}

}  // namespace
