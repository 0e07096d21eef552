/*
 * Holds the player's profile and decides when it goes to the disk and on to the server. Setters
 * change it and call save_progress(), which counts the change; write_saves() gathers what happens
 * until the next frame into one write, and syncs only after a write that worked. During a match,
 * ordinary saves wait for end_match() or for a flush, as when the game loses focus.
 * wait_for_disk() is the blocking way, for when the game goes to the background or ends. The
 * players of the next match are left to Rosters, which works on next_match.
 */
#include "profile/global_game.h"

// Beginning and end, the save, settings, and the next match.

using std::exchange;

// The save file is opened with the vault of _phone, so _phone must be declared, and thereby made,
// before _file.
GlobalGame::GlobalGame(Surroundings around)
    : Living(around.schedule),
      player_nickname(around.nickname),
      _around(around),
      _phone(
          around.phone ? *around.phone
                       : get_or_create_identity(around.player_files, around.device, around.random)),
      _file(around.player_files, _phone.vault, around.old_save_key) {
  // The roster needs the player's level and mobile from the profile, so loading comes first.
  load_progress();
  setup_lobby_roster(1, true);

  listen(around.device.focused, [this](bool is_focused) {
    if (!is_focused) flush_pending_save_now();
  });
  // These two write at once, while a lost focus only starts the task that waits for a frame.
  listen(around.device.background, [this](bool is_away) {
    if (is_away) wait_for_disk();
  });
  listen(around.device.closing, [this] { wait_for_disk(); });
  if (around.live_config)
    listen(around.live_config->weather_changed, [this](const WeatherConfig& weather) {
      live_weather_config_changed(weather);
    });
  sync_local_progress_to_cloud();
}

GlobalGame::~GlobalGame() {
  wait_for_disk();
}

void GlobalGame::load_progress() {
  const SaveFile::Content content = _file.read();
  const auto save = content.text.empty() ? std::nullopt : Record::read(content.text);
  if (save) {
    _profile = read_profile(*save);
    log_line(format_text(
        "Progresso carregado! Moedas: {}, Troféus: {}, Selecionado: {}, Gênero: {}",
        coins(),
        trophies(),
        _profile.selected_character->id,
        name_of(get_equipped_avatar().gender)));
  } else if (!content.text.empty()) {
    // There was a text, but no record could be read from it. The profile keeps its initial values,
    // and the file is set apart before anything is saved. An empty text counts as no save at all.
    _file.keep_aside();
  }
  missions();
  // An old save is written anew without asking for a sync, since the constructor starts one right
  // afterwards.
  if (save && content.is_old) save_progress(false);
}

// Saving

void GlobalGame::tell_stats() {
  profile_stats_changed(coins(), gems(), player_level(), player_xp());
}

// The count of changes is what tells later whether the disk is behind. A wish for a sync is kept
// until a write has worked, even if later calls don't ask for one. The new stats are told at once,
// also during a match.
void GlobalGame::save_progress(bool trigger_cloud_sync) {
  ++_changes;
  _sync_after_write |= trigger_cloud_sync;
  if (!_in_match) write_soon();
  tell_stats();
}

// Writes even during a match, and also if only a sync is still waiting.
void GlobalGame::flush_pending_save_now() {
  if (_changes != _changes_written || _sync_after_write) write_soon();
}

void GlobalGame::write_soon() {
  _write_due = true;
  // Only one task writes at a time. If it is already running, its loop sees _write_due and goes
  // round once more.
  if (!_writing.running()) _writing = write_saves();
}

Task GlobalGame::write_saves() {
  co_await next_frame(REAL);  // whatever else changes until then goes along
  while (exchange(_write_due, false)) {
    const bool wants_sync = exchange(_sync_after_write, false);
    co_await write_profile();
    // After a failed write the wish for a sync is put back. The loop doesn't try again by itself;
    // the next save or flush does.
    if (!_last_write_worked)
      _sync_after_write |= wants_sync;
    else if (wants_sync)
      sync_local_progress_to_cloud();
  }
}

Task GlobalGame::write_profile() {
  // Taken before the wait, together with the text: what changes while the disk works isn't in this
  // write and must still count as unwritten.
  const int change = _changes;
  _last_write_worked = co_await aside(_file.writing(written(_profile).written()));
  // wait_for_disk() may have stored a later state meanwhile. If this write began at change 5 and
  // that one stored 7, the count stays at 7.
  if (_last_write_worked) _changes_written = std::max(_changes_written, change);
  log_line(
      _last_write_worked
          ? "Progresso do jogador gravado com sucesso localmente."
          : format_text("Falha grave: Não foi possível gravar o save no caminho {}.", SAVE_FILE));
}

void GlobalGame::wait_for_disk() {
  // If the write fails, the counts still differ, so the next call tries again.
  if (_changes != _changes_written && _file.write(written(_profile).written())) _changes_written = _changes;
}

// Settings

void GlobalGame::set_haptics_enabled(bool enabled) {
  if (exchange(_profile.haptics_enabled, enabled) == enabled) return;
  // The choice is marked for the server, but this save starts no sync, so it goes with a later
  // upload.
  _cloud.mark_unconfirmed(HAPTICS_CHOSEN);
  save_progress(false);
}

void GlobalGame::set_battery_saver_mode(bool enabled) {
  _profile.battery_saver_mode = enabled;
  save_progress(false);
}

void GlobalGame::set_volumes(double bgm_percent, double sfx_percent) {
  constexpr double HEARD = 0.05;  // less isn't worth a save
  const double bgm = exchange(_profile.bgm_volume_percent, std::clamp(bgm_percent, 0.0, 100.0));
  const double sfx = exchange(_profile.sfx_volume_percent, std::clamp(sfx_percent, 0.0, 100.0));
  // A smaller change still holds in memory and is stored with the next save.
  if (std::abs(bgm - _profile.bgm_volume_percent) > HEARD ||
      std::abs(sfx - _profile.sfx_volume_percent) > HEARD)
    save_progress(false);
}

