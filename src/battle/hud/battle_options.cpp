/*
 * Builds the window of options that opens during a battle: two volumes, the fire mode, haptics and
 * the ways out. Its picture is made from the current state of the services and the fire control,
 * and the sliders write their parts straight back to the sound. Switching the mode and leaving are
 * just signalled, so the owner has to act on them. Giving up needs a first press that arms the
 * button and a second one that leaves.
 */
#include "battle/hud/battle_options.h"

#include "engine/controls.h"
#include "kit/buttons.h"

namespace {

constexpr int FELT_MS = 35;
constexpr Surface ARMED = {0xff6b6b, 0xef1f1f, 0x7f1d1d, 0xfde047, 0x2a0606};

// From a part of 1 to a whole percentage: 0.626 becomes 63, for the label and the sound alike.
constexpr double percent(double part) {
  return std::round(100 * part);
}

}  // namespace

BattleOptions::BattleOptions(const Services& services, const FireControl& fire, Way out)
    : _services(services),
      _fire(fire),
      _out(out),
      _music{"🎵 Música (BGM)", services.sound.get_bgm_volume_percent() / 100},
      _effects{"🔊 Efeitos (SFX)", services.sound.get_sfx_volume_percent() / 100} {}

// Sends both volumes whichever slider moved, so the two sliders can share one callback.
void BattleOptions::set_volumes() {
  _services.sound.set_bgm_volume_percent(percent(_music.part));
  _services.sound.set_sfx_volume_percent(percent(_effects.part));
}

Part BattleOptions::picture() {
  const bool drags = _fire.mode() == FireControl::DRAG, is_felt = _services.game.profile().haptics_enabled;
  const auto mode =
      format_text("🎯 Modo de Disparo: {}", drags ? "DRAG (Arrastar e Soltar)" : "SLICE (Segurar Barra)");
  const auto haptics = format_text("📳 Vibração Tátil: {}", is_felt ? "ATIVADA" : "DESATIVADA");
  return window(
      {.title = "⚙️ OPÇÕES EM BATALHA", .least = {760, 470}},
      part(
          {.lay = COLUMN, .gap = 12},
          volume(_music),
          volume(_effects),
          choice(BLUE, mode, true, [this] { mode_pressed(); }),
          choice(
              GREEN,
              haptics,
              is_felt,
              [this, is_felt] {
                // Sets the opposite of what the button showed when it was built. The short buzz
                // comes after switching on, since it wouldn't be felt before; switching off stays
                // still.
                _services.game.set_haptics_enabled(!is_felt);
                if (!is_felt) _services.sound.trigger_haptic(FELT_MS);
              }),
          part({.share = 1}),
          ways_out()));
}

// Takes the member by reference because the slider keeps a pointer to its part. A copy would be
// gone while the slider still writes to it.
Part BattleOptions::volume(Volume& volume) {
  return part(
      {.least = {0, 48}, .lay = ROW, .gap = 12},
      part(caption_from_left(volume.name, 18), {.least = {200, 0}}),
      slider(&volume.part, {.share = 1}, [this] { set_volumes(); }),
      part(caption(format_text("{}%", percent(volume.part)), 18, 0xfde047), {.least = {64, 0}}));
}

Part BattleOptions::ways_out() {
  const bool is_lesson = _out == END_LESSON;
  const char* const cost =
      is_lesson ? "Saia do tutorial sem penalidades."
                : "Abandonar antes do fim aplica penalidade disciplinar (-15🏆 -100 XP -100🪙).";
  const char* const words = is_lesson   ? "🚪 SAIR DO TUTORIAL"
                            : _is_armed ? "⚠️ CONFIRMAR ABANDONO (-15🏆 -100 XP -100🪙)"
                                        : "🏳️ ABANDONAR PARTIDA (-15🏆 -100 XP -100🪙)";
  return part(
      {.lay = COLUMN, .gap = 10},
      caption(cost, 15, 0xcbd5e1),
      part(
          {},
          who(_is_armed),  // a new key, which a hasty second tap doesn't press
          button(
              is_lesson   ? BLUE
              : _is_armed ? ARMED
                          : RED,
              words,
              [this, is_lesson] {
                // exchange() arms the button and returns what it was before: the first press gets
                // false and stays, the second gets true and leaves. A lesson leaves at once and is
                // never armed. No penalty is applied here.
                if (is_lesson || std::exchange(_is_armed, true)) left();
              })),
      back_button("▶️ VOLTAR AO JOGO", [this] { closed(); }, GREEN));
}
