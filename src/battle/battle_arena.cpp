/*
 * Builds the views around one match, connects the match's signals to them and draws them as layers
 * of one picture. The stage's fixed steps drive it: while the screen is seen, a bot first thinks
 * within a small budget per frame, and the match moves on only when that's done. What happens in
 * the match comes back as signals, which the handlers set up here turn into camera moves, texts,
 * banners and sounds. Places go from the world to the glass and back through the camera's current
 * view. A room has to be joined before `start()`, which asks it whether the opening banner is
 * shown.
 */
#include "battle/battle_arena.h"

#include "battle/edge_signs.h"

namespace {

constexpr Seconds THINKING = 0.0024;  // for bots, in each frame
constexpr int BANNERS = 100;          // their layer, above all texts in the world
constexpr float BONUSES = 64;         // kept free below the top bar, where they're listed

}  // namespace

std::vector<std::string> BattleArena::pictures(const MatchSetup& setup, const MapData& map) {
  std::vector<std::string> all = pictures_of(map);
  for (const MobileId mobile : setup.mobiles())
    for (const auto& paths : {ShotLights::pictures(mobile), MobileLook::pictures(mobile)})
      all.insert(all.end(), paths.begin(), paths.end());
  all.emplace_back("src/shaders/hex_shield.glsl");
  for (const auto& more : {Explosions::pictures(), ThorUnit::pictures(), PilotSouls::pictures()})
    all.insert(all.end(), more.begin(), more.end());
  return all;
}

std::vector<PilotAvatarComposer::Seat> BattleArena::pilots(const MatchSetup& setup) {
  std::vector<PilotAvatarComposer::Seat> all;
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = setup.seats[seat];
    if (setup.plays(seat))
      all.push_back({entry.character_id, entry.avatar_loadout, PilotAvatarComposer::BATTLE});
  }
  return all;
}

// Members are built in the order in which the header declares them, whatever the order here. The
// match and the camera have to stay ahead of those that are handed `*_match` and `*_camera`. The
// satellite's sight, the column and the like are passed as functions, since they change during the
// match.
BattleArena::BattleArena(
    const Services& services, const MatchSetup& setup, const MapData& map, const MakeBotMinds& make)
    : _services(services),
      _match(setup, map, make),
      _camera(services.stage, services.random, [this] { return whose_turn(); }),
      _scenery(services.stage, services.random, map, services.game.profile().battery_saver_mode),
      _climate(services.stage, _match->weather),
      _terrain(_match->terrain, design_island(map).look),
      _thor(
          _match->weather,
          _match->cannon,
          [this] { return _camera->writing(); },
          services.game.profile().battery_saver_mode),
      _fighters(services, *_match, *_camera),
      _strikes(
          _match->cannon, [this] { return _thor->sight(); }, *_camera, services.sound, services.random),
      _shots(_match->shots, services.stage),
      _explosions(_match->shots, design_island(map).look.terrain_color),
      _marks(_match->shots),
      _souls([this] { return _camera->top(); }),
      _texts([this] { return _camera->writing(); }),
      _popups(services.stage, *_match, *_texts),
      _sounds(services.stage, *_match, services.sound),
      _log(services.stage, *_match),
      _kills([this] { return column(); }),
      _weather(_match->weather) {
  // Worked out anew at each call, as the view moves and zooms. With controls that cover 90 at the
  // top, texts begin at 90 + 64 = 154 on the glass, which is then turned into a place in the
  // world.
  _texts->call_out_within([this] {
    const Camera view = _camera->view();
    const Edges controls = _camera->covered();
    const Vec first = view.in_world({controls.left, controls.top + BONUSES}, size()),
              last = view.in_world(size() - Vec(controls.right, controls.bottom), size());
    return Rect(first.x, first.y, last.x - first.x, last.y - first.y);
  });
  if (setup.local_seat) mark_own(*setup.local_seat);
  if (setup.local_seat && !setup.is_lesson) {
    const CombatBonuses& bonuses = _bonuses.make(services.stage, *_match, services.game);
    _popups->watch(bonuses);
    // Only an award with a banner counts: for a while after it, `below_texts()` holds the view so
    // that texts over a mobile appear below that banner.
    listen(bonuses.awarded, [this](const CombatBonuses::Award& it) {
      if (!it.banner_text.empty()) _bonus_banner_at = now(REAL);
    });
    _rewards.make(services.stage, *_match, services.game);
  }

  listen(services.stage.step, [this] { step(); });
  listen(services.device.background, [this](bool is_hidden) { _is_hidden = is_hidden; });
  listen(_match->rules.turn_started, [this](Seat) { follow_turn(); });
  listen(_match->shots.launched, [this](const ProjectileBase& shot) { follow_shot(shot); });
  listen(
      _match->shots.blasted, [this](const ProjectileBase& shot, const Blast& it) { show_blast(shot, it); });
  if (!setup.is_lesson)
    listen(_match->ledger.kill_recorded, [this](const Ledger::Kill& kill) { tell_kill(kill); });
  listen(_match->ledger.damage_done, [this](const Ledger::Damage& it) { praise_hit(it); });
  listen(_match->bungee_fall, [this](Seat seat, Vec) { _fallen = seat; });
  // A mobile that has just fallen off the island returns without a burst; one that died elsewhere
  // bursts first. The exchange forgets the fall in either case, so it can't hide the burst of a
  // later death.
  listen(_match->dropped_from_sky, [this](Seat seat, Vec) {
    if (std::exchange(_fallen, std::nullopt) != seat) _fighters->burst(seat);
    show_return(seat);
  });
  listen(_match->tag_emergency, [this](Seat seat, MobileId) { show_arrival(*_match->mobiles[seat]); });
  listen(_match->flow.shot_fired, [this](const Volley& shot) { tell_special(shot); });
  // `tell_kill()` leaves the killer here when a last life is lost, so the kill has to be told
  // before the elimination. It's taken out even if the reason counts as no blow, or else the next
  // victim could be shown with a killer who had no part in it.
  listen(_match->rules.participant_eliminated, [this](Seat seat, EliminationReason why) {
    const std::optional<Seat> killer = std::exchange(_killer, std::nullopt);
    if (!has_left(why) && why != EliminationReason::SCORE_ZERADO) _last_blow = {seat, killer, now(REAL)};
  });
  if (!setup.is_lesson)  // a lesson goes on after its match
    listen(_match->rules.game_won, [this](std::optional<Team> winner) { show_end(winner); });
  // The handlers keep references to the mobiles themselves, not to seats, so a mobile must stay
  // where it is in memory for as long as they may be called.
  for (const VehicleBase& mobile : _match->mobiles) {
    listen(mobile.soul_ascended, [this, &mobile](Vec from, bool) {
      _souls->rise(from, _fighters->portrait(mobile.seat()), mobile.aim().faces_right());
    });
    listen(mobile.teleported, [this, &mobile](Vec) { show_arrival(mobile); });
  }
  listen(_kills->announced, [this](int tier) { _services.sound.play_kill_announcer(tier); });
  listen(_weather->announced, [this](const char* key) { _services.sound.play_weather_special_sfx(key); });
  listen(_thor->repositioned, [this] { _services.sound.play_thor_reposition(); });
  listen(_banner->go, [this] { _sounds->begin_turn(); });
}

