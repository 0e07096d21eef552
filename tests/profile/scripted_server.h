#pragma once

#include <set>

#include "profile/levels.h"
#include "profile/services.h"

// An account on a game server, which raises its numbers whenever a phone has more, and lowers them only with
// permission. Whoever holds it decides which requests and replies get lost.
struct ServerAccount {
  int coins = 1000, gems = 50, trophies = 30, climbed_xp = 400;
  std::set<std::string> paid;  // each receipt once
  Record outfit_and_more = {};
  int revision = 0;  // 0: this server counts none

  // Returns the answer. An upload that names an older revision changes nothing.
  Record take(const Record& upload) {
    const int known = int(upload.number("revision", 0, 0, 1e9));
    if (known && known != revision) return profile().set("changed_nothing", true);
    revision += revision > 0;
    const auto take_number = [&](int& mine, int theirs, const char* permission) {
      if (theirs > mine || upload.flag(permission, false)) mine = theirs;
    };
    const auto number = [&](const char* key) { return int(upload.number(key, 0, -1e9, 1e9)); };
    take_number(coins, number("coins"), "allow_currency_spend");
    take_number(gems, number("gems"), "allow_currency_spend");
    take_number(trophies, number("trophies"), "allow_xp_penalty");
    take_number(
        climbed_xp, Progress{number("player_level"), number("player_xp")}.climbed(), "allow_xp_penalty");
    for (const char* key : {"selected_character", "avatar_gender"})
      if (upload.has(key)) outfit_and_more.set(key, upload.text(key));
    return profile();
  }

  Record profile() const {
    const Progress progress = Progress::at(climbed_xp);
    Record profile = outfit_and_more;
    profile.set("coins", coins).set("gems", gems).set("trophies", trophies);
    profile.set("player_level", progress.level).set("player_xp", progress.xp);
    if (revision) profile.set("revision", revision);
    return Record().set("profile", profile);
  }

  Record pay(const StoreReceipt& receipt) {
    if (paid.insert(receipt.purchase_token).second) {
      coins += receipt.gold, gems += receipt.gems;
      revision += revision > 0;
    }
    Record reply = profile();
    return reply.set("gold_added", receipt.gold).set("gems_added", receipt.gems);
  }
};
