/*
 * Shows the controls by playing a real battle up to a chosen moment. A sample describes that
 * moment with a few values; one widget builds the battle from them, waits for the opening, and
 * then plays the preparation, keys, touches and taps through the match and the stage. Input goes
 * through the stage as a player's would, so the picture depends on timing: each key and each tap
 * adds a pause before the sample is drawn. Two samples lay further widgets over such a battle.
 */
#include "app/orvalis.h"
#include "battle/battle_screen.h"
#include "gallery.h"

// The battle's controls in real battles, in all their states. In the gallery you can play on from there.
namespace {

constexpr Seat OWN{0};
constexpr Seconds OPENS = 1.7;  // until then the match calls its players

// The defaults describe a plain duel, so a sample names only what differs. Initialisers such as
// {.keys = ..., .held = ...} must follow the order of these fields.
struct Moment {
  MobileId mobile = "toy_soldier";
  MatchRuleMode mode = MatchRuleMode::SCORE;
  int team_size = 1;
  const char* map = "mapa_02";
  // What happens once the player's first turn has begun, in this order:
  std::function<void(Match&)> prepare = nullptr;
  std::vector<Key> keys = {};    // pressed and released
  std::optional<Key> held = {};  // pressed, and not released
  std::function<void(Stage&)> touches = nullptr;
  std::vector<const char*> taps = {};  // on controls with these texts

  std::string rival = {};  // the first rival's name, if not drawn
};

class Battle : public Widget {
 public:
  // Seats are changed before they are copied into the next match and given to the screen, so both
  // start from the same line-up.
  Battle(App app, Moment moment) : _stage(app.stage), _moment(std::move(moment)), _orvalis(app) {
    MatchSetup setup = draw_match_setup(_moment.map, _moment.mode, _moment.team_size, 3);
    RosterEntry& own = setup.seats[OWN];
    setup.local_seat = OWN;
    own.is_bot = false;
    // An empty name keeps the drawn one.
    if (!_moment.rival.empty()) setup.seats[Seat{4}].display_name = _moment.rival;
    own.character_id = _moment.mobile;
    NextMatch& match = _orvalis->services().game.next_match;
    match.seats = setup.seats;
    match.match_team_size = setup.team_size;
    MapLoader maps(app.resources);
    _screen.make(_orvalis->services(), setup, *maps.load_map(_moment.map));
  }
  Services services() const { return _orvalis->services(); }
  const FireControl& fire() const { return _screen.get()->hud().fire(); }

 private:
  void entered() override { play(); }
  // Runs in steps across frames. With two keys, they fall at 1.8 and 1.9 seconds, and a held key
  // goes down right after the second. With three taps and no keys, these fall at 1.9, 2.1 and 2.3.
  Task play() {
    co_await seconds(OPENS);
    Match& match = _screen.get()->match();
    if (_moment.prepare) _moment.prepare(match);
    for (const Key key : _moment.keys) {
      co_await seconds(0.1);
      // Down and up in the same step, so a key in this list is a short tap; holding needs the
      // separate field.
      _stage.press(key), _stage.release(key);
    }
    if (_moment.held) _stage.press(*_moment.held);
    if (_moment.touches) _moment.touches(_stage);
    // Controls are found by their text, so a label changed in the game has to be changed in the
    // samples too. The pause before each tap lets frames pass, so that it can reach what the tap
    // before it opened.
    for (const char* text : _moment.taps) {
      co_await seconds(0.2);
      _stage.press(text), _stage.release();
    }
  }
  Part picture() override { return part({}, _screen); }

