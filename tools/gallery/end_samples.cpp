/*
 * Stages the end of a battle with real battle screens and with made-up results. The battle samples
 * share one widget, which sets up a duel with fixed fighters, waits for the opening to pass and
 * then runs a given event on the match. The remaining samples play no match: they hand prepared
 * values straight to the kill banners or to the result overlay. The outer function of a sample
 * puts its widget behind a shared pointer, and the inner function holds that pointer, so the
 * widget lives as long as its picture is asked for.
 */
#include "app/orvalis.h"
#include "battle/effects/post_match_overlay.h"
#include "gallery.h"
#include "kit/backdrops.h"

// Banners of a battle, and its end.
namespace {

constexpr Seat OWN{0}, RIVAL{4};
// The moments of the duel samples are counted from this one, so changing it shifts the event and
// its pictures together.
constexpr Seconds OPENS = 1.7;  // until then the match calls its players
constexpr const char* LONGEST_NAME = "Maximiliano_Trovoada_do_Vale_Encantado_do_Norte";

// A duel in which something happens as soon as it has begun.
class Duel : public Widget {
 public:
  // The setup is drawn first and then overwritten in part: mobiles, the rival's name and who is
  // played by a bot are fixed here, and the rest of the draw stays. The screen comes last because
  // it takes the finished setup.
  Duel(App app, std::function<void(Match&)> event) : _event(std::move(event)), _orvalis(app) {
    MatchSetup setup = draw_match_setup("mapa_02", MatchRuleMode::SOLO, 1, 3);
    setup.local_seat = OWN;
    setup.seats[OWN].is_bot = false;
    setup.seats[OWN].character_id = "light_dancer";
    setup.seats[RIVAL].display_name = LONGEST_NAME;
    setup.seats[RIVAL].character_id = "cosmic_goalie";
    MapLoader maps(app.resources);
    _screen.make(_orvalis->services(), setup, *maps.load_map("mapa_02"));
  }

 private:
  // The event waits for the widget to be entered and then 1.7 seconds more. The match is fetched
  // when the timer fires, not when it is set.
  void entered() override {
    after(OPENS, [this] { _event(_screen.get()->match()); });
  }
  Part picture() override { return part({}, _screen); }

  const std::function<void(Match&)> _event;
  // Declared before the screen, which is built from its services. Members are destroyed in reverse
  // order, so the screen goes first.
  const Own<Orvalis> _orvalis;
  Maybe<BattleScreen> _screen;
};

// Opening a sample makes a new duel with its own copy of the event, so samples that share an event
// don't share a match.
auto duel(std::function<void(Match&)> event) {
  return [event](App app) {
    const auto made = std::make_shared<Own<Duel>>(app, event);
    return [made] { return Part(*made); };
  };
}

// The turn is handed over and the cooldown cleared before the weapon is chosen and fired. That way
// the shot depends neither on whose turn it was nor on how long the special had still to load.
auto special_shot(Seat of) {
  return duel([of](Match& match) {
    match.overrule().rules.apply_authoritative_remote_turn(of);
    match.overrule().combatant(of).ss_cooldown = 0;
    match.choose_weapon(of, WeaponType::SS);
    // The two angles mirror each other about straight up, -90: 40 degrees to the right for the own
    // seat, 40 to the left for the rival.
    match.fire({.seat = of, .angle = of == OWN ? -50.0 : -130.0, .force = 800});
  });
}
const Sample CUT_IN("cut_in_friend", special_shot(OWN), OPENS + 0.25);
const Sample CUT_IN_OF_FOE("cut_in_foe", special_shot(RIVAL), OPENS + 0.25);

// One event serves the next three samples, which differ only in how long they wait after the hit:
// 0.9, 3 and 5 seconds.
const auto kill =
    duel([](Match& match) { match.overrule().mobile(RIVAL)->take_damage(1e6, DamageType::EXPLOSION, OWN); });
const Sample LAST_KILL("last_kill", kill, OPENS + 0.9);
const Sample WINNERS("winners", kill, OPENS + 3);
const Sample WON("result_of_duel", kill, OPENS + 5);

struct Kills : Widget {
  std::array<Maybe<KillBanners>, 4> banners;
  Kills() {
    // x = 320 is the middle of the 640 wide cells in which the picture lays the banners out.
    for (auto& it : banners) it.make([] { return Vec(320, 104); });
  }
  void entered() override {
    // The shots count 1, 2, 3 and 4 kills, and the fourth banner also has to fit the longest name.
    for (int i = 0; i < 4; ++i)
      banners[size_t(i)].get()->tell(
          {.killer = i == 3 ? LONGEST_NAME : "Zé da Lua", .victim = "Ana", .in_shot = i ? i + 1 : 1});
  }
  // Four cells of 640 by 360 in two columns make 1280 by 720.
  Part picture() override {
    return part(Sky{}, {.lay = GRID, .columns = 2}, each(banners, [](const Maybe<KillBanners>& it) {
                  return part({.least = {640, 360}}, it);
                }));
  }
};
const Sample KILLS(
    "kill_banners",
    [](App) {
      const auto made = std::make_shared<Own<Kills>>();
      return [made] { return Part(*made); };
    },
    0.2);

// Results

class Ended : public Widget {
 public:
  Ended(App app, const PostMatchConfig& config, bool has_room)
      : _avatars(app.resources), _result(_avatars, config), _has_room(has_room) {}

