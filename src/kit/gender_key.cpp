/*
 * Builds a key in the colour and sign of the equipped avatar's gender, which sets the other gender
 * when tapped.
 */
#include "kit/gender_key.h"

#include "kit/buttons.h"

Part gender_key(GlobalGame& game) {
  const bool is_woman = game.get_equipped_avatar().gender == Gender::FEMALE;
  return part(
      {},
      tip("Alternar Piloto Masculino / Feminino"),
      icon_button(is_woman ? PINK : BLUE, is_woman ? Icon::FEMALE : Icon::MALE, [&game, is_woman] {
        game.set_avatar_gender(is_woman ? Gender::MALE : Gender::FEMALE);
      }));
}
