#include "battle/rules/combatant_state.h"

const char* name_of(Team team) {
  return team == Team::A ? "Aliados" : "Inimigos";
}
const char* name_of(EliminationReason why) {
  constexpr const char* NAMES[] = {"vida_zero", "queda_abismo", "desconectado", "abandonou", "score_zerado"};
  return NAMES[size_t(why)];
}
