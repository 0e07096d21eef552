/*
 * Draws the PIN prompt; finishing the field and the green button both send the typed text through
 * answered, and closing the prompt after that is left to whoever listens.
 */
#include "menu/room_pin_prompt.h"

#include "kit/buttons.h"

Part RoomPinPrompt::picture() {
  return window(
      {.title = _room + " — DIGITE O PIN", .least = {480, 236}},
      part(
          {.lay = COLUMN, .gap = 14},
          caption("Informe a senha PIN para entrar nesta sala privada:", 15, 0xc7e6ff),
          input(&_pin, {.size = 20}, "Digite o PIN de 4 dígitos", {.least = {0, 48}}, [this] { answer(); }),
          part(
              {.lay = ROW, .gap = 12},
              part({.share = 1}, back_button({Icon::CROSS, "CANCELAR"}, [this] { closed(); })),
              part({.share = 1}, button(GREEN, {Icon::CHECK, "ENTRAR"}, [this] { answer(); })))));
}
