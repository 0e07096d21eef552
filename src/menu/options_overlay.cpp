/*
 * Draws the options over the menu and passes each change on at once to the sound, the game or the
 * device. Only the two volumes have a copy here, from 0 to 1, because the sliders write into them;
 * set_music() and set_effects() round that copy and hand it to the sound in percent. The legal
 * text and the deletion of the account open as windows over this one. What concerns the menu, such
 * as the lesson, another account or a deleted one, goes out as a signal for the opener to act on.
 */
#include "menu/options_overlay.h"

#include "catalogue/ranks.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "menu/account_names.h"

namespace {

// The usual levels are what sound returns to after silence. Up to SILENT, a volume counts as
// muted.
constexpr double USUAL_MUSIC = 85, USUAL_EFFECTS = 90, SILENT = 1;  // percent
constexpr int TEST_VIBRATION = 40;                                  // ms, when vibration was switched on

const Picture HANGAR = {"src/assets/ui/options_hd/icon_btn_house.png"};

Part column(const char* title, Part content) {
  return part({.share = 1}, titled(title, std::move(content)));
}

// The slider keeps the pointer and writes through it, so the field must outlive the picture: pass
// a member, not a local. moved then carries the new value on to where it takes effect. The caption
// rounds, so 0.85 reads 85%.
Part volume(const char* name, double* field, Bar look, std::function<void()> moved) {
  const int percent = int(std::lround(*field * 100));
  return part(
      {.lay = COLUMN, .gap = 2},
      part(
          {.lay = ROW},
          part(caption_from_left(name, 16), {.share = 1}),
          caption(format_text("{}%", percent), 18, 0xfde047)),
      slider(field, {.least = {0, 48}}, std::move(moved), look));
}

// "ATIVADO" or not, and green if it is.
Part toggle(const char* name, bool is_on, Reaction<> tapped) {
  return choice(GREEN, std::string(name) + (is_on ? ": ATIVADO" : ": DESATIVADO"), is_on, tapped);
}

Part fair_play() {
  constexpr const char* TEXT =
      "Proteção ativa em tempo real contra AimBot, automação de mira e modificação de pacotes. Partidas "
      "monitoradas para garantir 100% Fair Play.";
  // The text may take up to four lines beside the shield, and yields when there isn't room enough
  // for its full size.
  Text text = yielding(caption_from_left(TEXT, 15, 0xc7e6ff));
  text.lines = 4;
  return part(
      Plate{.rim = 0xffc94a, .body = 0x10265a, .border = 0x3a6cc0},
      {.share = 1, .lay = ROW, .gap = 14, .inside = {14, 6, 14, 8}},
      part(FAIR_PLAY, {.least = 84, .down = CENTRE}),
      part(
          {.share = 1, .lay = COLUMN, .gap = 2, .pack = CENTRE},
          caption_from_left("ESCUDO ANTI-CHEAT ATIVO", 18, 0xfde047),
          part(std::move(text), {.least = {0, 54}})));
}

}  // namespace

// The sound counts in percent and the fields from 0 to 1, so 85 becomes 0.85. They are read only
// here: a volume changed elsewhere while the window is open wouldn't move the sliders.
OptionsOverlay::OptionsOverlay(const OnlineServices& services)
    : _services(services),
      _music(services.sound.get_bgm_volume_percent() / 100),
      _effects(services.sound.get_sfx_volume_percent() / 100) {}

// Static, so that the menu can add these to its own list before the options are opened.
std::vector<std::string> OptionsOverlay::pictures() {
  return {HANGAR.path, FAIR_PLAY.path};
}

// What the player does

void OptionsOverlay::set_music(double percent) {
  // Both sides get the same whole percent: 73.4 is kept as 0.73 and sent as 73. Otherwise the
  // slider would stand at a value slightly different from the one that sounds.
  _music = std::round(percent) / 100;
  _services.sound.set_bgm_volume_percent(std::round(percent));
}

void OptionsOverlay::set_effects(double percent) {
  // Rounded in the same way as the music, and kept apart from it, so that each slider moves alone.
  _effects = std::round(percent) / 100;
  _services.sound.set_sfx_volume_percent(std::round(percent));
}

void OptionsOverlay::mute_or_restore() {
  // The louder of the two decides. With music at 0 and effects at 30, the maximum is 30, so a tap
  // mutes both. Only when both are at 1 or less does it restore.
  const bool is_muted = std::max(_music, _effects) * 100 <= SILENT;
  // Restoring brings back the usual 85 and 90, not the levels from before the silence, which
  // aren't kept anywhere.
  set_music(is_muted ? USUAL_MUSIC : 0);
  set_effects(is_muted ? USUAL_EFFECTS : 0);
}

// The map is the one that belongs to the selected character, so the music changes with the choice
// in the garage and not with the next match.
void OptionsOverlay::play_map_music() {
  _services.sound.play_map_bgm(_services.game.profile().selected_character->exclusive_map);
}

void OptionsOverlay::turn_haptics() {
  // The setting is changed before the trial, so that the vibration already runs under the new one.
  // Switching off gives no trial.
  const bool is_on = !_services.game.profile().haptics_enabled;
  _services.game.set_haptics_enabled(is_on);
  if (is_on) _services.sound.trigger_haptic(TEST_VIBRATION);
}

// The window's signal is passed on as this overlay's own signal of the same name, with the words
// for the player. The opener then closes the options and shows them at the sign-in.
void OptionsOverlay::delete_account() {
  listen(open(_deletion, _services).deleted, [this](const std::string& text) { deleted(text); });
}

// What he sees