RoomMatch& BattleArena::join(RoomLink& link) {
  RoomMatch& room = _room.make(_services.stage, *_match, link, *_match->setup.local_seat);
  listen(room.aims.moved, [this](const AimRelay::Move& it) { _fighters->glide(it.seat, it.way, it.turned); });
  _popups->watch(room.online);
  // Bonuses exist only if the match has a local seat and is no lesson; in other matches the room
  // is given nothing to pay.
  if (CombatBonuses* const bonuses = this->bonuses()) room.pay(*bonuses, _services.game);
  return room;
}

void BattleArena::start() {
  _runs = true;
  _services.sound.play_map_bgm(_match->map.id, _match->map.bgm_track);
  _match->start();
  const bool has_joined_late = _room && _room.get()->has_joined_late();
  if (!has_joined_late && !_match->setup.is_lesson) _banner->show();
  // Has to come after the match's start: the first turn makes `follow_turn()` direct the camera,
  // and the view of the whole island then replaces that.
  show_everyone();
}

void BattleArena::announce_beside(std::function<Rect()> board) {
  // The board is measured on the glass, but texts lie in the world. At zoom 0.5, a board 200 wide
  // keeps 400 of the world free around its centre.
  const auto in_world = [this, board = std::move(board)] {
    const Camera view = _camera->view();
    const Rect place = board();
    return around(view.in_world(place.centre(), size()), Vec(place.w, place.h) * (1 / view.zoom));
  };
  _texts->keep_out_of(in_world);
  _fighters->speak_beside(in_world);
}

void BattleArena::pin_satellite(std::function<std::optional<Rect>()> on_glass) {
  _thor->hold([this, on_glass]() -> std::optional<SatelliteSight> {
    const std::optional<Rect> place = on_glass();
    if (!place) return {};
    const Camera view = _camera->view();
    // Divided by the zoom so that it keeps its size on the glass: a place 90 wide at zoom 0.5
    // needs 180 in the world, and the scale is that over the picture's own side.
    return SatelliteSight{
        view.in_world(place->centre(), size()), place->w / view.zoom / ThorUnit::PICTURE_SIDE};
  });
}