void GlobalGame::set_match_rule_mode(MatchRuleMode mode) {
  next_match.match_rule_mode = _profile.match_rule_mode = mode;
  save_progress();
}

void GlobalGame::set_opponent_target_level(int level) {
  _profile.opponent_target_level = std::clamp(level, 0, Ranks::MAX_LEVEL);
  save_progress();
}

WeatherConfig GlobalGame::get_live_weather_config() const {
  return _around.live_config ? _around.live_config->weather() : WeatherConfig();
}

// The next match

Pilot GlobalGame::pilot() const {
  const std::string name = trimmed(player_nickname);
  return {
      .nickname = name == SOMEBODY ? "" : name,
      .level = player_level(),
      .mobile = _profile.selected_character,
      .secondary_mobile = _profile.get_secondary_character(),
      .battle_items = _profile.equipped_battle_items,
      .avatar = get_equipped_avatar()};
}

void GlobalGame::refresh_seats() {
  Rosters::seat_local_player(next_match, pilot());
  // During a match the bots keep the levels with which they began.
  if (!_in_match) sync_bots_to_human_average_level();
}

void GlobalGame::setup_lobby_roster(int team_size, bool force_reset) {
  Rosters::setup_lobby_roster(next_match, pilot(), _around.random, team_size, force_reset);
}
OfflineTeamSwitchResult GlobalGame::switch_local_player_team_offline() {
  return Rosters::switch_local_player_team_offline(next_match, pilot(), _around.random);
}
void GlobalGame::randomize_bot_mobiles() {
  Rosters::randomize_bot_mobiles(next_match, pilot(), _around.random);
}
void GlobalGame::sync_bots_to_human_average_level() {
  Rosters::sync_bots_to_human_average_level(next_match, player_level());
}

void GlobalGame::configure_beginner_tutorial_match() {
  _profile.active_online_room_id.clear();
  _profile.active_online_room_ts = 0;
  Rosters::configure_beginner_tutorial_match(next_match, pilot(), _around.random);
}

void GlobalGame::mark_tutorial_completed() {
  _profile.tutorial_completed = true;
  next_match.is_tutorial_match = false;
  save_progress(false);
  // save_progress() alone would only count the change if a match is still on, so the write is
  // started here.
  flush_pending_save_now();
  sync_local_progress_to_cloud(true);
}

void GlobalGame::begin_match() {
  _in_match = true;
}

bool GlobalGame::end_match() {
  // A second call finds no match and returns false, so the caller can tell the real end from a
  // repeated one. The flag falls before the flush.
  if (!exchange(_in_match, false)) return false;
  flush_pending_save_now();
  return true;
}

// Lets each turn of a match count once, even after a restart if the claim was saved. After turn 3
// of match 7, turn 3 is refused and turn 4 granted; match 8 starts again from 0, so its turns must
// be above that. Only the latest match is remembered, and a match numbered 0 isn't checked at all.
bool GlobalGame::claim_turn(int64_t match, int turn) {
  if (match == 0) return true;
  const int before = match == _profile.claimed_match ? _profile.claimed_turn : 0;
  if (turn <= before) return false;
  _profile.claimed_match = match;
  _profile.claimed_turn = turn;
  save_progress(false);
  return true;
}

bool GlobalGame::has_ended(int64_t match) const {
  // The end is claimed like a turn, with MATCH_END as its number.
  return match != 0 && match == _profile.claimed_match && _profile.claimed_turn == MATCH_END;
}

// Rooms

// Called for each update of the room, often many times a second.
void GlobalGame::set_active_online_room(const std::string& room_id) {
  constexpr int64_t SAVED_EVERY = 10;  // seconds
  const std::string id = trimmed(room_id);
  if (id.empty() || id == "local_bot_room") return;
  int number = 0, length = 0;
  std::sscanf(id.c_str(), "room_%9d%n", &number, &length);
  // "room_12" gives 12 and a length of 7, the whole id. "room_12b" fails on the length and gets no
  // new label, but is still remembered below. Nine digits at most always fit an int.
  if (number >= 1 && size_t(length) == id.size()) {
    next_match.active_room_number = number;
    next_match.active_room_label = room_label(number);
  }
  const int64_t time = int64_t(_around.device.wall_clock());
  const bool is_known = id == _profile.active_online_room_id;
  // The same room is stored again only after ten seconds, or the frequent updates would each cause
  // a save. The absolute difference also lets the time be renewed when the clock was set far back.
  if (is_known && std::abs(time - _profile.active_online_room_ts) < SAVED_EVERY) return;
  _profile.active_online_room_id = id;
  _profile.active_online_room_ts = time;
  save_progress(false);
}

void GlobalGame::clear_active_online_room() {
  _profile.active_online_room_id.clear();
  _profile.active_online_room_ts = 0;
  // Offline, the room counts as number 1 again.
  next_match.active_room_number = 1;
  next_match.active_room_label = room_label(1);
  next_match.is_online_room_match = false;
  save_progress(false);
}

Seat GlobalGame::apply_vps_room_participants(const Record& record, const PlayerIdentity& me) {
  const RoomSnapshot room = read_room(record);
  // Remembered before merging, so the room's number and label are already set in next_match when
  // its participants come in.
  set_active_online_room(room.room_id);
  merge_room(next_match, room, me, _in_match);
  // Until the match begins, the player's own choices count: the room may know older ones.
  if (!_in_match && !room.is_playing) Rosters::seat_local_player(next_match, pilot());
  return next_match.local_player_slot_idx;
}