Part OptionsOverlay::picture() {
  // Both windows have to be listed here to be seen. They are empty until something opens them.
  return covered(
      full_screen(part(
          {.lay = COLUMN, .gap = 8},
          header(),
          part({.share = 1, .lay = ROW, .gap = 20}, sound_column(), account_column()))),
      _legal_document,
      _deletion);
}

Part OptionsOverlay::header() {
  return part(
      {.least = {0, 64}, .lay = ROW, .gap = 12},
      part(
          Slab{.surface = BLUE, .precious = true},
          {.least = {0, 60}, .down = CENTRE, .lay = ROW, .gap = 12, .inside = {16, 4, 20, 8}},
          part(Icon{Icon::GEAR}, {.least = 40}),
          caption("OPÇÕES & CONTA", 23)),
      part({.share = 1}),
      part({.least = {258, 0}, .down = CENTRE}, back_button("VOLTAR AO MENU", [this] { closed(); })));
}

Part OptionsOverlay::sound_column() {
  // The key that mutes shows the level of the music alone. With music at 0 and effects at 90 it
  // reads 0%, yet a tap still mutes.
  const int music = int(std::lround(_music * 100));
  return column(
      "CONTROLE DE ÁUDIO",
      part(
          {.lay = COLUMN, .gap = 14, .pack = CENTRE},
          volume(
              "Volume da Música (BGM):",
              &_music,
              {.fill = {0xfde047, 0xeab308}, .track = 0x07122b, .corner = 6},
              [this] { set_music(_music * 100); }),
          volume(
              "Volume dos Efeitos Sonoros (SFX):",
              &_effects,
              {.fill = {0x8be0ff, 0x1f78ee}, .track = 0x07122b, .corner = 6},
              [this] { set_effects(_effects * 100); }),
          part(
              {.lay = ROW, .gap = 12},
              part(
                  {.share = 1},
                  button(BLUE, {Icon::NOTE, "Ouvir Música do Mapa"}, [this] { play_map_music(); })),
              part(
                  {.share = 1},
                  button(
                      BLUE,
                      Words{HANGAR, "Música do Hangar"},
                      [this] { _services.sound.play_menu_bgm("main_menu"); }))),
          button(
              BLUE,
              Words{Icon::SPEAKER, format_text("Silenciar / Restaurar Áudio ({}%)", music)},
              [this] { mute_or_restore(); }),
          lesson_key()));
}

Part OptionsOverlay::lesson_key() {
  // Changes only the sign and the words. Either way the key just raises wants_lesson, and the menu
  // decides whether the lesson may begin.
  const bool is_done = _services.game.profile().tutorial_completed;
  return button(
      GOLD,
      Words{
          is_done ? Icon::AGAIN : Icon::PLAY,
          is_done ? "REFAZER TUTORIAL (COMO JOGAR)" : "INICIAR TUTORIAL (COMO JOGAR)",
          "Treino guiado 60s • Sem alterar troféus"},
      [this] { wants_lesson(); });
}

Part OptionsOverlay::account_column() {
  return column("CONTA & SISTEMA", part({.lay = COLUMN, .gap = 7}, holder(), fair_play(), system_keys()));
}

Part OptionsOverlay::holder() {
  const auto row = [](Icon::Kind sign, const char* name, const std::string& value) {
    return part(
        {.lay = ROW, .gap = 8},
        part(Icon{sign}, {.least = 20, .down = CENTRE}),
        caption_from_left(name, 15, 0xbae6fd),
        part(yielding(caption_from_left(value, 16)), {.share = 1}));
  };
  // Both names can be empty. YOU then stands in for the nickname, and "nenhum" for the address, so
  // that no row is left without a value.
  const AccountNames names = names_of(_services.account);
  return part(
      Slot{},
      {.lay = COLUMN, .gap = 4, .inside = {12, 7, 12, 8}},
      row(Icon::CROWN,
          "Jogador:",
          format_text(
              "{} (Nível {}/{})",
              names.nickname.empty() ? YOU : names.nickname,
              _services.game.player_level(),
              int(Ranks::MAX_LEVEL))),
      row(Icon::MAIL, "E-mail Vinculado:", names.email.empty() ? "nenhum" : names.email));
}

Part OptionsOverlay::system_keys() {
  GlobalGame& game = _services.game;
  // The key holds the value it was drawn with and sets the opposite. The one for vibration reads
  // the setting when tapped instead, as turn_haptics() also has to know whether to give a trial.
  const bool saves_battery = game.profile().battery_saver_mode;
  // Apps on iOS aren't meant to close themselves, so there the key to leave is replaced by an
  // empty part and the red one has the row to itself.
  const bool may_leave = _services.device.system_name() != "iOS";
  return part(
      {.lay = COLUMN, .gap = 8},
      toggle(
          "🔋 ECONOMIA DE BATERIA",
          saves_battery,
          [&game, saves_battery] { game.set_battery_saver_mode(!saves_battery); }),
      toggle("📳 VIBRAÇÃO TÁTIL (HAPTICS)", game.profile().haptics_enabled, [this] { turn_haptics(); }),
      button(BLUE, Words{Icon::USERS, "MINHA CONTA / TROCAR DE CONTA"}, [this] { wants_account(); }),
      legal_links(
          [this](LegalText::Kind kind) { open(_legal_document, _services, kind, LegalText::OPTIONS); }),
      part(
          {.lay = ROW, .gap = 12},
          part({.share = 1.3}, button(RED, {Icon::BIN, "EXCLUIR MINHA CONTA"}, [this] { delete_account(); })),
          may_leave ? part(
                          {.share = 1},
                          button(BLUE, {Icon::DOOR, "SAIR DO JOGO"}, [this] { _services.device.close(); }))
                    : Part()));
}
