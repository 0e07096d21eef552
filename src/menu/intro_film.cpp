/*
 * Plays a short fight on several small islands, cuts between them to the music, and ends on the
 * logo. load() makes the islands one after another while play() waits for the first, then starts
 * the takes by the clock. begin() sets the current take; step() makes its actors drive, aim and
 * fire on the stage's ticks, and view() and picture() read the same take to place the camera and
 * the veils. Film time is real time since _began, so slow motion slows the fight but not the cuts.
 */
#include "menu/intro_film.h"

#include "kit/backdrops.h"
#include "kit/light.h"
#include "kit/pictures.h"
#include "kit/surfaces.h"

namespace {

constexpr const char* MUSIC = "src/assets/video/intro_audio.wav";
constexpr double LOUDNESS = -2;  // in dB
// The whole film of 10 s is thus 16 beats long.
constexpr Seconds BEAT = 0.625;  // 96 a minute

constexpr Seconds SLOW = 0.45;  // so long he's seen to fall
constexpr double SLOWED_TO = 0.3;
constexpr Seconds WHITE_OUT = 0.3, FLASH = 0.1;

// He fires from this spot, over the forest's bridge. From there, one angle and one force hit with the first
// weapon of every mobile.
constexpr double HERO_COMES_FROM = 900, HERO_FIRES_FROM = 985, RIVAL_STANDS = 1560;
constexpr WeaponType WINS_WITH = WeaponType::SHOT1;
// Given to him at the moment the last shot leaves, so that this one hit can finish him.
constexpr double RIVALS_HEALTH = 60;
constexpr const char* FOREST = "mapa_02";

// Who plays beside the hero, and where: a whole outfit each, as different as the shop has them. Nobody has
// the hero's mobile, so there's one more than needed. The first is his rival.
struct Role {
  MobileId mobile;
  AvatarLoadout worn;
  const char* island;
};
const Role ROLES[] = {
    {"shadow_hunter",
     {Gender::MALE, "head_abyss_diadem", "body_void_armor", "face_oni_fangs", "back_demon_wings"},
     "mapa_03"},
    {"time_traveler",
     {Gender::MALE, "head_crimson_dragon", "body_dragon_scales", "face_none", "back_phoenix_fire"},
     "mapa_05"},
    {"light_dancer",
     {Gender::FEMALE, "head_frost_tiara", "body_glacier_plate", "face_none", "back_crystal_wings"},
     "mapa_04"},
    {"noir_detective",
     {Gender::MALE, "head_corsair_tricorne", "body_buccaneer_coat", "face_eyepatch", "back_jolly_roger"},
     "mapa_08"},
    {"sky_diver",
     {Gender::FEMALE, "head_valkyrie_gold", "body_valkyrie_mail", "face_none", "back_angel_wings"},
     "mapa_10"},
    {"toy_soldier",
     {Gender::MALE, "head_pharaoh_nemes", "body_pharaoh_regalia", "face_pharaoh_beard", "back_none"},
     "mapa_03"}};

// Counts only the roles whose mobile isn't the hero's. If he has "shadow_hunter", number 0 is
// "time_traveler", and the others move up by one too. A number past the end gives the first role.
const Role& role(int number, MobileId hero) {
  for (const Role& it : ROLES)
    if (it.mobile != hero && number-- == 0) return it;
  return ROLES[0];
}

struct View {
  Vec beside;  // the first mobile of the island
  double zoom;
};

struct Rays {  // behind the logo
  double turn;
  void paint(Painter p) const {
    constexpr int COUNT = 14;
    constexpr Colour LIGHT = 0xfff0b0;
    for (int i = 0; i < COUNT; ++i) {
      // Evenly spread, about 25.7 degrees apart. Each ray fades to nothing at its outer end.
      const double way = turn + i * 2 * PI / COUNT;
      shine(p.glowing(), at_angle(way, 60), at_angle(way, 900), 130, {LIGHT, 0.4}, {LIGHT, 0.0});
    }
  }
};

constexpr int VEILS = 100;  // above all that lies in an island

// The share may run below 0 as time passes: 1 - 0.6 / 0.4 is -0.5, and the veil is then not
// visible at all.
Part veil(Colour colour, double part_of_it) {
  return part(
      Box{.fill = colour}, {.visible = part_of_it > 0, .order = VEILS, .alpha = straight(part_of_it)});
}

}  // namespace

