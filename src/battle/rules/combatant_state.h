#pragma once

#include "vehicles/rules/vehicle_base.h"

// How somebody's part in the match ended.
enum class EliminationReason : uint8_t {
  VIDA_ZERO,
  QUEDA_ABISMO,
  DESCONECTADO,
  ABANDONOU,
  SCORE_ZERADO,  // his team's last life was another's
};
inline bool has_left(EliminationReason why) {
  return why == EliminationReason::DESCONECTADO || why == EliminationReason::ABANDONOU;
}

const char* name_of(Team);               // "Aliados"
const char* name_of(EliminationReason);  // "vida_zero"
inline constexpr const char* NEITHER_TEAM = "Nenhum";

// Who somebody in the match is, for everybody who looks at it from here.
struct SeatPlan {
  bool plays = false;
  int number = 1;           // as players read it: 3P
  std::string name, label;  // "Malu_Tornado", and "3P • Malu_Tornado" on the boards
  bool is_bot = true;
  bool is_local_human = false;   // this device's player
  bool is_remote_human = false;  // he sits at another one
  int level = 1;                 // a bot's: at which it began

  bool is_steered_here() const { return !is_bot && !is_remote_human; }
};

// His name in what a battle shouts: only letters and signs that its typeface has. Strangers chose it, so it
// may be anything, and of any length.
std::string sanitize_combat_name(const std::string& name, const char* otherwise = "Piloto");

// What a match knows of one seat, whatever becomes of the mobile there. The plan is made once, and each other
// part has one writer.
struct CombatantState : SeatPlan {
  // GameManager's.
  int order_priority = 0;
  int turns = 0;                           // that he has had, with the one that he has
  std::optional<EliminationReason> ended;  // nothing: he's still in the match

  // Arsenal's.
  BattleDeck deck;                         // as far as it's left
  std::optional<BattleItemId> armed_item;  // for his next shot
  int ss_cooldown = 0;                     // own turns until the special shot is ready

  // Ledger's.
  double damage_dealt = 0;  // to opponents
  int kills = 0;
  std::optional<Seat> last_crater_attacker;  // who last dug beside him
  int last_life_lost = 0;                    // for which somebody got the kill
  struct Blow {
    int life = 0;
    std::optional<Seat> by;
  } last_blow;  // that left him without health

  bool is_in_play() const { return plays && !ended; }
};
using Combatants = BySeat<CombatantState>;
