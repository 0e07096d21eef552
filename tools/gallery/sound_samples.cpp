/*
 * Registers a board on which sounds, music and volumes can be tried by hand. It owns a GlobalGame
 * and a SoundManager, and its picture builds three panels of keys above two volume controls. A key
 * holds a plain function that gets the manager when pressed. The volume controls read the
 * manager's percentage while the picture is built and write a new one back through a setter.
 */
#include "gallery.h"
#include "kit/buttons.h"
#include "sound/sound_manager.h"

// Every effect, cue and piece of music at a press.
namespace {

// Builds only the game state and the sound manager, without a whole Orvalis, as these are all that
// the keys and volumes use.
class SoundBoard : public Widget {
 public:
  explicit SoundBoard(App app)
      : _game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}),
        _sound(app, *_game) {}

 private:
  using Press = void (*)(SoundManager&);
  // A label with its action. Press is a plain function pointer, so the lambdas in the tables must
  // capture nothing; they get the manager as their argument instead.
  struct Key {
    const char* name;
    Press press;
  };

  // Makes one titled panel with its keys in two columns, filled in the order of the list. Twelve
  // keys make six rows, and the sixteen of the music make eight.
  Part keys(const char* title, const Surface& surface, double width, std::vector<Key> keys) {
    return part(
        Panel{},
        {.least = {width, 0}, .lay = COLUMN, .inside = {7, 7, 7, 12}},
        part({.least = {0, 44}}, caption(title, 22)),
        part(
            {.lay = GRID, .columns = 2, .gap = 8, .inside = {10, 12, 10, 4}}, each(keys, [&](const Key& key) {
              // The handler copies the function pointer because the list of keys ends with this
              // call, while the button may be pressed much later. It reaches the manager through
              // this, so the board must outlive its picture.
              return button(surface, key.name, [this, press = key.press] { press(*_sound); });
            })));
  }

  // Both buttons keep the percentage from the time the picture was built: at 50 they set 45 and
  // 55. A further step therefore needs a newly built picture. Nothing is clamped here, so at 100
  // the plus button hands 105 to the setter. The setter is copied into each handler, since the
  // parameter is gone by the time of a press.
  Part volume(const char* name, double percent, std::function<void(double)> set) {
    return part(
        Plate{},
        {.least = {0, 60}, .share = 1, .lay = ROW, .gap = 8, .inside = {8, 6, 8, 6}},
        button(BLUE, "–", [=] { set(percent - 5); }),
        part(caption(format_text("{} {:.0f} %", name, percent), 18), {.share = 1}),
        button(BLUE, "+", [=] { set(percent + 5); }));
  }

  // The row of panels takes the share of height that the volume controls leave. Three panels of
  // 400, two gaps of 12 and the margins of 14 need a width of 1252. The volumes are read from the
  // manager on each build instead of being kept in the board, so the figures shown cannot drift
  // from its own.
  Part picture() override {
    return part(
        Box{.fill = {0x0f5ac8, 0xa8e6ff}},
        {.lay = COLUMN, .gap = 10, .inside = 14},
        part(
            {.lay = ROW, .gap = 12, .share = 1, .pack = CENTRE},
            keys(
                "EFEITOS",
                FIRE,
                400,
                {{"TIRO", [](SoundManager& it) { it.play_shoot(); }},
                 {"EXPLOSÃO", [](SoundManager& it) { it.play_explosion(); }},
                 {"SATÉLITE", [](SoundManager& it) { it.play_thor(); }},
                 {"QUEDA", [](SoundManager& it) { it.play_bungee(); }},
                 {"TELEPORTE", [](SoundManager& it) { it.play_teleport(); }},
                 {"CURA", [](SoundManager& it) { it.play_heal(); }},
                 {"ALMA", [](SoundManager& it) { it.play_pilot_death(); }},
                 {"VITÓRIA", [](SoundManager& it) { it.play_victory(); }},
                 {"LOCUTOR 1", [](SoundManager& it) { it.play_kill_announcer(1); }},
                 {"LOCUTOR 2", [](SoundManager& it) { it.play_kill_announcer(2); }},
                 {"LOCUTOR 3", [](SoundManager& it) { it.play_kill_announcer(3); }},
                 {"LOCUTOR 4", [](SoundManager& it) { it.play_kill_announcer(4); }}}),
            keys(
                "AVISOS",
                GREEN,
                400,
                {{"CLIQUE", [](SoundManager& it) { it.play_click(); }},
                 {"TIQUE", [](SoundManager& it) { it.play_tick(); }},
                 {"COMPRA", [](SoundManager& it) { it.play_sfx("purchase"); }},
                 {"ERRO", [](SoundManager& it) { it.play_sfx("error"); }},
                 {"TURNO", [](SoundManager& it) { it.play_turn_start(); }},
                 {"ÓRBITA", [](SoundManager& it) { it.play_thor_reposition(); }},
                 {"‹ VENTO", [](SoundManager& it) { it.play_wind_change(-0.85); }},
                 {"VENTO ›", [](SoundManager& it) { it.play_wind_change(0.85); }},
                 {"VENTO SOLAR", [](SoundManager& it) { it.play_weather_special_sfx("solar_wind"); }},
                 {"ESPELHO", [](SoundManager& it) { it.play_weather_special_sfx("mirror"); }},
                 {"MORTE 2X", [](SoundManager& it) { it.play_weather_special_sfx("double_death"); }},
                 {"VIBRAR", [](SoundManager& it) { it.trigger_haptic(); }}}),
            keys(
                "MÚSICA",
                BLUE,
                400,
                {{"MENU", [](SoundManager& it) { it.play_menu_bgm("main_menu"); }},
                 {"SALA", [](SoundManager& it) { it.play_menu_bgm("lobby"); }},
                 {"LOJA", [](SoundManager& it) { it.play_menu_bgm("avatar_shop"); }},
                 {"VENCEU", [](SoundManager& it) { it.play_menu_bgm("victory"); }},
                 {"MAPA 1", [](SoundManager& it) { it.play_map_bgm("mapa_01"); }},
                 {"MAPA 2", [](SoundManager& it) { it.play_map_bgm("mapa_02"); }},
                 {"MAPA 3", [](SoundManager& it) { it.play_map_bgm("mapa_03"); }},
                 {"MAPA 4", [](SoundManager& it) { it.play_map_bgm("mapa_04"); }},
                 {"MAPA 5", [](SoundManager& it) { it.play_map_bgm("mapa_05"); }},
                 {"MAPA 6", [](SoundManager& it) { it.play_map_bgm("mapa_06"); }},
                 {"MAPA 7", [](SoundManager& it) { it.play_map_bgm("mapa_07"); }},
                 {"MAPA 8", [](SoundManager& it) { it.play_map_bgm("mapa_08"); }},
                 {"MAPA 9", [](SoundManager& it) { it.play_map_bgm("mapa_09"); }},
                 {"MAPA 10", [](SoundManager& it) { it.play_map_bgm("mapa_10"); }},
                 {"SEM FAIXA", [](SoundManager& it) { it.play_map_bgm("mapa"); }},
                 {"PARAR", [](SoundManager& it) { it.stop_bgm(); }}})),
        part(
            {.lay = ROW, .gap = 12},
            volume(
                "EFEITOS",
                _sound->get_sfx_volume_percent(),
                [this](double to) { _sound->set_sfx_volume_percent(to); }),
            volume("MÚSICA", _sound->get_bgm_volume_percent(), [this](double to) {
              // Changes the music only; the effects have their own control and setter, so the two
              // can be balanced against each other.
              _sound->set_bgm_volume_percent(to);
            })));
  }

  // Must stay declared before _sound: the manager is constructed from *_game, and the reverse
  // order of destruction lets it go first.
  Own<GlobalGame> _game;
  Own<SoundManager> _sound;
};

// The closure shares ownership of the board, so the manager and the handlers' this pointer stay
// valid as long as the closure is kept. No time is advanced and nothing is tapped here, so the
// board itself starts no sound before a key is pressed.
const Sample SOUND("sound", [](App app) {
  const auto board = std::make_shared<Own<SoundBoard>>(app);
  return [board] { return Part(*board); };
});

}  // namespace