// Without a course the camera follows the shot instead, and `from` and `to` aren't used.
struct IntroFilm::Take {
  int beat, beats;  // on which it begins, and how long it takes
  int island;
  View from, to;
  float (*course)(double);
  Seconds aims;  // so long, and then he fires. Below 0: he doesn't
  WeaponType weapon = WeaponType::SHOT1;
  double angle = -35, force = 1000;
};

constexpr View NEAR = {{45, -45}, 2.9}, LESS_NEAR = {{28, -50}, 2.45};
// In the order of their beats, since play() goes through them once. Each begins where the one
// before ends, and the last ends at beat 12, when the logo lands. Its aim of 0 makes him fire on
// the first tick.
const IntroFilm::Take IntroFilm::TAKES[] = {
    {0, 4, 0, {{265, -420}, 0.62}, {{290, -75}, 1.65}, sine_both, -1},  // two meet
    {4, 1, 1, NEAR, LESS_NEAR, quad_out, 0.16},                         // how they fight
    {5, 1, 2, NEAR, LESS_NEAR, quad_out, 0.16, WeaponType::SHOT2},
    {6, 1, 3, NEAR, LESS_NEAR, quad_out, 0.16},
    {7, 1, 4, NEAR, LESS_NEAR, quad_out, 0.16, WeaponType::SHOT2},
    {8, 4, 0, {}, {}, nullptr, 0, WINS_WITH, -32, 445}};  // he fires, and wins
constexpr Seconds LOGO_LANDS = 12 * BEAT;

// The hero is fixed here, so a change of the selected character doesn't alter a film under way.
// Ticks may come before there's a take; step() ignores them.
IntroFilm::IntroFilm(const Services& services, MapLoader& maps)
    : _services(services), _maps(maps), _hero(services.game.profile().selected_character) {
  listen(services.stage.step, [this] { step(); });
  _loading = load();
}

// Role 0 is the rival and stands only on island 0. The other islands take the role of their own
// number, so nobody appears twice.
std::vector<Actor> IntroFilm::cast(int island) const {
  const Role& other = role(island, _hero);
  if (island > 0) return {{other.mobile, other.worn, HERO_COMES_FROM}};
  return {
      {_hero, _services.game.get_equipped_avatar(), HERO_COMES_FROM},
      {other.mobile, other.worn, RIVAL_STANDS, false}};
}

Task IntroFilm::load() {
  co_await seconds(0.1, REAL);  // the maker's mark comes first
  // The first island comes first because is_ready() waits for that one alone.
  for (int number = 0; number < ISLANDS; ++number) {
    const MapData* const map = _maps.load_map(number ? role(number, _hero).island : FOREST);
    // A later island without a map stays empty, and play() passes over its take.
    if (!map) continue;
    const std::vector<Actor> actors = cast(number);
    co_await _services.load(IslandScene::pictures(*map, actors));
    co_await _services.avatars.prepare(IslandScene::pilots(actors));
    _islands[size_t(number)].make(_services, *map, actors, [this, number] { return view(number); });
    // For one frame picture() draws it beneath the visible island, so the cost of its first
    // drawing falls here and not on a cut.
    _fresh = number;
    co_await next_frame(REAL);
    _fresh = -1;
  }
  // Last, as nothing needs them before the hit in the final take.
  std::vector<std::string> later = IslandScene::pictures_of_hit(_hero, WINS_WITH, role(0, _hero).mobile);
  later.insert(later.end(), {LOGO.path, Sky::CLOUD});
  co_await _services.load(later);
}

// What happens

void IntroFilm::start() {
  _playing = play();
}