 private:
  void entered() override {
    if (_has_room) _result->show_rematch_ready_notice();
  }
  Part picture() override { return part(Sky{}, {}, _result); }

  // Must stay above the overlay, which is built with it: members are initialised in the order of
  // their declaration.
  PilotAvatarComposer _avatars;
  const Own<PostMatchOverlay> _result;
  const bool _has_room;
};

// Derives from the seat what the caller doesn't give. Seat 5 gets rank 3 * 5 + 3 = 18 and the bot
// loadout of slot 6; the remainder keeps the index of the mobile within the list. Seats below
// TEAM_SEATS are marked as winners, whatever result the row is used in.
ParticipantMatchStats row(int seat, const char* name, int damage, int kills) {
  return {
      .player_name = name,
      .vehicle_id = MobileId::all()[size_t(seat * 3 % MobileId::COUNT)],
      .team = team_of(Seat(seat)),
      .is_winner_team = seat < TEAM_SEATS,
      .slot_idx = Seat(seat),
      .damage_dealt = damage,
      .kills = kills,
      .rank_lvl = 3 * seat + 3,
      .pop_pct = 12,
      .loadout = Cosmetics::get_bot_loadout_for_slot(seat + 1, 20)};
}

// Captures by copy, because the config given by a sample is a temporary that is gone when the
// sample is opened.
auto result(const PostMatchConfig& config, bool has_room = false) {
  return [=](App app) {
    const auto made = std::make_shared<Own<Ended>>(app, config, has_room);
    return [made] { return Part(*made); };
  };
}

// The sums agree: 12% of 150 base coins is 18, and 150 + 18 gives the reward of 168. Three rows
// for two teams of two leave one rival without a row.
const Sample VICTORY(
    "result_victory",
    result(
        {.result = PostMatchConfig::VICTORY,
         .title_text = "VITÓRIA!",
         .subtitle_text = "EQUIPE AZUL VENCEU • BÔNUS DE POPULARIDADE +12%",
         .reward_coins = 168,
         .base_coins = 150,
         .pop_pct = 12,
         .pop_gold_bonus = 18,
         .total_coins = 2368,
         .reward_trophies = 17,
         .total_trophies = 1240,
         .xp_delta = 312,
         .new_lvl = 8,
         .cur_xp = 40,
         .req_xp = 1200,
         .leveled_up = true,
         .match_stats = {row(0, "Zé da Lua", 1240, 2), row(1, "Ana", 310, 0), row(5, "Malu_Tornado", 990, 1)},
         .team_size = 2}),
    1.5);
// Follows on from the victory: 2368 + 30 = 2398 coins and 1240 - 5 = 1235 trophies. Trophies and
// experience are negative here, so the overlay has losses to show.
const Sample DEFEAT(
    "result_defeat",
    result(
        {.result = PostMatchConfig::DEFEAT,
         .title_text = "DERROTA",
         .subtitle_text = "FIM DE COMBATE • RECOMPENSA DE PARTICIPAÇÃO",
         .reward_coins = 30,
         .base_coins = 30,
         .total_coins = 2398,
         .reward_trophies = -5,
         .total_trophies = 1235,
         .xp_delta = -120,
         .new_lvl = 7,
         .cur_xp = 860,
         .req_xp = 1100,
         .leveled_down = true,
         .match_stats = {row(4, "Tarko_Sniper", 804, 1)}}),
    1.5);
// Tries the widest numbers: 2147483647 is the largest 32-bit int, and base and bonus add up to
// exactly that, 1431655764 + 715827883. The final true asks for the rematch notice as well.
const Sample DRAW(
    "result_draw",
    result(
        {.result = PostMatchConfig::DRAW,
         .title_text = "EMPATE!",
         .subtitle_text = "EMPATE TÉCNICO • BÔNUS DE POPULARIDADE +50%",
         .reward_coins = 2147483647,
         .base_coins = 1431655764,
         .pop_pct = 50,
         .pop_gold_bonus = 715827883,
         .total_coins = 2147483647,
         .reward_trophies = 2147483647,
         .total_trophies = 2147483647,
         .xp_delta = 2147483647,
         .new_lvl = 24,
         .cur_xp = 2147483647,
         .req_xp = 2147483647,
         .match_stats = {row(7, LONGEST_NAME, 2147483647, 2147483)},
         .team_size = 4},
        true),
    1.5);

}  // namespace
