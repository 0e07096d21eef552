#pragma once

#include "vehicles/rules/vehicle_base.h"

// Why a player is out of the match.
enum class EliminationReason : uint8_t {
  VIDA_ZERO,
  QUEDA_ABISMO,
  DESCONECTADO,
  ABANDONOU,
  SCORE_ZERADO,  // another player of the team has lost its last life
};
inline bool has_left(EliminationReason why) {
  return why == EliminationReason::DESCONECTADO || why == EliminationReason::ABANDONOU;
}

const char* name_of(Team);               // "Aliados"
const char* name_of(EliminationReason);  // "vida_zero"
inline constexpr const char* NEITHER_TEAM = "Nenhum";

// Who plays a seat, as this device sees it.
struct SeatPlan {
  bool plays = false;
  int number = 1;           // as players read it: 3P
  std::string name, label;  // "Malu_Tornado", and "3P • Malu_Tornado" on the boards
  bool is_bot = true;
  bool is_local_human = false;   // this device's player
  bool is_remote_human = false;  // another device's
  int level = 1;                 // at the start: a bot may play at another one later

  bool is_steered_here() const { return !is_bot && !is_remote_human; }
};

// A name for the battle's banners: only letters and signs that their typeface has. Players choose their names
// freely, so the given one may be anything, and of any length.
std::string sanitize_combat_name(const std::string& name, const char* otherwise = "Piloto");

// What a match knows of one seat, whichever mobile is there. The plan never changes. Each group of fields is
// kept by the classes named above it, and overwritten by results from other devices.
struct CombatantState : SeatPlan {
  // GameManager's.
  int order_priority = 0;
  int turns = 0;                           // so far, with the current one
  std::optional<EliminationReason> ended;  // nothing: still in the match

  // Arsenal's and ShotFlow's.
  BattleDeck deck;                         // without the items that are used up
  std::optional<BattleItemId> armed_item;  // for the next shot
  int ss_cooldown = 0;                     // own turns until the special shot is ready

  // Ledger's.
  double damage_dealt = 0;  // to opponents
  int kills = 0;
  std::optional<Seat> last_crater_attacker;  // whose shot last dug beside the mobile
  int last_life_lost = 0;                    // for which a kill is credited, by VehicleBase::life()
  struct Blow {
    int life = 0;
    std::optional<Seat> by;
  } last_blow;  // that took the last health

  bool is_in_play() const { return plays && !ended; }
};
using Combatants = BySeat<CombatantState>;
