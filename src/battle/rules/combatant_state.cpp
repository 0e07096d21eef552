#include "battle/rules/combatant_state.h"

const char* name_of(Team team) {
  return team == Team::A ? "Aliados" : "Inimigos";
}
const char* winner_text(std::optional<Team> winner) {
  return winner ? name_of(*winner) : "Nenhum";
}
