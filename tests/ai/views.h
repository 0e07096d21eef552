#pragma once

#include <gmock/gmock.h>

#include "../world/rules/rock.h"
#include "ai/bot_items.h"
#include "ai/thought.h"

inline const Outline PLAIN = block(0, 600, 2840, 1000);

// What the bot in seat 0 sees of mobiles at these places, each in full health.
inline BotView view_of(const std::vector<Outline>& rock, const std::vector<std::pair<int, Vec>>& places) {
  BotView view = {
      .phase = WeatherPhase::MOON,
      .columns = {std::make_shared<IslandShape>(), rock},
      .fuel = 70,
      .deck = BotAI::sanitize_unique_4_items({}, true)};
  for (const auto& [seat, place] : places)
    view.mobiles.push_back(
        {.seat = Seat(seat),
         .team = team_of(Seat(seat)),
         .place = place,
         .health = 1200,
         .max_health = 1200});
  return view;
}

template <class T>
T result_of(Breath& breath, Thought<T> thought) {  // without a break
  breath.begin(thought.handle(), AT_ONCE);
  return thought.result();
}
