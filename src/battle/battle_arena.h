#pragma once

#include "battle/battle_popups.h"
#include "battle/battle_sounds.h"
#include "battle/effects/climate_banner.h"
#include "battle/effects/kill_banner.h"
#include "battle/effects/last_kill.h"
#include "battle/effects/pilot_souls.h"
#include "battle/effects/special_cut_in.h"
#include "battle/fighters.h"
#include "battle/flow/match_rewards.h"
#include "battle/online/room_match.h"
#include "battle/setup/ready_go_banner.h"
#include "battle/setup/scenery.h"
#include "battle/setup/thor_unit.h"
#include "battle/sky_log.h"
#include "projectiles/explosions.h"
#include "projectiles/shot_lights.h"
#include "projectiles/shot_marks.h"
#include "world/backdrop.h"
#include "world/climate.h"
#include "world/sky_strikes.h"
#include "world/terrain_view.h"

// The screen around a match. It owns the match and all that shows it, lets it be heard and pays its player,
// and drives it by the stage's fixed steps. It has no rules: the match would go on alike without it.
class BattleArena : public Widget {
 public:
  // What has to be loaded before it's shown.
  static std::vector<std::string> pictures(const MatchSetup&, const MapData&);
  static std::vector<PilotAvatarComposer::Seat> pilots(const MatchSetup&);

  BattleArena(const Services&, const MatchSetup&, const MapData&, const MakeBotMinds&);
  void mark_own(Seat seat) { _fighters->mark_own(seat); }  // for a match that is only watched
  RoomMatch& join(RoomLink&);                              // before the start
  void start();                                            // with the first turn: listen before

  Match& match() { return *_match; }
  BattleCamera& camera() { return *_camera; }
  const ThorUnit& satellite() const { return *_thor; }
  const BattleSounds& sounds() const { return *_sounds; }
  std::optional<Vec> place(Seat seat) const { return _fighters->place(seat); }  // as it's drawn

  // For the player's controls.
  void lay_in_world(std::function<Part()> sight) { _sight = std::move(sight); }  // around the mobiles
  void look_home(Seat);                                                          // at that mobile
  void tell(Seat, const std::string& text, Colour);                              // over a mobile
  // Where the banners begin: the middle of their upper edge.
  void announce_below(std::function<Vec()> top) { _column = std::move(top); }
  void announce_beside(std::function<Rect()> board);                            // texts in the world avoid it
  void point_beside(std::function<Rect()> key) { _tag_key = std::move(key); }   // signs at the edge avoid it
  void pin_satellite(std::function<std::optional<Rect>()> on_glass);            // wherever the view goes
  void say(Seat seat, const std::string& text) { _fighters->say(seat, text); }  // as its pilot
  double below_banners() const { return below_kills() + (_weather->is_telling() ? 46 : 0); }

  bool is_cut_in() const { return _cut_in->is_showing(); }  // a special shot is announced

  // After the match's end the last blow is shown once more, then the winners rejoice, and then it has
  // `ended`.
  bool is_ending() const { return _is_ending; }
  Signal<> ended;

  // Of this device's player; null in a match that is only watched, and in the lesson.
  CombatBonuses* bonuses() { return _bonuses.get(); }
  MatchRewards* rewards() { return _rewards.get(); }

 private:
  Part picture() override;
  void leaving() override;
  Part signs(const Camera&) const;  // that point at what lies beyond the glass

  // All banners lie in one column: kills, then the weather, then the others'. At the end the controls above
  // it are gone, so it moves up, and the last victim is seen below it.
  Vec column() const {
    if (_is_ending) return {size().x / 2, 40};
    return _column ? _column() : Vec(size().x / 2, 104);
  }
  double below_kills() const { return column().y + (_kills->is_telling() ? 134 : 0); }

  void step();
  bool think();

  Task show_everyone();
  Task strike_lightning();
  void follow_turn();
  void follow_shot(const ProjectileBase&);
  void tell_kill(const Ledger::Kill&);
  void tell_special(const Volley&);
  std::string name(Seat seat) const { return sanitize_combat_name(_match->combatants[seat].name); }
  void show_arrival(const VehicleBase&);
  Task show_return(Seat seat);  // after a death

  struct LastBlow {
    Seat victim{0};
    std::optional<Seat> killer;  // nothing: the victim's own fault
    Seconds when = -100;
  };
  Task show_end(std::optional<Team> winner), show_last_blow();
  void show_winners(Team);
  std::vector<Seat> standing(Team) const;
  void praise_hit(const Ledger::Damage&);
  void show_blast(const ProjectileBase&, const Blast&);
  std::optional<Vec> place_of_shot(int id) const;
  CameraTarget whose_turn() const, sight_of(Seat) const;
  // Where the view's middle has to be, so that texts above the place are seen below the banners.
  Vec below_texts(Vec place) const, below_numbers(Vec impact) const;

  const Services _services;
  const Own<Match> _match;
  const Own<BattleCamera> _camera;
  const Own<Scenery> _scenery;
  const Own<Climate> _climate;
  const Own<TerrainView> _terrain;
  const Own<ThorUnit> _thor;
  const Own<Fighters> _fighters;
  const Own<SkyStrikes> _strikes;
  const Own<ShotLights> _shots;
  const Own<Explosions> _explosions;
  const Own<ShotMarks> _marks;
  const Own<PilotSouls> _souls;
  const Own<CombatText> _texts;
  const Own<BattlePopups> _popups;
  const Own<BattleSounds> _sounds;
  const Own<SkyLog> _log;
  const Own<ReadyGoBanner> _banner;
  const Own<KillBanners> _kills;
  const Own<ClimateBanner> _weather;
  const Own<SpecialCutIn> _cut_in;
  const Own<LastKill> _last_kill;
  Maybe<RoomMatch> _room;
  Maybe<CombatBonuses> _bonuses;
  Maybe<MatchRewards> _rewards;
  std::function<Part()> _sight;
  std::function<Vec()> _column;
  std::function<Rect()> _tag_key;
  double _turn_damage = 0;
  Seconds _bonus_banner_at = -100;
  std::optional<Seat> _fallen;     // off the island, and soon back
  std::optional<Seat> _killer;     // of the player who is being eliminated
  std::optional<Seat> _returning;  // after a death. The view stays there before it shows the next turn
  LastBlow _last_blow;
  bool _runs = false, _is_hidden = false, _is_ending = false;
  Seconds _thinking_frame = -1, _time_to_think = 0;  // the frame's time, and what it has left for a bot
};
