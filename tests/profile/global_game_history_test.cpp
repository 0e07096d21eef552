#include <gtest/gtest.h>

#include "phone.h"

// The whole game against a server that is slow and loses things, while it's killed in the middle of its
// writing.
namespace {

class Life {
 public:
  explicit Life(uint64_t seed) : _random(seed) {
    _phone.is_online = true;
    _phone.answers = [this](auto answer) { _answers.push_back(answer); };
    start();
  }

  void pass(int events) {
    while (events--) {
      const int what = _random.pick(12);
      if (what < 5) earn_or_spend();
      if (what == 5) _game->apply_cloud_sync_payload(_phone.accounts.profile());
      if (what == 6) buy({.purchase_token = std::to_string(events), .gold = 700});
      if (what == 7 && !_open.empty()) buy(_open[0]);
      if (what == 8 && _random.chance(0.4)) kill();
      if (what > 8) answer(_random.chance(0.4));
      _phone.live(_random.between(0, 0.7));
    }
  }

  void expect_exact() {
    const auto is_settled = [this] {
      answer(false);
      const ServerCopy& server = _game->profile().server;
      return _answers.empty() && !server.unconfirmed && !server.purchase_open &&
             _phone.accounts.coins == sum() && _game->coins() == sum();
    };
    while (!_open.empty()) {
      buy(_open[0]);
      ASSERT_TRUE(_phone.until([&, left = _open.size()] { return answer(false), _open.size() < left; }));
    }
    _game->save_progress();
    EXPECT_TRUE(_phone.until(is_settled))
        << _game->coins() << " and " << _phone.accounts.coins << ", not " << sum();
  }

 private:
  int sum() const { return 5000 + _earned.back() + 700 * int(_phone.accounts.paid.size()); }

  void start() {
    _game = &_phone.start(true);
    _earned.resize(size_t(_game->profile().matches_played) + 1);  // what wasn't saved never was
    if (!_game->profile().server.merged) _game->apply_cloud_sync_payload(_phone.accounts.profile());
  }
  void kill() {
    _phone.disk->kill(true);
    _phone.end();
    _phone.disk->kill(false);
    _answers.clear();
    start();
  }

  void earn_or_spend() {
    const int by = _random.pick(800) - 400;
    _game->add_coins(by);
    _game->count_finished_match();  // numbers what was earned
    _earned.push_back(_earned.back() + by);
  }
  void buy(StoreReceipt receipt) {
    const auto is_it = [receipt](const StoreReceipt& it) {
      return it.purchase_token == receipt.purchase_token;
    };
    if (std::ranges::none_of(_open, is_it)) _open.push_back(receipt);
    _game->verify_playstore_purchase(receipt, [this, is_it](const PurchaseAnswer& answer) {
      if (answer.outcome == PurchaseAnswer::VERIFIED) std::erase_if(_open, is_it);
    });
  }
  void answer(bool gets_lost) {
    _phone.loses_replies = gets_lost;
    for (const auto& call : std::exchange(_answers, {})) call();
  }

  Random _random;
  std::vector<std::function<void()>> _answers;  // on their way
  std::vector<StoreReceipt> _open;
  std::vector<int> _earned = {0};  // in all, after each event
  Phone _phone;
  GlobalGame* _game;
};

TEST(GlobalGame, ends_any_life_of_one_phone_at_the_exact_sum) {
  for (uint64_t seed = 1; seed <= 4 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Life life(seed);
    life.pass(40);
    life.expect_exact();
  }
}

}  // namespace
