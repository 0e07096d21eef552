#pragma once

#include "profile/cloud_sync.h"
#include "profile/room.h"
#include "profile/save_file.h"
#include "profile/services.h"

struct AbandonPenaltyResult {
  int trophies_delta = 0, coins_delta = 0;  // as asked for
  XpResult xp;
};

// The player's game: the profile, and the set-up of the next match. It keeps both clean, saves each change,
// and sees to it that the server's copy follows. Everything that a player owns is changed here and nowhere
// else.
class GlobalGame : public Living {
 public:
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Files& player_files;
    Device& device;
    Random& random;
    ProfileServer* server = nullptr;  // null: the game is played offline
    LiveConfig* live_config = nullptr;
    std::string old_save_key = {};         // under which older versions of the game sealed the save
    const PhoneIdentity* phone = nullptr;  // null: the game looks it up itself
    std::string nickname = {};             // of the player who is signed in
  };
  explicit GlobalGame(Surroundings);  // loads the save
  ~GlobalGame() override;             // and waits for the last one

  Signal<int, int, int, int> profile_stats_changed;  // gold, gems, level, XP
  Signal<> inventory_or_loadout_changed;
  Signal<WeatherConfig> live_weather_config_changed;

  const Profile& profile() const { return _profile; }
  const std::string& device_id() const { return _phone.device_id; }
  int coins() const { return _profile.numbers.coins; }
  int gems() const { return _profile.numbers.gems; }
  int trophies() const { return _profile.numbers.trophies; }
  int player_level() const { return _profile.progress().level; }
  int player_xp() const { return _profile.progress().xp; }  // within the level

  // Balances
  void add_coins(int amount);  // never below 0, like all others
  void add_gems(int amount, const std::string& reason = "recompensa");
  bool spend_gems(int amount, const std::string& reason = "compra");
  void add_trophies(int amount);

  // Levels
  XpResult apply_xp_delta_with_demotion(int xp_delta);
  XpResult apply_duel_xp_result(int opponent_level, bool won);
  AbandonPenaltyResult apply_match_abandon_penalty();  // only after claim_turn(match, MATCH_END) was true
  void count_finished_match();
  int get_default_bot_level_for_difficulty(int slot_offset = 0) const;
  int get_average_enemy_level() const;  // team B's, or what the player has set for all opponents
  void set_opponent_target_level(int level);

  // What the player takes along
  void select_character(MobileId);
  void set_secondary_character(MobileId);
  void set_equipped_battle_items(std::span<const BattleItemId>);
  void set_battle_item_slot(int slot_idx, BattleItemId);  // changes places if it lies in another slot

  // The pilot
  const AvatarLoadout& get_equipped_avatar() const { return _profile.avatar.loadout; }
  bool is_avatar_item_owned(AvatarItemId item) const { return _profile.owned_avatar_items.has(item); }
  bool buy_avatar_item(AvatarItemId);  // and wears it. An owned one costs nothing
  bool equip_avatar_item(AvatarItemId);
  void set_avatar_gender(Gender);
  void save_avatar_preset(int slot_index);
  void load_avatar_preset(int slot_index);  // as far as it's owned

  // Missions and the week's chests. missions() begins a new day where one is due.
  const Missions& missions();
  void record_mission_progress(MissionId, int amount = 1);
  RewardClaimResult claim_mission_reward(MissionId);
  RewardClaimResult claim_weekly_login_day(int day_idx);
  RewardClaimResult claim_weekly_extra_reward();

  // Settings. Volumes are set through the SoundManager.
  void set_haptics_enabled(bool);
  void set_battery_saver_mode(bool);
  void set_volumes(double bgm_percent, double sfx_percent);
  void set_match_rule_mode(MatchRuleMode);

  // The next match. Its entries may be edited in place.
  NextMatch next_match;
  std::string player_nickname;  // of the account; empty: none

  void setup_lobby_roster(int team_size, bool force_reset = false);
  OfflineTeamSwitchResult switch_local_player_team_offline();
  void randomize_bot_mobiles();
  void sync_bots_to_human_average_level();
  void configure_beginner_tutorial_match();
  void mark_tutorial_completed();

  // A match in progress. Until it ends, saves wait for moments when nothing moves. Lessons don't count, nor
  // do matches that the player only watches.
  void begin_match();
  bool is_in_match() const { return _in_match; }
  bool end_match();  // true for the first call alone, after which rewards are paid or the penalty is applied

  // Whether this turn still pays. Each turn of a room's match does so once, and so does its end, though a
  // game that was killed may see them again. Match 0 is kept by no server, so none of its turns comes twice.
  static constexpr int MATCH_END = 1'000'000'000;
  bool claim_turn(int64_t match, int turn);
  bool has_ended(int64_t match) const;  // the player has been paid for it, or has given it up

  // Rooms of the server
  void set_active_online_room(const std::string& room_id);
  void clear_active_online_room();
  Seat apply_vps_room_participants(const Record& room, const PlayerIdentity&);  // gives the player's seat

  // Saving. Each change is saved without being asked for; all of one frame are written together.
  void save_progress(bool trigger_cloud_sync = true);
  void flush_pending_save_now();

  // The server's copy. Whatever is asked for waits for what is under way. The profile is merged and signalled
  // before `done` is called.
  void sync_local_progress_to_cloud(bool immediate = false);
  void sync_profile_with_vps(std::function<void(bool synced)> done = {});
  // For all stores. A receipt is credited once, however often it's reported. `done` is called when that is on
  // the disk: then the store may forget the purchase.
  void verify_playstore_purchase(const StoreReceipt&, std::function<void(PurchaseResult)> done = {});
  void apply_cloud_sync_payload(const Record& profile);  // a sign-in's, once account() tells whose
  void replace_account(const std::string& lost);  // the server has lost it, and the player has made another
  void forget_account();  // it was deleted. Whoever else plays on this phone loses nothing

  WeatherConfig get_live_weather_config() const;

 private:
  void load_progress();
  void change(int Numbers<int>::* number, int by);
  void wear(AvatarItemId);
  RewardClaimResult pay(const RewardClaimResult&);
  Pilot pilot() const;
  void refresh_seats();
  void tell_stats();

  void write_soon();
  Task write_saves();
  Task write_profile();
  void wait_for_disk();

  void sync_soon();
  void begin_exchange();
  Task exchange_all();
  Task sync();
  Task check_purchase();
  void remember_receipt(const std::string& id);
  void switch_account(const std::string& account);
  bool merge(const Record& reply, bool (CloudSync::*into_profile)(const ServerProfile&));

  const Surroundings _around;
  const PhoneIdentity _phone;
  SaveFile _file;
  Profile _profile;
  CloudSync _cloud{_profile};

  Task _writing;
  int _changes = 0, _changes_written = 0;  // how many there were, and how many of them are on the disk
  bool _write_due = false, _sync_after_write = false, _last_write_worked = false;
  bool _in_match = false;

  struct Purchase {
    StoreReceipt receipt;
    std::function<void(PurchaseResult)> done;
  };
  std::vector<Purchase> _purchases;
  std::vector<std::function<void(bool)>> _when_synced;
  Task _exchange, _sync_soon;
  bool _sync_wanted = false;  // something has changed since the last one began
  bool _sync_due = false;     // it's wanted, and needn't wait for more changes
  SyncAnswer::Outcome _last_sync = SyncAnswer::UNKNOWN;
};
