/*
 * Plays random lives of a whole game, with earning, buying, sign-ins, changes of player and kills,
 * while the server's answers are held back and delivered late or lost. Life keeps its own account
 * of what each player must own, and cuts it back after a kill to what the save still knows. At the
 * end it goes online, settles open purchases and waits until the game, the server and its own sum
 * agree for both players.
 */
#include <gtest/gtest.h>

#include "phone.h"

// The whole game against a server that is slow and loses things, while two players share the phone and it's
// killed in the middle of its writing.
namespace {

class Life {
 public:
  explicit Life(uint64_t seed) : _random(seed) {
    // Answers are only collected here; answer() delivers them later, so other events can come in
    // between.
    _phone.answers = [this](auto answer) { _answers.push_back(answer); };
    start();
  }

  void pass(int events) {
    while (events--) {
      _phone.is_online = _random.chance(0.8);
      _phone.loses_requests = _random.chance(0.2);
      const int what = _random.pick(13);
      if (what < 5) earn_or_spend();
      if (what == 5) _phone.sign_in(_phone.signed_in);
      // The count of events left differs each time, which makes it a fresh token within one
      // pass().
      if (what == 6) buy({.purchase_token = std::to_string(events), .gold = 700});
      if (what == 7 && !open().empty()) buy(open()[0]);
      if (what == 8 && _random.chance(0.4)) kill();
      if (what == 9 && _random.chance(0.4)) change_player();
      if (what > 9) answer(_random.chance(0.4));
      _phone.live(_random.between(0, 0.7));
    }
  }

  void expect_exact() {
    _phone.is_online = true;
    _phone.loses_requests = false;
    // Two changes of player, one after each round, so both are settled whoever is signed in at
    // first.
    for (int player = 0; player < 2; ++player) {
      SCOPED_TRACE(_phone.signed_in);
      while (!open().empty()) {
        buy(open()[0]);
        ASSERT_TRUE(_phone.until([&, left = open().size()] { return answer(false), open().size() < left; }));
      }
      _game->save_progress();
      EXPECT_TRUE(_phone.until([this] { return answer(false), is_settled(); }))
          << _game->coins() << " and " << _phone.account_there().coins << ", not " << sum();
      change_player();
    }
  }

 private:
  struct Player {
    int first;
    std::vector<int> earned = {0};        // in all, after each event
    std::vector<StoreReceipt> open = {};  // the store asks again until there's an answer
  };
  std::vector<StoreReceipt>& open() { return _players.at(_phone.signed_in).open; }
  int sum() {
    const Player& player = _players.at(_phone.signed_in);
    // Only receipts the server has paid count, each with the 700 that every purchase here brings.
    return player.first + player.earned.back() + 700 * int(_phone.account_there().paid.size());
  }
  bool is_settled() {
    const ServerCopy& server = _game->profile().server;
    return _answers.empty() && !server.unconfirmed && !server.must_be_asked &&
           _phone.account_there().coins == sum() && _game->coins() == sum();
  }

  void start() {
    _game = &_phone.start(true);
    if (_game->profile().server.account.empty()) _phone.sign_in("ana");
    std::map<std::string, int> matches = {matches_of(_game->profile())};
    for (const std::string& other : _game->profile().other_saves)
      matches.insert(matches_of(read_profile(*Record::read(other))));
    // The number of matches in a save tells how many events it contains. With earned {0, 100, 50,
    // 80} and 2 matches saved, {0, 100, 50} remains. A player without a save has 0 matches and
    // keeps only the first entry.
    for (auto& [name, player] : _players)
      player.earned.resize(size_t(matches[name]) + 1);  // the rest never was
  }
  static std::pair<const std::string, int> matches_of(const Profile& profile) {
    return {profile.server.account, profile.matches_played};
  }
  void kill() {
    if (_random.chance(0.5)) earn_or_spend();  // in the last frame
    // The disk fails before the game ends, so its last save can't get through. The held answers go
    // too, as they belong to the game that has ended.
    _phone.disk->kill(true);
    _phone.end();
    _phone.disk->kill(false);
    _answers.clear();
    start();
  }
  void change_player() { _phone.sign_in(_phone.signed_in == "ana" ? "bia" : "ana"); }

  void earn_or_spend() {
    const int by = _random.pick(800) - 400;
    std::vector<int>& earned = _players.at(_game->profile().server.account).earned;
    _game->add_coins(by);
    _game->count_finished_match();  // numbers what was earned
    earned.push_back(earned.back() + by);
  }
  // The receipt is taken by value, because the caller may pass an element of open(), which can
  // change, and the callback outlives this call.
  void buy(StoreReceipt receipt) {
    const auto is_it = [receipt](const StoreReceipt& it) {
      return it.purchase_token == receipt.purchase_token;
    };
    if (std::ranges::none_of(open(), is_it)) open().push_back(receipt);
    _game->verify_playstore_purchase(receipt, [this, is_it](const PurchaseResult& answer) {
      if (answer.outcome > PurchaseResult::KNOWN) return;
      // The player may have changed before the answer came, so the receipt is looked for with
      // both.
      for (auto& [name, player] : _players) std::erase_if(player.open, is_it);
    });
  }
  void answer(bool gets_lost) {
    _phone.loses_replies = gets_lost;
    // The list is emptied first, since a call may bring new answers, which then wait for the next
    // turn.
    for (const auto& call : std::exchange(_answers, {})) call();
  }

  Random _random;
  // Stands before _phone and so outlives it, as the phone's hook writes into it.
  std::vector<std::function<void()>> _answers;  // on their way
  std::map<std::string, Player> _players = {{"ana", {5000}}, {"bia", {9000}}};
  Phone _phone;
  GlobalGame* _game;
};

TEST(GlobalGame, ends_any_life_of_one_phone_at_the_exact_sum) {
  for (uint64_t seed = 1; seed <= 8 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Life life(seed);
    life.pass(40);
    life.expect_exact();
  }
}

}  // namespace
