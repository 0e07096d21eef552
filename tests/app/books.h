#pragma once

#include <gtest/gtest.h>

#include "catalogue/currency_packs.h"
#include "profile/global_game.h"

// What a player has, as far as it's paid for or with.
struct Belongings {
  std::string account;
  std::array<int, 2> balance;  // by Currency
  int trophies, climbed_xp, matches;
  std::bitset<AvatarItemId::COUNT> items;
  std::array<bool, MissionId::COUNT> missions;  // those whose reward was collected, like all below
  std::array<bool, 7> days;
  bool whole_week;

  explicit Belongings(const Profile& his)
      : account(his.server.account),
        trophies(his.numbers.trophies),
        climbed_xp(his.numbers.climbed_xp),
        matches(his.matches_played),
        items(his.owned_avatar_items.known),
        days(his.missions.weekly_login_claimed_days),
        whole_week(his.missions.weekly_extra_reward_claimed) {
    balance[size_t(Currency::GOLD)] = his.numbers.coins;
    balance[size_t(Currency::GEMS)] = his.numbers.gems;
    for (const MissionId it : MissionId::all()) missions[size_t(it.index())] = his.missions[it].claimed;
  }
  bool operator==(const Belongings&) const = default;

  // What he has collected and bought since then is worth so much.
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
inline void PrintTo(const Belongings& its, std::ostream* out) {
  *out << format_text(
      "{}: {} gold, {} gems, {} trophies, {} XP, {} matches, {} items",
      its.account.substr(0, 30),
      its.balance[size_t(Currency::GOLD)],
      its.balance[size_t(Currency::GEMS)],
      its.trophies,
      its.climbed_xp,
      its.matches,
      int(its.items.count()));
}

// Watches the profile on one phone. Whatever comes or goes has its price or its reason there, also when the
// game is killed.
class Books {
 public:
  void look(const Profile& profile, Seconds now, bool fights) {
    const Belongings its(profile);
    if (_pages.empty()) return _pages.push_back({its, now, fights});
    Page next = {its, now, fights, _pages.back().sold};
    const Belongings before = _pages.back().its;
    _owes_match |= fights && !_pages.back().fights;  // though he never has a turn there
    fights |= _pages.back().fights;
    _pages.back().fights = next.fights;
    _looked = now;
    if (its == before) return;
    log_line("📒 " + testing::PrintToString(its));
    explain(its.account == before.account ? before : found_by(its.account), next, fights);
    _accounts.insert_or_assign(its.account, its);
    _pages.push_back(next);
  }

  void credited(Currency of, int amount) {
    log_line(format_text("📒 paid for {} {}", amount, unit_of(of)));
    _credited[size_t(of)] += amount;
  }

  // The game begins again. What is there now was there in its last moments.
  void reopen(const Profile& profile) {
    if (_pages.empty()) return;
    const Belongings its(profile);
    while (!_pages.empty() && !(_pages.back().its == its)) {
      const Page& lost = _pages.back();
      EXPECT_TRUE(lost.fights || _looked - lost.since < 3)
          << "Lost: " << testing::PrintToString(lost.its) << "\nIs: " << testing::PrintToString(its);
      _pages.pop_back();
    }
    ASSERT_FALSE(_pages.empty()) << "He never had " << testing::PrintToString(its);
    for (size_t of = 0; of < _credited.size(); ++of)
      EXPECT_GE(_pages.back().sold[of], _credited[of]) << "What was paid is lost";
    _pages.erase(_pages.begin(), _pages.end() - 1);
    _accounts.insert_or_assign(its.account, its);
  }

  const std::array<int, 2>& sold() const { return _pages.back().sold; }  // for money, by Currency

 private:
  struct Page {
    Belongings its;
    Seconds since;
    bool fights;
    std::array<int, 2> sold = {};
  };

  static bool is_sold(Currency of, int amount, int most_packs = 5) {
    if (amount <= 0 || most_packs == 0) return amount == 0;
    return std::ranges::any_of(CURRENCY_PACKS, [&](const CurrencyPack& it) {
      return it.currency == of && is_sold(of, amount - it.total(), most_packs - 1);
    });
  }

  void explain(const Belongings& before, Page& now, bool fights) {
    constexpr int MOST_WON = 3000;
    SCOPED_TRACE(testing::PrintToString(before) + "\nthen " + testing::PrintToString(now.its));
    _owes_match |= fights;
    const bool gave_up = now.its.trophies == std::max(0, before.trophies - 15) &&
                         now.its.matches == before.matches &&
                         lost(before, now.its, Currency::GOLD) == std::min(100, before.balance[0]);
    if (gave_up || now.its.matches > before.matches) {
      EXPECT_TRUE(std::exchange(_owes_match, false)) << "The match was over";
      if (gave_up) return;
    }
    for (const Currency of : {Currency::GOLD, Currency::GEMS}) {
      const int more = -lost(before, now.its, of);
      if (more > 0 && is_sold(of, more))
        now.sold[size_t(of)] += more;
      else if (of == Currency::GOLD && fights)
        EXPECT_TRUE(more >= 0 && more <= MOST_WON) << more;
      else
        EXPECT_EQ(more, 0) << "of " << unit_of(of);
    }
    EXPECT_LE(now.its.matches, before.matches + fights);
    if (fights) return;
    EXPECT_EQ(now.its.trophies, before.trophies);
    EXPECT_EQ(now.its.climbed_xp, before.climbed_xp);
  }
  static int lost(const Belongings& before, const Belongings& now, Currency of) {
    return before.balance[size_t(of)] + now.gain_since(before, of) - now.balance[size_t(of)];
  }

  // Somebody else is signed in. He finds what he had; the first one, what was there before him.
  const Belongings& found_by(const std::string& account) const {
    static const Belongings nothing{Profile()};
    const auto known = _accounts.find(account);
    if (known != _accounts.end()) return known->second;
    return _pages.back().its.account.empty() ? _pages.back().its : nothing;
  }

  std::vector<Page> _pages;  // since the game began
  std::map<std::string, Belongings> _accounts;
  std::array<int, 2> _credited = {};
  Seconds _looked = 0;
  bool _owes_match = false;  // he has fought, and neither was paid for that nor paid for leaving
};