void BattleArena::leaving() {
  if (_rewards) _services.game.end_match();
  _services.sound.stop_bgm();
}

// Time

void BattleArena::step() {
  if (!_runs) return;
  // Once per stage step and ahead of the loop, so that a device that catches up with two match
  // steps keeps the places from before both.
  _fighters->remember_places();
  RoomMatch* const room = _room.get();
  for (int times = room && room->is_behind() ? 2 : 1; times > 0; --times) {
    // An unfinished bot ends the whole step: neither the room nor the match moves, and a second
    // round is dropped too. The next stage step takes it up again.
    if (!think()) return;
    if (room) room->step();
    _match->step();
  }
  _shots->follow(_camera->view().zoom);
}

// The match stands still while a bot thinks, and the bot gets little of each frame, however many steps that
// has. In the background nothing is drawn, so the match lets it think without a pause.
bool BattleArena::think() {
  if (_is_hidden) return true;
  const Seconds frame = _scenery->now(REAL);  // the stage's time: its own stands still while nobody shows it
  // Only a new frame time refills the budget. If the first step of a frame uses 1.5 ms of the 2.4,
  // the second has 0.9 left. The time starts at -1, so that the first call fills it.
  if (std::exchange(_thinking_frame, frame) != frame) _time_to_think = THINKING;
  const Device& device = _services.device;
  const Seconds began = device.stopwatch();
  const bool is_done = _match->think([&] { return device.stopwatch() - began < _time_to_think; });
  // May fall below zero when the bot overruns; for the rest of this frame, the check above then
  // says at once that no time is left.
  _time_to_think -= device.stopwatch() - began;
  return is_done;
}

// What is seen

Part BattleArena::signs(const Camera& view) const {
  std::vector<EdgeSign> signs;
  for (const Seat seat : ALL_SEATS) {
    const VehicleBase* mobile = _match->mobiles[seat];
    if (!mobile || !mobile->is_alive()) continue;
    signs.push_back(
        {.at = view.on_glass(mobile->place() + CHEST, size()),
         .colour = TEAM_COLOURS[size_t(mobile->team())],
         .portrait = _fighters->portrait(seat),
         .has_turn = _match->rules.is_turn_of(seat)});
  }
  for (const auto& shot : _match->shots.all())
    if (!shot->has_ended() && !shot->is_resting_heal_pot())
      signs.push_back({.at = view.on_glass(_shots->place(*shot), size()), .colour = light_of(shot->setup())});
  // These rectangles lie in the world, so the centre is converted and the size multiplied by the
  // zoom: a name 80 wide takes 40 on the glass at zoom 0.5. The key is added after the loop
  // because it must not be converted.
  std::vector<Rect> names = _fighters->names();
  for (Rect& it : names) it = around(view.on_glass(it.centre(), size()), Vec(it.w, it.h) * view.zoom);
  if (_tag_key) names.push_back(_tag_key());
  return edge_signs(std::move(signs), size(), _camera->covered(), names);
}

Part BattleArena::picture() {
  const Camera view = _camera->view();
  // One view serves the backdrop, the sky and the signs, so they agree within a frame. Once the
  // match is ending, the camera's part is disabled and the sight and the signs are left out, since
  // the ending moves the view itself. The weather's banner is shifted by the column's distance
  // from the middle: on a glass 1280 wide, a column at 700 moves it by 60. It also slides down by
  // 134 while a kill is told.
  return part(
      {.clips = true},
      backdrop(_match->map, view, size()),
      _climate->sky(size()),
      _scenery->sky(view),
      part({.enabled = !_is_ending}, _camera),
      part(
          _camera->world(),
          _scenery->behind(_match->weather),
          _terrain,
          part({.at = _thor->sight().centre, .lay = POINT}, _climate->aura()),
          _thor,
          part({.lay = POINT}, _shots),  // one that misses a mobile flies past behind it, not through it
          _fighters,
          _sight && !_is_ending ? _sight() : Part(),
          part({.lay = POINT, .order = 45}, _explosions, _marks),
          part({.lay = POINT, .order = 46}, _souls),
          part({.lay = POINT, .order = 47}, _strikes),
          part({.lay = POINT, .order = 5}, _scenery->before(_match->field.effective_wind())),
          _texts),
      _climate->air(size(), _match->field.effective_wind()),
      _is_ending ? Part() : signs(view),
      part({.order = BANNERS - 1}, _last_kill),
      part({.order = BANNERS}, _kills),
      part({.at = {column().x - size().x / 2, below_kills()}, .order = BANNERS}, _weather),
      part({.at = {column().x - size().x / 2, column().y}, .order = BANNERS + 50}, _cut_in),
      _banner);
}
