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

// The screen around a match. It owns what shows the match, what makes it heard and what pays its player, and
// hands it the stage's fixed steps. It has no rules: the same match goes on alike without it.
class BattleArena : public Widget {
 public:
  // What has to be ready before it's seen.
  static std::vector<std::string> pictures(const MatchSetup&, const MapData&);
  static std::vector<PilotAvatarComposer::Seat> pilots(const MatchSetup&);

  BattleArena(const Services&, const MatchSetup&, const MapData&, const MakeBotMinds&);
  void mark_own(Seat seat) { _fighters->mark_own(seat); }  // also of one who only watches
  RoomMatch& join(RoomLink&);                              // whose match it is. Before it starts
  void start();  // whoever wants to hear of the first turn listens before

  Match& match() { return *_match; }
  BattleCamera& camera() { return *_camera; }
  const ThorUnit& satellite() const { return *_thor; }
  const BattleSounds& sounds() const { return *_sounds; }
  std::optional<Vec> place(Seat seat) const { return _fighters->place(seat); }  // as he's drawn

  // For the player's controls.
  void lay_in_world(std::function<Part()> sight) { _sight = std::move(sight); }  // around the mobiles
  void look_home(Seat);                                                          // to whom he steers
  void tell(Seat, const std::string& text, Colour);                              // over a mobile
  void announce_below(std::function<Vec()> top) { _column = std::move(top); }   // the middle of its upper end
  void announce_beside(std::function<Rect()> board);                            // what's told in the world
  void point_beside(std::function<Rect()> key) { _key = std::move(key); }       // which covers the signs
  void pin_satellite(std::function<std::optional<Rect>()> on_glass);            // wherever the view goes
  void say(Seat seat, const std::string& text) { _fighters->say(seat, text); }  // as its pilot
  double below_banners() const { return below_kills() + (_weather->is_telling() ? 46 : 0); }

  bool is_cut_in() const { return _cut_in->is_showing(); }  // a special shot's passes

  // With the last blow, play is over. It's seen once more, then the winners rejoice, and then it has ended.
  bool is_ending() const { return _is_ending; }
  Signal<> ended;

  // Of this device's player. Nothing: he only watches, and earns nothing.
  CombatBonuses* bonuses() { return _bonuses.get(); }
  MatchRewards* rewards() { return _rewards.get(); }

 private:
  Part picture() override;
  void leaving() override;
  Part signs(const Camera&) const;  // of what the glass doesn't show

  // All that is announced lies in one column: kills, then the weather, then what others tell. At the end
  // there's nothing above it any more, and the last victim must be seen below it.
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
  Task show_return(Seat seat);  // of somebody who has died

  struct LastBlow {
    Seat victim{0};
    std::optional<Seat> killer;  // nobody: it was his own fault
    Seconds when = -100;
  };
  Task show_end(std::optional<Team> winner), show_last_blow();
  void show_winners(Team);
  std::vector<Seat> standing(Team) const;
  void praise_hit(const Ledger::Damage&);
  void show_blast(const ProjectileBase&, const Blast&);
  std::optional<Vec> place_of_shot(int id) const;
  CameraTarget whose_turn() const, sight_of(Seat) const;
  Vec below_texts(Vec place) const;     // the view's middle, so that what rises over the place is read
  Vec below_numbers(Vec impact) const;  // likewise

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
  std::function<Rect()> _key;
  double _turns_damage = 0;
  Seconds _awarded_at = -100;   // a bonus, which has a banner too
  std::optional<Seat> _fallen;  // off the island, and soon back
  std::optional<Seat> _killer;  // of whoever is eliminated in this moment
  std::optional<Seat> _back;    // from the dead: the next turn is seen after him
  LastBlow _last_blow;
  bool _runs = false, _is_hidden = false, _is_ending = false;
  Seconds _thinks_in = -1, _time_to_think = 0;  // the frame, and what it has left for a bot
};
