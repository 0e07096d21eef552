/*
 * Stages battles between bots, rising souls and climate effects as samples of the gallery. A
 * sample's function takes an App, builds its state once and returns a second function that draws
 * from it. That second function captures the state in a shared_ptr, so the state lives as long as
 * the drawing is wanted and carries its progress from one picture to the next.
 */
#include "ai/bot_tactical_brain.h"
#include "app/orvalis.h"
#include "battle/battle_arena.h"
#include "battle/effects/climate_banner.h"
#include "gallery.h"
#include "projectiles/double_death_aura.h"

// Moments of battles that bots play. Each goes on as long as one looks.
namespace {

// orvalis is declared before arena because the arena is built with its services. Members are
// destroyed in reverse order, so the arena also goes first. The loader is needed only while the
// arena is made.
struct Battle : Widget {
  Own<Orvalis> orvalis;
  Maybe<BattleArena> arena;

  Battle(App app, const char* map, MatchRuleMode mode, int team_size, int64_t seed) : orvalis(app) {
    MapLoader maps(app.resources);
    arena.make(
        orvalis->services(),
        draw_match_setup(map, mode, team_size, seed),
        *maps.load_map(map),
        MakeBotMinds(initialize_all_match_bots));
    arena.get()->start();
  }
  Part picture() override { return part({}, arena); }
};

// Unlike Battle, this doesn't call start(): the constructor arranges the mobiles by hand and then
// fixes the camera on them.
struct Crowd : Widget {
  Own<Orvalis> orvalis;
  Maybe<BattleArena> arena;

  Crowd(App app, double zoom) : orvalis(app) {
    constexpr double FIRST = 1180, APART = 62;
    MapLoader maps(app.resources);
    MatchSetup setup = draw_match_setup("mapa_02", MatchRuleMode::SCORE, TEAM_SEATS, 3);
    for (const Seat seat : ALL_SEATS)
      setup.seats[seat].display_name = int(seat) % 3 ? "Zequinha_HighAngle" : "Capitã_Tempestade_do_Sul";
    BattleArena& made = arena.make(
        orvalis->services(), setup, *maps.load_map(setup.map), MakeBotMinds(initialize_all_match_bots));
    MatchField& field = made.match().overrule();
    for (const Seat seat : ALL_SEATS) {
      // Multiplying by 3 mixes the order without putting two seats on one place, since 3 and 8
      // share no divisor. Seats 0 to 7 get places 0, 3, 6, 1, 4, 7, 2 and 5, so seat 1 stands at
      // 1180 + 62 * 3 = 1366.
      const double x = FIRST + APART * (int(seat) * 3 % SEATS);
      field.mobile(seat)->set_down({x, field.columns().get_surface_y_at(x)}, field.island());
      field.mobile(seat)->set_delay_authoritative(1000 + 111 * int(seat));
    }
    made.camera().set_user_zoom(zoom);
    // The middle of the row: with eight seats, 1180 + 62 * 7 / 2 = 1397.
    made.camera().hold_at({FIRST + APART * (SEATS - 1) / 2, 590});
  }
  Part picture() override { return part({}, arena); }
};

// The map's name is captured as a bare pointer, so it must outlive the sample, as a string literal
// does.
auto battle(const char* map, MatchRuleMode mode, int team_size, int64_t seed) {
  return [=](App app) {
    const auto made = std::make_shared<Own<Battle>>(app, map, mode, team_size, seed);
    return [made] { return Part(*made); };
  };
}

// Eight mobiles close together, with the longest names that there are: each can be read.
auto crowd(double zoom) {
  return [=](App app) {
    const auto made = std::make_shared<Own<Crowd>>(app, zoom);
    return [made] { return Part(*made); };
  };
}

struct Souls : Widget {
  PilotAvatarComposer avatars;
  Own<PilotSouls> souls{[] { return 0.0; }};

  explicit Souls(App app) : avatars(app.resources) {}
  void entered() override { rise(); }
  Task rise() {
    // The loop has no end, so the wait at its bottom is what gives control back between two souls.
    for (int seat = 1;; ++seat) {
      AvatarLoadout worn = Cosmetics::get_bot_loadout_for_slot(seat, 24);
      worn.back = "back_none";
      // Five places in turn: seats 1 to 5 start at x = 680, 1160, 440, 920 and 200, so souls that
      // follow each other rise well apart.
      const Vec from = {200.0 + 240 * (seat * 2 % 5), 700};
      souls->rise(from, avatars.get_composed_pilot_preview_texture(worn), seat % 2);
      co_await seconds(0.5);
    }
  }
  Part picture() override {
    return part({}, Box{{0x3b2a5c, 0xd98a6a}}, part({.across = BEGIN, .down = BEGIN, .lay = POINT}, souls));
  }
};

const Sample SOULS(
    "pilot_souls",
    [](App app) {
      const auto souls = std::make_shared<Own<Souls>>(app);
      return [souls] { return Part(*souls); };
    },
    2.2);

const Sample CLOSE_NAMES("names_close", crowd(1.5));
const Sample FAR_NAMES("names_far", crowd(BattleCamera::MIN_USER_ZOOM));

const Sample OPENS("battle_opens", battle("mapa_02", MatchRuleMode::SCORE, 4, 3), 0.5);
const Sample GOES_ON("battle_goes_on", battle("mapa_05", MatchRuleMode::SOLO, 4, 9), 3.3);

// What players are told of the weather that changes shots.
struct Announced {
  // weather and cannon must stay above the members that are built from them, because members are
  // made in the order of their declaration.
  SatelliteSystem weather;
  OrbitalCannon cannon;
  Own<ClimateBanner> banner{weather};
  Own<ThorUnit> satellite{weather, cannon};
  Own<Climate> climate;

  Announced(App app, WeatherPhase phase) : climate(app.stage, weather) {
    weather.place_satellite({0, 0});
    weather.set_phase(int(phase));
    satellite->follow_orbit();
  }
};
const Sample ANNOUNCED(
    "climate_announced",
    [](App app) {
      // Behind unique_ptr, an Announced keeps its address when the vector grows, and so does the
      // weather that its other members were built with.
      const auto all = std::make_shared<std::vector<std::unique_ptr<Announced>>>();
      for (const WeatherPhase phase :
           {WeatherPhase::SOLAR_WIND, WeatherPhase::MIRROR, WeatherPhase::DOUBLE_DEATH})
        all->push_back(std::make_unique<Announced>(app, phase));
      return [all] {
        return part(
            Box{.fill = 0x3b5f88}, {.lay = COLUMN}, each(*all, [](const auto& it) {
              // Asked again for each picture. The aura's part is there in each row and is merely
              // hidden where the phase doesn't double.
              const bool doubles = it->weather.is_double_death_active();
              return part(
                  {.least = {1280, 240}},
                  part({.at = {90, 60}, .across = BEGIN}, it->banner),
                  part(
                      {.at = {960, 130}, .across = BEGIN, .down = BEGIN, .lay = POINT},
                      it->climate->aura(),
                      it->satellite),
                  part(
                      {.at = {740, 120}, .across = BEGIN, .down = BEGIN, .lay = POINT, .visible = doubles},
                      double_death_aura({5, -2}, 0)));
            }));
      };
    },
    1.5);

}  // namespace
