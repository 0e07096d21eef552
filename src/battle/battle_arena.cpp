#include "battle/battle_arena.h"

#include <chrono>
#include <cmath>

#include "battle/edge_signs.h"

namespace {

constexpr Seconds THINKING = 0.0024;  // a frame
constexpr float JUMPS = 60;           // who moves further in a tick didn't glide there
constexpr double SS_SHAKE = 26, DIRECT_SHAKE = 18, SHAKE = 12;
constexpr double HEAVY_DAMAGE = 280, HEAVY_RADIUS = 65;
constexpr double GREAT_HIT = 180, GREAT_TURN = 220;
constexpr Seconds CELEBRATES = 2.8, SEEN_DYING = 0.9;
constexpr Vec CHEST = {0, -40};
constexpr Colour TEAMS[] = {0x38bdf8, 0xff6b6b};
constexpr PillarColours RETURNS[] = {
    {{0x38d9ff, 0.36}, {0xa5f3fc, 0.6}}, {{0xffbf2e, 0.36}, {0xfef08a, 0.6}}};

Seconds clock_now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

std::vector<std::string> BattleArena::pictures(const MapData& map) {
  std::vector<std::string> all = pictures_of(map);
  for (const auto& more : {Explosions::pictures(), ThorUnit::pictures(), PilotSouls::pictures()})
    all.insert(all.end(), more.begin(), more.end());
  return all;
}

std::vector<PilotAvatarComposer::Seat> BattleArena::pilots(const MatchSetup& setup) {
  std::vector<PilotAvatarComposer::Seat> all;
  for (int seat = 0; seat < SEATS; ++seat) {
    const RosterEntry& his = setup.seats[size_t(seat)];
    if (setup.plays(seat)) all.push_back({his.character_id, his.avatar_loadout, PilotAvatarComposer::BATTLE});
  }
  return all;
}

BattleArena::BattleArena(
    const Services& services, const MatchSetup& setup, const MapData& map, const MakeBotMinds& make)
    : _services(services),
      _match(setup, map, make),
      _camera(services.stage, services.random, [this] { return whose_turn(); }),
      _scenery(services.stage, services.random, map, services.game.profile().battery_saver_mode),
      _climate(services.stage, _match->weather),
      _terrain(_match->terrain, design_island(map).look),
      _thor(_match->weather, _match->cannon),
      _strikes(
          _match->cannon, [this] { return _thor->sight(); }, *_camera, services.sound, services.random),
      _shots(_match->shots, services.stage),
      _explosions(_match->shots),
      _souls([this] {
        const Camera view = _camera->view();
        return view.centre.y - size().y / 2 / view.zoom;
      }),
      _popups(services.stage, *_match, *_texts),
      _sounds(services.stage, *_match, services.sound),
      _log(services.stage, *_match),
      _weather(_match->weather) {
  for (int seat = 0; seat < SEATS; ++seat)
    if (_match->mobiles[size_t(seat)]) this->seat(seat, setup.seats[size_t(seat)].avatar_loadout);
  remember_places();
  prepare_partners();
  if (setup.local_seat) {
    _popups->watch(_bonuses.make(services.stage, *_match, services.game));
    _rewards.make(services.stage, *_match, services.game);
  }

  listen(services.stage.step, [this] { step(); });
  listen(_match->rules.turn_started, [this](int seat) { follow_turn(seat); });
  listen(_match->shots.launched, [this](const ProjectileBase& shot) { follow_shot(shot); });
  listen(
      _match->shots.blasted, [this](const ProjectileBase& shot, const Blast& it) { show_blast(shot, it); });
  listen(_match->ledger->kill_recorded, [this](const Ledger::Kill& kill) { tell_kill(kill); });
  listen(_match->ledger->damage_done, [this](const Ledger::Damage& it) { praise_hit(it); });
  listen(
      _match->dropped_from_sky, [this](int seat, Vec) { show_return(seat, _match->rules.turns_started()); });
  listen(_match->rules.game_won, [this](std::optional<Team> winner) {
    for (int seat = 0; seat < SEATS; ++seat)
      if (_match->combatants[size_t(seat)].plays && _match->mobiles[size_t(seat)]->team() == winner)
        celebrate(seat);
  });
  listen(_kills->announced, [this](int tier) { _services.sound.play_kill_announcer(tier); });
  listen(_weather->announced, [this](const char* key) { _services.sound.play_weather_special_sfx(key); });
  listen(_thor->repositioned, [this] { _services.sound.play_thor_reposition(); });
  listen(_banner->go, [this] { _sounds->begin_turn(); });
}

void BattleArena::seat(int seat, const AvatarLoadout& worn) {
  Fighter& fighter = _fighters[size_t(seat)];
  fighter.look.make(*_match->mobiles[size_t(seat)], worn, _services.avatars, _services.random);
  fighter.overhead.make([this, seat] { return status(seat); });
  const VehicleBase& mobile = *_match->mobiles[size_t(seat)];
  listen(mobile.soul_ascended, [this, seat, &mobile](Vec from, bool) {
    _souls->rise(from, portrait(seat), mobile.aim().faces_right());
  });
}

SharedImage BattleArena::portrait(int seat) const {
  AvatarLoadout worn = _match->setup.seats[size_t(seat)].avatar_loadout;
  worn.back = "back_none";
  return _services.avatars.get_composed_pilot_preview_texture(worn);
}

Task BattleArena::prepare_partners() {
  std::vector<PilotAvatarComposer::Seat> partners;
  for (const auto& mobile : _match->mobiles)
    if (mobile && mobile->tag_partner())
      partners.push_back(
          {mobile->tag_partner()->mobile,
           _match->setup.seats[size_t(mobile->seat())].avatar_loadout,
           PilotAvatarComposer::BATTLE});
  co_await _services.avatars.prepare(std::move(partners));
}

void BattleArena::start() {
  _runs = true;
  _services.game.set_combat_save_deferral(true);
  _services.sound.play_map_bgm(_match->map.id, _match->map.bgm_track);
  _match->start();
  _banner->show();
}

void BattleArena::leaving() {
  _services.game.set_combat_save_deferral(false);
  _services.game.flush_pending_save_now();
  _services.sound.stop_bgm();
}

// Time

void BattleArena::step() {
  if (!_runs) return;
  remember_places();
  if (!think()) return;
  _match->step();
  _shots->follow(_camera->view().zoom);
}

// A bot's thoughts take no time of the match, and little of a frame.
bool BattleArena::think() {
  const Seconds until = clock_now() + THINKING;
  return _match->think([until] { return clock_now() < until; });
}

void BattleArena::remember_places() {
  for (int seat = 0; seat < SEATS; ++seat)
    if (const VehicleBase* mobile = _match->mobiles[size_t(seat)].get()) {
      _fighters[size_t(seat)].before = mobile->place();
      _fighters[size_t(seat)].tilt_before = mobile->chassis().tilt();
    }
}

// The camera

std::optional<Vec> BattleArena::place_of(int seat) const {
  const VehicleBase& mobile = *_match->mobiles[size_t(seat)];
  if (mobile.has_left_the_world()) return {};
  const Vec before = _fighters[size_t(seat)].before, way = mobile.place() - before;
  if (way.length() > JUMPS) return mobile.place();
  return before + way * _services.stage.between_steps();
}

std::optional<Vec> BattleArena::place_of_shot(int id) const {
  for (const auto& shot : _match->shots.all())
    if (shot->id() >= id && !shot->has_ended() && !shot->is_resting_heal_pot()) return _shots->place(*shot);
  return {};
}

CameraTarget BattleArena::whose_turn() const {
  return [this]() -> std::optional<Vec> {
    const std::optional<int> seat = _match->rules.current_player();
    const std::optional<Vec> place = seat ? place_of(*seat) : std::nullopt;
    return place ? std::optional(*place + CHEST) : std::nullopt;
  };
}

void BattleArena::follow_turn(int) {
  _turns_damage = 0;
  _thor->follow_orbit();
  _camera->clear_manual_pan_lock();
  _camera->hand_back_to(whose_turn());
}

void BattleArena::follow_shot(const ProjectileBase& shot) {
  if (_camera->is_tracking_projectile()) return;
  _camera->track_projectile([this, id = shot.id()] { return place_of_shot(id); });
}

void BattleArena::show_blast(const ProjectileBase& shot, const Blast& blast) {
  const ShotSetup& it = shot.setup();
  const Vec at = shot.position();
  if (blast.has_sky_pillar) _strikes->spawn_celestial_sky_pillar(at);
  if (blast.is_bounce) return;
  const bool is_heavy = it.is_ss_special() || blast.is_direct || it.damage >= HEAVY_DAMAGE ||
                        it.explosion_radius >= HEAVY_RADIUS;
  _camera->add_shake(it.is_ss_special() ? SS_SHAKE : blast.is_direct ? DIRECT_SHAKE : SHAKE);
  _camera->hand_back_to([at] { return std::optional(at); });  // where the damage is told, until the next turn
  _camera->trigger_cinematic_impact(at, is_heavy);
}

// First it's seen how he died, and then that he's back.
Task BattleArena::show_return(int seat, int turn) {
  co_await seconds(SEEN_DYING, REAL);
  const VehicleBase& mobile = *_match->mobiles[size_t(seat)];
  if (!mobile.is_alive()) co_return;
  _strikes->spawn_celestial_sky_pillar(mobile.place(), RETURNS[size_t(mobile.team())]);
  _popups->tell_return(seat);
  _services.sound.play_teleport();
  if (_match->rules.turns_started() == turn && !_camera->is_tracking_projectile())
    _camera->hand_back_to([at = mobile.place() + CHEST] { return std::optional(at); });
}

void BattleArena::praise_hit(const Ledger::Damage& it) {
  if (!it.attacker) return;
  const double damage = it.hit.shield_lost + it.hit.health_lost;
  _turns_damage += damage;
  MobileLook* look = _fighters[size_t(*it.attacker)].look.get();
  if (look && (damage >= GREAT_HIT || _turns_damage >= GREAT_TURN)) look->cheer();
}

void BattleArena::celebrate(int seat) {
  MobileLook* look = _fighters[size_t(seat)].look.get();
  if (!look || !_match->mobiles[size_t(seat)]->is_alive()) return;
  look->cheer();
  look->make_face(PilotExpressionState::VICTORY, CELEBRATES);
}

void BattleArena::tell_kill(const Ledger::Kill& kill) {
  celebrate(kill.killer);
  _kills->tell(
      {.killer = _match->combatants[size_t(kill.killer)].name,
       .victim = _match->combatants[size_t(kill.victim)].name,
       .in_shot = kill.kills_in_shot,
       .shot = _match->flow->shot_number(),
       .turn = _match->rules.turns_started()},
      size().x / 2);
}

// What is seen

MobileStatus BattleArena::status(int seat) const {
  const VehicleBase& mobile = *_match->mobiles[size_t(seat)];
  const Hull& hull = mobile.hull();
  return {
      .name = _match->combatants[size_t(seat)].name,
      .delay = mobile.delay(),
      .health = float(hull.health()),
      .most_health = float(hull.max_health()),
      .shield = float(hull.shield_hp()),
      .most_shield = float(hull.max_shield()),
      .team = TEAMS[size_t(mobile.team())],
      .has_turn = _match->rules.is_turn_of(seat),
      .wrecked = mobile.is_defeated_wreck(),
      .slope = float(mobile.chassis().tilt())};
}

Part BattleArena::fighter(int seat) {
  const Fighter& it = _fighters[size_t(seat)];
  const VehicleBase* mobile = _match->mobiles[size_t(seat)].get();
  const std::optional<Vec> at = mobile ? place_of(seat) : std::nullopt;
  if (!at) return {};
  const double tilt = mix(it.tilt_before, mobile->chassis().tilt(), _services.stage.between_steps());
  const int order = mobile->is_defeated_wreck() ? 1 : _match->rules.current_player() == seat ? 3 : 2;
  return part(
      {.at = *at, .lay = POINT}, part({.lay = POINT, .order = order, .turn = tilt}, it.look), it.overhead);
}

Part BattleArena::signs(const Camera& view) const {
  std::vector<EdgeSign> signs;
  for (int seat = 0; seat < SEATS; ++seat) {
    const VehicleBase* mobile = _match->mobiles[size_t(seat)].get();
    if (!mobile || !mobile->is_alive()) continue;
    signs.push_back(
        {.at = view.on_glass(mobile->place() + CHEST, size()),
         .colour = TEAMS[size_t(mobile->team())],
         .portrait = portrait(seat),
         .has_turn = _match->rules.is_turn_of(seat)});
  }
  for (const auto& shot : _match->shots.all())
    if (!shot->has_ended() && !shot->is_resting_heal_pot())
      signs.push_back({.at = view.on_glass(_shots->place(*shot), size()), .colour = light_of(shot->setup())});
  return edge_signs(std::move(signs), size());
}

Part BattleArena::picture() {
  const Camera view = _camera->view();
  Part fighters[SEATS];
  for (int seat = 0; seat < SEATS; ++seat) fighters[seat] = fighter(seat);
  return part(
      {.clips = true},
      backdrop(_match->map, view, size()),
      _climate->sky(size()),
      _scenery->sky(view),
      part({}, _camera),
      part(
          _camera->world(),
          _scenery->behind(_match->weather),
          _terrain,
          _thor,
          part({.at = _thor->sight().centre, .lay = POINT}, _climate->aura()),
          part({.lay = POINT}, each(fighters, [](const Part& it) { return it; })),
          part({.lay = POINT, .order = 30}, _shots),
          part({.lay = POINT, .order = 45}, _explosions),
          part({.lay = POINT, .order = 46}, _souls),
          part({.lay = POINT, .order = 47}, _strikes),
          part({.lay = POINT, .order = 5}, _scenery->before(_match->field.effective_wind())),
          _texts),
      _climate->air(size(), _match->field.effective_wind()),
      signs(view),
      _kills,
      part({.at = {0, _kills->is_telling() ? 238 : 104}}, _weather),
      _banner);
}
