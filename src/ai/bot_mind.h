#pragma once

#include "vehicles/rules/vehicle_base.h"
#include "world/rules/satellite_system.h"

// How a match uses its bots. They see what a player sees, as values of their own, and know nothing of the
// match behind it.

struct BotView {
  struct Mobile {
    Seat seat{0};
    Team team = Team::A;
    MobileId mobile = "toy_soldier";
    Vec place;
    double tilt = 0;
    double health = 0, max_health = 0, shield_hp = 0;
    int delay = 0;
    bool is_bungee_guarded = false;
    bool has_had_turn = true;
    double defense_multiplier = 1;  // his outfit's
  };
  std::vector<Mobile> mobiles;  // who lives, by seat; the bot too
  Seat seat{0};                 // the bot's own
  std::optional<Seat> target;   // whom it faces (BotAI::select_target_for_bot)

  Vec wind;  // with the weather, like gravity
  double gravity = 400, max_wind = 115;
  WeatherPhase phase = WeatherPhase::THOR;
  int thor_level = 1;
  ColumnTable columns;

  int turn = 0;
  std::vector<int> human_levels;  // of those still in play: its own strength follows them
  double fuel = 0;
  int ss_cooldown = 0;
  BattleDeck deck;               // its own, as far as it's left
  double attack_multiplier = 1;  // its own outfit's
  bool already_used_instant_item = false;

  const Mobile& own() const { return *find(seat); }
  const Mobile* find(std::optional<Seat> of_seat) const {
    const auto it = std::ranges::find(mobiles, of_seat, &Mobile::seat);
    return it != mobiles.end() ? &*it : nullptr;
  }
};

struct BotMovePlan {
  bool should_move = false;
  int dir = 1;           // -1: to the left
  double distance = 60;  // pixels
};

// How a bot aimed at somebody. Its next shot at him builds on it.
struct BallisticMemoryEntry {
  Vec target, from, wind;
  double force_error = 0, angle_error = 0;  // off the best shot
  int shots_at_target = 1;                  // in a row
  bool used_last_calibration = false;
};

struct BotShotPlan {
  bool valid = false;  // or there's nothing to fire at
  std::optional<Seat> target;
  WeaponType weapon = WeaponType::SHOT1;
  std::optional<BattleItemId> item;
  double angle = -45, force = 420;            // in the world
  bool faces_right = true;                    // on a slope, a steep shot may leave over its back
  Seconds think_duration = 1;                 // while the cannon turns, for all to see
  std::optional<BallisticMemoryEntry> aimed;  // for the mind to remember
};

// Asked before each flight in the bot's head: whether there's time for it now.
using Pace = std::function<bool()>;
inline const Pace AT_ONCE = [] { return true; };

// A thought under way. The pace decides when it rests, never what it finds. Dropping it ends it.
class BotThinking {
 public:
  virtual ~BotThinking() = default;
  virtual bool go_on(const Pace&) = 0;  // true once the plan is ready
  virtual const BotShotPlan& plan() const = 0;
};

// One bot, for a whole match.
class BotMind {
 public:
  virtual ~BotMind() = default;
  virtual std::optional<BattleItemId> decide_instant_item_before_shot(const BotView&) = 0;
  virtual BotMovePlan decide_tactical_movement(const BotView&, bool clean_line) = 0;
  virtual std::unique_ptr<BotThinking> plan_bot_shot_turn_async(const BotView&) = 0;
  virtual bool still_holds(const BotShotPlan&, const BotView&) const = 0;  // asked before the trigger
  virtual void remember(const BotShotPlan&) = 0;                           // the shot has left
};
using BotMinds = BySeat<std::unique_ptr<BotMind>>;  // by seat; people have none

struct BotSeat {
  Seat seat{0};
  int level = 1;  // its roster's own
};
using MakeBotMinds = std::function<BotMinds(const std::vector<BotSeat>&, int rival_level, uint64_t seed)>;