  Stage& _stage;
  const Moment _moment;
  // The screen below is built from its services, so it is declared later and destroyed earlier.
  const Own<Orvalis> _orvalis;
  Maybe<BattleScreen> _screen;
};

// Keeps a copy of the moment, since the samples pass temporaries and the battle is built only on
// opening.
auto battle(const Moment& moment) {
  return [moment](App app) {
    const auto made = std::make_shared<Own<Battle>>(app, moment);
    return [made] { return Part(*made); };
  };
}

auto weather(WeatherPhase phase) {
  return [phase](Match& match) { match.overrule().weather.set_phase(int(phase)); };
}

const Sample DUEL("hud_duel", battle({}), 3);
// The key goes down at 1.7 and stays down, so the picture is taken 1.2 seconds into the hold.
const Sample CHARGES("hud_charges", battle({.team_size = 4, .held = KEY_SPACE}), 2.9);
// With two players a team, seats 1, 4 and 5 are everyone but the player, and all three get the
// same delay. The first touch is released at once; finger 1 stays down after its drag, so the
// picture shows a drag under way.
const Sample DRAGS(
    "hud_drags",
    battle(
        {.team_size = 2,
         .map = "mapa_06",
         .prepare =
             [](Match& match) {
               match.overrule().combatant(OWN).ss_cooldown = 0;
               for (const Seat seat : {Seat{1}, Seat{4}, Seat{5}})
                 match.overrule().mobile(seat)->set_delay_authoritative(600);
             },
         .keys = {KEY_F1},
         .touches =
             [](Stage& stage) {
               stage.press("SLICE"), stage.release();
               stage.press("DISPARAR", 1), stage.drag({-190, 0}, 1);
             }}),
    3);
// The arrow is tapped at 1.9 and then held, which leaves about 1.1 seconds of turning before the
// picture.
const Sample BELOW(
    "hud_below_ground",
    battle({.mobile = "toy_engineer", .map = "mapa_05", .keys = {KEY_2, KEY_DOWN}, .held = KEY_DOWN}),
    3);
const Sample UNSTABLE(
    "hud_unstable_shot",
    battle({.mobile = "shadow_hunter", .map = "mapa_03", .keys = {KEY_2, KEY_UP}, .held = KEY_UP}),
    3);
// The pointer rests on one spot for 1.7 seconds before the picture. The spot is a fixed position,
// so it depends on where the controls lie.
const Sample TIP("hud_tip", battle({.touches = [](Stage& stage) { stage.point({650, 640}); }}), 3.4);
const Sample ABOVE(
    "hud_above_ground",
    battle({.mobile = "plant_biologist", .map = "mapa_03", .keys = {KEY_1}, .held = KEY_UP}),
    2.4);
// The cooldown is cleared before key 3 is pressed, because preparation comes before the keys.
const Sample SPECIAL(
    "hud_special_loaded",
    battle(
        {.prepare = [](Match& match) { match.overrule().combatant(OWN).ss_cooldown = 0; }, .keys = {KEY_3}}),
    3);
const Sample TAG(
    "hud_tag",
    battle({.mode = MatchRuleMode::TAG, .team_size = 2, .map = "mapa_04", .keys = {KEY_F3, KEY_F1}}),
    3);
// Swaps through the match itself, where the sample before it uses keys.
const Sample SWAPPED(
    "hud_tag_swapped",
    battle(
        {.mode = MatchRuleMode::TAG,
         .team_size = 2,
         .map = "mapa_04",
         .prepare = [](Match& match) { match.swap_tag(OWN); }}),
    2.4);
const Sample WHOLE_ISLAND("hud_whole_island", battle({.team_size = 4, .taps = {"ÂNGULO"}}), 3);
const Sample FOG("hud_fog", battle({.prepare = weather(WeatherPhase::DARK_FOG)}), 3);
const Sample MIRROR("hud_mirror", battle({.prepare = weather(WeatherPhase::MIRROR)}), 2.6);
const Sample SOLAR("hud_solar_wind", battle({.prepare = weather(WeatherPhase::SOLAR_WIND)}), 5);
const Sample SOLO("hud_solo", battle({.mode = MatchRuleMode::SOLO, .team_size = 3}), 3);
// Three hits in one step, with no frame between them, ending with one of 5000.
const Sample PRAISE(
    "hud_praise",
    battle(
        {.team_size = 4,
         .prepare =
             [](Match& match) {
               for (const double damage : {200, 90, 5000})
                 match.overrule().mobile(Seat{4})->take_damage(damage, DamageType::EXPLOSION, OWN);
             }}),
    2.6);
const Sample CHAT("battle_chat", battle({.team_size = 4, .taps = {"Chat", "🔥 Bom", "🛡️ Ajuda"}}), 5.6);
const Sample CHAT_PHRASES("battle_chat_phrases", battle({.team_size = 2, .taps = {"Chat", "💬 Frases"}}), 3);
const Sample CHAT_MINIMIZED("battle_chat_minimized", battle({.taps = {"Chat", "—"}}), 3);
// Up at 1.8, space at 1.9 and released at once, so the picture comes 0.4 seconds after a short
// press.
const Sample HAS_FIRED("hud_has_fired", battle({.keys = {KEY_UP, KEY_SPACE}}), 2.3);
// The turn is given away before key 3 is pressed. The rival's name holds braces, which format_text
// fills in, and a line break, so a name taken for a pattern or spread over two lines would show.
const Sample RIVALS_TURN(
    "hud_rivals_turn",
    battle(
        {.prepare = [](Match& match) { match.overrule().rules.apply_authoritative_remote_turn(Seat{4}); },
         .keys = {KEY_3},
         .rival = "Zé {} o\nInfinito da Vila do Vento que Não Acaba Mais"}),
    2.6);
const Sample OPTIONS(
    "battle_options", battle({.touches = [](Stage& stage) { stage.press("Menu"), stage.release(); }}), 2.6);
// The button is tapped once only, at 2.1 seconds, half a second before the picture. Its label
// holds the amounts, so new amounts need a new text here.
const Sample OPTIONS_ARMED(
    "battle_options_armed", battle({.taps = {"Menu", "🏳️ ABANDONAR PARTIDA (-15🏆 -100 XP -100🪙)"}}), 3);
// The options are built from the services and the fire control of the battle below. The inner
// function holds both pointers, so that battle stays alive under them.
const Sample OPTIONS_IN_LESSON(
    "battle_options_in_lesson",
    [](App app) {
      const auto below = std::make_shared<Own<Battle>>(app, Moment());
      const auto options = std::make_shared<Own<BattleOptions>>(
          (*below)->services(), (*below)->fire(), BattleOptions::END_LESSON);
      return [below, options] { return part({}, *below, part({.layer = 100}, *options)); };
    },
    2.6);

// All banners about lost connections at once. A real match shows one at a time.
const Sample RECONNECT_BANNERS(
    "reconnect_banners",
    [](App app) {
      const auto below = std::make_shared<Own<Battle>>(app, Moment());
      const auto banners = std::make_shared<std::vector<Own<ReconnectBanner>>>();
      constexpr const char* ENDLESS = "Zé do Infinito\nda Vila do Vento que Não Acaba Mais";
      // Walks the kinds by number, both ends included, so they have to be consecutive. Kinds
      // divisible by 3 get the endless name with its line break, the others a short one.
      for (int kind = ConnectionNews::PAUSED; kind <= ConnectionNews::PLAYS_ALONE; ++kind) {
        const ConnectionNews news = {
            ConnectionNews::Kind(kind), kind % 3 ? "Beto" : ENDLESS, kind ? 3 : 1, 42};
        // The news is copied into the function, since the loop's own variable is gone after the
        // round. It is given whenever asked for, so the banner has something to show in each
        // frame.
        banners->emplace_back([news] { return std::optional(news); });
      }
      // Banners stand 50 apart from y = 60: 60, 110, 160 and so on.
      return [below, banners] {
        return part({}, *below, part({.layer = 130}, each(int(banners->size()), [&](int i) {
                                       return part({.at = {0, 60 + 50.0 * i}}, (*banners)[size_t(i)]);
                                     })));
      };
    },
    2.6);
// The rival is put 420 to the right of the player and 60 higher before the shot is fired. The
// three hits of 300 come in the same step, while that shot has only just left, and the picture
// follows half a second later.
const Sample COMBO(
    "hud_combo",
    battle(
        {.prepare =
             [](Match& match) {
               VehicleBase& rival = *match.overrule().mobile(Seat{4});
               rival.teleport_to(match.mobiles[OWN]->place() + Vec(420, -60), match.field.island());
               match.overrule().mobile(OWN)->set_current_angle(-62);
               match.fire({.seat = OWN, .angle = -62, .force = 330});
               for (int i = 0; i < 3; ++i) rival.take_damage(300, DamageType::EXPLOSION, OWN);
             }}),
    2.2);
// 8 degrees off straight up, drawn 1.7 seconds after firing, while the shot is high.
const Sample HIGH_SHOT(
    "hud_high_shot",
    battle(
        {.team_size = 4,
         .prepare = [](Match& match) { match.fire({.seat = OWN, .angle = -82, .force = 1000}); }}),
    3.4);

}  // namespace