// The clock starts only when the first island exists, so a slow load delays the film but doesn't
// shorten it.
Task IntroFilm::play() {
  while (!is_ready()) co_await next_frame(REAL);
  _began = now(REAL);
  if (_services.sound.get_bgm_volume_percent() > 0.01)
    _music = _services.sounds.play(MUSIC, {.decibels = _services.sound.compute_effective_bgm_db(LOUDNESS)});
  for (const Take& take : TAKES) {
    while (time() < take.beat * BEAT) co_await next_frame(REAL);
    // Asked once, on the beat: an island that's finished later doesn't get its take back.
    if (_islands[size_t(take.island)]) begin(take);  // or the one before goes on
  }
  while (time() < LOGO_LANDS) co_await next_frame(REAL);
  for (const auto& island : _islands)
    if (island) island.get()->cheer(0);
  while (time() < LENGTH) co_await next_frame(REAL);
  ended();
}

// A take without a shot counts as already fired, so step() neither charges nor fires in it.
void IntroFilm::begin(const Take& take) {
  _take = &take;
  _has_fired = take.aims < 0;
}

// Orders to the actors come before island.step(), so they count in the same tick. From the logo
// on, the islands stand still.
void IntroFilm::step() {
  if (!_take || time() >= LOGO_LANDS) return;
  IslandScene& island = *_islands[size_t(_take->island)].get();
  VehicleBase& hero = island.actor(0);
  const Seconds since = time() - _take->beat * BEAT;
  // Only in the opening take, from 900 until he has reached 985.
  if (_take->island == 0 && hero.place().x < HERO_FIRES_FROM && !_take->beat) island.drive(0, 1);
  if (!_has_fired && since < _take->aims) hero.set_charging_power(true, since / _take->aims);
  if (!_has_fired && since >= _take->aims) {
    _has_fired = true;
    // Driving stops on the first tick past the mark, not exactly on it. The angle and force of the
    // last take fit this spot, so he's set down there.
    if (_take->island == 0) island.put(0, HERO_FIRES_FROM);
    if (_take->island == 0) island.actor(1).set_health_authoritative(RIVALS_HEALTH);
    island.fire(0, _take->weapon, _take->angle, _take->force);
  }
  island.step();
  // _won is set once, which also keeps the slow motion from starting again.
  if (_won || _take->island != 0 || island.actor(1).is_alive()) return;
  _won = time();
  _slow = slow_down();
}

// Waits in real time, as the stage itself is slowed. The guard gives the speed back when the scope
// is left, however that happens.
Task IntroFilm::slow_down() {
  _services.stage.speed = SLOWED_TO;
  const Finally give_back{[&stage = _services.stage] { stage.speed = 1; }};
  co_await seconds(SLOW, REAL);
}

// What is seen

Camera IntroFilm::view(int island) const {
  const Vec hero = _islands[size_t(island)].get()->place(0);
  // Covers an island that's drawn before its own take, such as a fresh one.
  if (!_take || _take->island != island) return {hero, LESS_NEAR.zoom};
  if (!_take->course) return view_of_shot();
  const View &from = _take->from, &to = _take->to;
  const double part = _take->course((time() - _take->beat * BEAT) / (_take->beats * BEAT));
  // Zoom grows by equal factors, which looks even to the eye: halfway from 0.62 to 1.65 it's about
  // 1.01, not 1.135.
  return {
      .centre = hero + from.beside + (to.beside - from.beside) * part,
      .zoom = from.zoom * std::pow(to.zoom / from.zoom, part)};
}

// Away from him, with his shot, until it hits.
Camera IntroFilm::view_of_shot() const {
  const IslandScene& island = *_islands[0].get();
  const Vec hero = island.place(0) + Vec(60, -60), rival = island.place(1) + Vec(-15, -60);
  // The shaking starts at 14 and falls to about 5 after 0.2 s. The zoom sets out from 1.4, where
  // the flight's zoom ends, so there's no jump.
  if (_won) {
    const Seconds since = time() - *_won;
    const Vec shaken = Vec(std::sin(time() * 90), std::cos(time() * 73)) * (14 * std::exp(-5 * since));
    return {.centre = rival + shaken, .zoom = mix(1.4, 2.9, cubic_out(since / 0.5))};
  }
  const double leaves = cubic_both((time() - _take->beat * BEAT) / 0.5);
  const Vec shot = island.shot().value_or(hero);
  // Looks up to 30% of the way ahead to the rival. With no shot in the air, the hero takes its
  // place.
  return {.centre = shot + (rival - shot) * (0.3 * leaves), .zoom = mix(2.4, 1.4, leaves)};
}

