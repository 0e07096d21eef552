#pragma once

#include <gtest/gtest.h>

#include "catalogue/currency_packs.h"
#include "profile/global_game.h"

// All that a player can buy, earn or pay with.
struct Belongings {
  std::string account;
  std::array<int, 2> balance;  // by Currency
  int trophies, climbed_xp, matches;
  std::bitset<AvatarItemId::COUNT> items;
  std::array<bool, MissionId::COUNT> missions;  // those whose reward was collected, like all below
  std::array<bool, 7> days;
  bool whole_week;

  explicit Belongings(const Profile& profile)
      : account(profile.server.account),
        trophies(profile.numbers.trophies),
        climbed_xp(profile.numbers.climbed_xp),
        matches(profile.matches_played),
        items(profile.owned_avatar_items.known),
        days(profile.missions.weekly_login_claimed_days),
        whole_week(profile.missions.weekly_extra_reward_claimed) {
    balance[size_t(Currency::GOLD)] = profile.numbers.coins;
    balance[size_t(Currency::GEMS)] = profile.numbers.gems;
    for (const MissionId it : MissionId::all()) missions[size_t(it.index())] = profile.missions[it].claimed;
  }
  bool operator==(const Belongings&) const = default;

  // By rewards that were collected since then, less the prices of what was bought.
  int gain_since(const Belongings& before, Currency of) const {
    const auto pays = [of](const auto& reward) { return of == Currency::GOLD ? reward.gold : reward.gems; };
    int gain = 0;
    for (const AvatarItemId it : AvatarItemId::all())
      if (items[size_t(it.index())] && !before.items[size_t(it.index())] && it->currency() == of)
        gain -= it->price;
    for (const MissionId it : MissionId::all())
      if (missions[size_t(it.index())] && !before.missions[size_t(it.index())])
        gain += of == Currency::GOLD ? it->reward_gold : it->reward_gems;
    for (size_t day = 0; day < days.size(); ++day)
      if (days[day] && !before.days[day]) gain += pays(WEEK_DAYS[day]);
    if (whole_week && !before.whole_week) gain += of == Currency::GOLD ? WEEKLY_GOLD : WEEKLY_GEMS;
    return gain;
  }
};
inline void PrintTo(const Belongings& belongings, std::ostream* out) {
  *out << format_text(
      "{}: {} gold, {} gems, {} trophies, {} XP, {} matches, {} items",
      belongings.account.substr(0, 30),
      belongings.balance[size_t(Currency::GOLD)],
      belongings.balance[size_t(Currency::GEMS)],
      belongings.trophies,
      belongings.climbed_xp,
      belongings.matches,
      int(belongings.items.count()));
}

// Checks the profile on one phone, as an accountant would: for whatever it gains or loses there's a purchase,
// a reward or a match, and a killed game loses nothing that was saved.
class Books {
 public:
  void check(const Profile& profile, Seconds now, bool in_battle) {
    const Belongings current(profile);
    if (_pages.empty()) return _pages.push_back({current, now, in_battle});
    Page next = {current, now, in_battle, _pages.back().sold};
    const Belongings before = _pages.back().belongings;
    _has_open_match |= in_battle && !_pages.back().in_battle;  // even without a turn in it
    in_battle |= _pages.back().in_battle;
    _pages.back().in_battle = next.in_battle;
    _looked = now;
    if (current == before) return;
    log_line("📒 " + testing::PrintToString(current));
    explain(current.account == before.account ? before : expected_for(current.account), next, in_battle);
    _accounts.insert_or_assign(current.account, current);
    _pages.push_back(next);
  }

  void credited(Currency of, int amount) {
    log_line(format_text("📒 paid for {} {}", amount, unit_of(of)));
    _credited[size_t(of)] += amount;
  }

  // After a restart the profile is one that was there before it. Only the last seconds may be lost, and what
  // a battle brought.
  void check_after_restart(const Profile& profile) {
    if (_pages.empty()) return;
    const Belongings current(profile);
    while (!_pages.empty() && !(_pages.back().belongings == current)) {
      const Page& lost = _pages.back();
      EXPECT_TRUE(lost.in_battle || _looked - lost.since < 3)
          << "Lost: " << testing::PrintToString(lost.belongings)
          << "\nIs: " << testing::PrintToString(current);
      _pages.pop_back();
    }
    ASSERT_FALSE(_pages.empty()) << "There never was " << testing::PrintToString(current);
    for (size_t of = 0; of < _credited.size(); ++of)
      EXPECT_GE(_pages.back().sold[of], _credited[of]) << "What was paid is lost";
    _pages.erase(_pages.begin(), _pages.end() - 1);
    _accounts.insert_or_assign(current.account, current);
  }

  const std::array<int, 2>& sold() const { return _pages.back().sold; }  // for money, by Currency

 private:
  struct Page {
    Belongings belongings;
    Seconds since;
    bool in_battle;
    std::array<int, 2> sold = {};
  };

  static bool is_sold(Currency of, int amount, int most_packs = 5) {
    if (amount <= 0 || most_packs == 0) return amount == 0;
    return std::ranges::any_of(CURRENCY_PACKS, [&](const CurrencyPack& it) {
      return it.currency == of && is_sold(of, amount - it.total(), most_packs - 1);
    });
  }

  void explain(const Belongings& before, Page& page, bool in_battle) {
    constexpr int MOST_WON = 3000;
    const Belongings& now = page.belongings;
    SCOPED_TRACE(testing::PrintToString(before) + "\nthen " + testing::PrintToString(now));
    _has_open_match |= in_battle;
    const bool gave_up = now.trophies == std::max(0, before.trophies - 15) && now.matches == before.matches &&
                         lost(before, now, Currency::GOLD) == std::min(100, before.balance[0]);
    if (gave_up || now.matches > before.matches) {
      EXPECT_TRUE(std::exchange(_has_open_match, false)) << "The match was over";
      if (gave_up) return;
    }
    for (const Currency of : {Currency::GOLD, Currency::GEMS}) {
      const int more = -lost(before, now, of);
      if (more > 0 && is_sold(of, more))
        page.sold[size_t(of)] += more;
      else if (of == Currency::GOLD && in_battle)
        EXPECT_TRUE(more >= 0 && more <= MOST_WON) << more;
      else
        EXPECT_EQ(more, 0) << "of " << unit_of(of);
    }
    EXPECT_LE(now.matches, before.matches + in_battle);
    if (in_battle) return;
    EXPECT_EQ(now.trophies, before.trophies);
    EXPECT_EQ(now.climbed_xp, before.climbed_xp);
  }
  static int lost(const Belongings& before, const Belongings& now, Currency of) {
    return before.balance[size_t(of)] + now.gain_since(before, of) - now.balance[size_t(of)];
  }

  // What another account finds here: what it had before. The first one takes over what was played for without
  // any.
  const Belongings& expected_for(const std::string& account) const {
    static const Belongings nothing{Profile()};
    const auto known = _accounts.find(account);
    if (known != _accounts.end()) return known->second;
    return _pages.back().belongings.account.empty() ? _pages.back().belongings : nothing;
  }

  std::vector<Page> _pages;  // one for each change since the game started
  std::map<std::string, Belongings> _accounts;
  std::array<int, 2> _credited = {};
  Seconds _looked = 0;
  bool _has_open_match = false;  // neither rewarded yet, nor paid for to leave it
};
