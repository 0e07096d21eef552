#include "battle/rules/combatant_state.h"

const char* name_of(Team team) {
  return team == Team::A ? "Aliados" : "Inimigos";
}