Part IntroFilm::picture() {
  if (_take && time() >= LOGO_LANDS) return logo();
  // Before the first take `at` stays 0, which keeps the dark veil closed. A cut flashes white at
  // 0.7 for 0.1 s, and so does the victory; the first take begins at 0 and has no flash.
  const Seconds at = _take ? time() : 0, flashed = _won.value_or(_take ? _take->beat * BEAT : 0);
  const double flash = flashed > 0 ? 0.7 * (1 - (at - flashed) / FLASH) : 0;
  return part(
      {},
      each(ISLANDS, [this](int number) { return island(number); }),
      veil(INK, 1 - at / 0.4),
      veil(WHITE, std::max(flash, 1 - (LOGO_LANDS - at) / WHITE_OUT)));
}

// The first time that one is drawn takes longer. So that's done where nobody sees it, behind the maker's mark
// or another one.
Part IntroFilm::island(int number) const {
  // Before any take the first island counts as the seen one.
  const bool is_seen = number == (_take ? _take->island : 0);
  return part(
      {.visible = is_seen || number == _fresh, .order = is_seen ? 0 : -VEILS}, _islands[size_t(number)]);
}

// All of them jump up out of the clouds before the game's name, and hop in time.
Part IntroFilm::logo() {
  const Vec glass = size();
  const Seconds since = time() - LOGO_LANDS;
  const double beat = std::abs(std::sin(since * PI / BEAT));
  const auto actor = [&](int number) {
    const IslandScene* const island = _islands[size_t(number)].get();
    if (!island) return Part();
    // Numbers 0 to 4 give 0, -1, 1, -2, 2. Those on the right are mirrored, so they face the
    // middle.
    const int side = (number + 1) / 2 * (number % 2 ? -1 : 1);  // the hero in the middle
    // Runs from 1, which is 330 below, to 0. The hero starts after 0.2 s and each next one 0.09 s
    // later; back_out overshoots, so they leap a little too high first.
    const double comes = 1 - back_out((since - 0.2 - 0.09 * number) / 0.45);
    // One hop lasts one beat, and the number shifts the phase so that they don't all move alike.
    const double hops = 14 * std::abs(std::sin(since * PI / BEAT + number));
    return part(
        {.at = {glass.x * (0.5 + 0.188 * side), glass.y * 0.93 - hops + 330 * comes},
         .across = BEGIN,
         .down = BEGIN,
         .lay = POINT,
         .scale = Vec(side > 0 ? -1 : 1, 1) * (number ? 1.65 : 2.05)},
        island->alone(0));
  };
  const auto cloud = [&](double x, double width, double speed) {
    return part(
        Picture{.path = Sky::CLOUD, .fit = Picture::STRETCH},
        exactly({glass.x * x + speed * since - width / 2, glass.y - width * 0.2, width, width / 2}));
  };
  return part(
      Sky{},
      {},
      part(
          Rays{since * 0.2},
          {.at = {glass.x / 2, glass.y * 0.36}, .across = BEGIN, .down = BEGIN, .lay = POINT}),
      part(
          LOGO,
          {.at = {0, -116},
           .least = {940, 330},
           .across = CENTRE,
           .down = CENTRE,
           .scale = mix(2.2, 1, back_out(since / 0.4)) + 0.012 * beat}),
      each(ISLANDS, actor),
      part({.order = 50}, cloud(0.1, 560, 16), cloud(0.5, 640, 12), cloud(0.9, 600, 18)),
      veil(WHITE, 1 - since / 0.35));
}
