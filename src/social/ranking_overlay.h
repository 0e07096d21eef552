#pragma once

#include "kit/modals.h"
#include "social/services.h"

// The season's ranking and the public list of punishments, over the whole menu, one at a time.
class RankingOverlay : public Modal {
 public:
  explicit RankingOverlay(const OnlineServices&);

 private:
  enum Tab : uint8_t { RANKING, PUNISHMENTS };
  void show(Tab);  // and asks for what is new
  Task load();

  Part picture() override;
  Part header();
  Part ranking() const, punishments() const;

  const OnlineServices _services;
  Tab _tab = RANKING;
  bool _is_ready = false;  // medallions take a while to decode
};
