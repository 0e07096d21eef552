#include "battle/rules/combatant_state.h"

const char* name_of(Team team) {
  return team == Team::A ? "Aliados" : "Inimigos";
}
const char* name_of(EliminationReason why) {
  using enum EliminationReason;
  switch (why) {  // the compiler misses a new one here
    case VIDA_ZERO:
      return "vida_zero";
    case QUEDA_ABISMO:
      return "queda_abismo";
    case DESCONECTADO:
      return "desconectado";
    case ABANDONOU:
      return "abandonou";
    case SCORE_ZERADO:
      return "score_zerado";
  }
}
