/*
 * Keeps the blocked players in memory, in a file and on the server. What the player changes holds
 * at once, and waits among the unconfirmed changes, which are stored too, until the server accepts
 * it. Entries from the file and from the server both pass through `merge`, where an unconfirmed
 * change outweighs what comes in. `_changes` goes up with each change worth storing and `_stored`
 * is the count last written, so the file is behind whenever they differ.
 */
#include "social/block_list.h"

#include "profile/seat_names.h"
#include "social/nicknames.h"

constexpr const char* FILE_NAME = "orvalis_blocked_users.json";
constexpr int LONGEST_NAME = 48, LONGEST_ID = 200, MOST_ENTRIES = 5000;

static bool is_system(const std::string& key) {
  return key == "sistema";
}
static bool is_nobody(const std::string& key) {
  return is_nobodys_name(key) || is_system(key);
}

// The player's folder itself, as if it were a vault.
static std::shared_ptr<Files> borrowed(Files& files) {
  // The deleter does nothing because the folder belongs to the caller, who has to keep it for
  // longer than this list.
  return {&files, [](Files*) {}};
}

BlockList::BlockList(Schedule& schedule, const Device& device, Files& player_files, Api& api)
    : Living(schedule),
      _device(device),
      _player_files(player_files),
      _api(api),
      _file(borrowed(player_files), FILE_NAME) {
  load();
}

BlockList::~BlockList() {
  // Writes directly, without a task, whatever `store` hasn't recorded as written.
  if (_stored != _changes) _file.write(written());
}

// Questions

bool BlockList::is_blocked(const std::string& nickname, const std::string& device_id) const {
  if (_entries.empty() && _ids_without_name.empty()) return false;
  if (const std::string key = nickname_key(nickname); !key.empty() && _entries.contains(key)) return true;
  const std::string id = trimmed(device_id);
  // An empty id must not be compared, or it would match every entry whose device isn't known.
  if (id.empty()) return false;
  return std::ranges::count(_ids_without_name, id) ||
         std::ranges::any_of(_entries, [&](const auto& it) { return it.second.device_id == id; });
}

std::vector<BlockEntry> BlockList::get_blocked_entries() const {
  std::vector<BlockEntry> all;
  for (const auto& [key, entry] : _entries) all.push_back(entry);
  return all;
}

// Changes

bool BlockList::block_player(const std::string& nickname, const std::string& device_id) {
  const std::string name = extract_clean_nickname(nickname), key = nickname_key(nickname),
                    id = trimmed(device_id);
  // Names that stand for nobody, or for the system, can't be blocked, and leave no change behind.
  if (is_nobody(key)) return false;
  _entries[key] = {name, id, int64_t(_device.wall_clock())};
  add_change(key, name, id, true);
  return true;
}

// Other entries may hold the same device. They keep their names, but block it no more.
bool BlockList::unblock_player(const std::string& nickname) {
  const std::string key = nickname_key(nickname);
  const auto found = _entries.find(key);
  const bool was_blocked = found != _entries.end();
  if (was_blocked) {
    // Copied, since the entry it comes from is erased next.
    const std::string id = found->second.device_id;
    _entries.erase(found);
    std::erase(_ids_without_name, id);
    if (!id.empty())
      for (auto& [other, entry] : _entries)
        if (entry.device_id == id) entry.device_id.clear();
  }
  // Told even if the name wasn't blocked here, because the server's list may still have it. The
  // result speaks of this list only.
  if (!key.empty()) add_change(key, extract_clean_nickname(nickname), "", false);
  return was_blocked;
}

void BlockList::add_change(
    const std::string& key, const std::string& nickname, const std::string& device_id, bool is_block) {
  // Only the newest change of a name counts, so an older one that still waits is dropped.
  std::erase_if(_unconfirmed, [&](const Change& it) { return it.key == key; });
  // The number is the one that `store_soon` is about to give `_changes`, so it has to be taken
  // before that call. Numbers thus rise along the list, on which `send_changes` relies.
  _unconfirmed.push_back({key, nickname, device_id, is_block, _changes + 1});
  store_soon();
  // A run under way finds the new change by itself, as its number is higher than those already
  // sent.
  if (!_sending.running()) _sending = send_changes();
}

// The server

void BlockList::sync_from_server() {
  if (!_syncing.running()) _syncing = sync();
}

Task BlockList::sync() {
  while (_sending.running()) co_await next_frame(REAL);
  // A run that was under way may have passed over refused changes, so a fresh one tries all of
  // them before the list is asked for.
  _sending = send_changes();
  while (_sending.running()) co_await next_frame(REAL);
  Answer reply;
  for (int changes = -1; changes != _changes;) {  // the list may be older than a change made meanwhile
    changes = _changes;
    reply = co_await _api.ask(Route::BLOCKS);
    if (!reply.ok) co_return;
  }
  bool is_news = false;
  // Uses |= so that each item is merged, where || would stop at the first news. Entries that the
  // server doesn't list stay.
  for (const Record& item : reply.data.list("blocks", MOST_ENTRIES)) is_news |= merge(item);
  if (is_news) store_soon();
}

Task BlockList::send_changes() {
  // The highest number tried in this run. It lets the loop pass a refused change, which stays in
  // the list for the next run.
  int sent = 0;
  while (true) {
    const auto next = std::ranges::find_if(_unconfirmed, [&](const Change& it) { return it.number > sent; });
    if (next == _unconfirmed.end()) co_return;
    // A copy, since the list may change while the reply is awaited.
    const Change change = *next;
    sent = change.number;
    Record question = Record().set("blocked_nickname", change.nickname);
    if (change.is_block) question.set("blocked_device_id", change.device_id);
    const Answer reply = co_await _api.ask(change.is_block ? Route::BLOCK : Route::UNBLOCK, question);
    if (!reply.status) co_return;  // the server can't be reached
    if (!reply.ok) continue;
    // If change 5 was replaced by 6 during the wait, nothing is erased here, and the loop goes on
    // to send 6.
    if (!std::erase_if(_unconfirmed, [&](const Change& it) { return it.number == change.number; })) continue;
    store_soon();
  }
}

// The file

bool BlockList::merge(const Record& item) {
  // An item is either a bare name or a record, whose fields may go by two sets of names.
  const bool is_name = item.kind(nullptr) == Record::TEXT;
  if (!is_name && item.kind(nullptr) != Record::RECORD) return false;
  const auto text = [&](const char* key, const char* otherwise, int most) {
    return trimmed(item.text(item.has(key) ? key : otherwise, "", most));
  };
  const std::string label =
      is_name ? item.text(nullptr, "", LONGEST_NAME) : text("blocked_nickname", "nickname", LONGEST_NAME);
  std::string id = is_name ? "" : text("blocked_device_id", "device_id", LONGEST_ID);
  const std::string key = nickname_key(label);
  // The player's own change is newer than what comes in. Without this, a name just unblocked would
  // return with the server's list.
  if (std::ranges::any_of(_unconfirmed, [&](const Change& it) { return it.key == key; })) return false;
  // Without a usable name only the device can be blocked, and each id is kept once.
  if (key.empty() || is_system(key)) {
    if (id.empty() || std::ranges::count(_ids_without_name, id)) return false;
    _ids_without_name.push_back(id);
    return true;
  }
  const auto known = _entries.find(key);
  // An item without a device doesn't wipe out the one already known.
  if (known != _entries.end() && id.empty()) id = known->second.device_id;
  // A different spelling or time is taken over too, but doesn't count as a reason to store.
  const bool is_news = known == _entries.end() || known->second.device_id != id;
  const double now = _device.wall_clock();
  const double when = is_name ? now : item.number("blocked_at_unix", now, 0, 1e12);
  _entries[key] = {extract_clean_nickname(label), id, int64_t(when)};
  return is_news;
}

void BlockList::load() {
  std::string text;
  const Found found = _file.read(text);
  if (found == BROKEN) _player_files.keep_aside(FILE_NAME);
  if (found != READ || trimmed(text).empty()) return;
  const auto record = Record::read(text);
  // Three shapes are accepted: a bare list, for which the key is null, or a record with either of
  // two names for its list.
  const char* const key = !record || record->kind(nullptr) == Record::LIST ? nullptr
                          : record->has("blocked_users")                   ? "blocked_users"
                                                                           : "blocks";
  if (!record || record->kind(key) != Record::LIST) {
    log_line(format_text("BlockList: {} makes no sense, and is kept aside.", FILE_NAME));
    _player_files.keep_aside(FILE_NAME);
    return;
  }
  // Has to come before the untold changes are read, since `merge` skips each name that has one,
  // and its entry would be lost.
  for (const Record& item : record->list(key, MOST_ENTRIES)) merge(item);
  if (!key) return;
  // They are numbered anew in the order of the file. Nothing is sent yet: the next change or sync
  // does that.
  for (const Record& item : record->list("untold", MOST_ENTRIES)) {
    const std::string name = extract_clean_nickname(item.text("nickname", "", LONGEST_NAME));
    if (!name.empty())
      _unconfirmed.push_back(
          {nickname_key(name),
           name,
           item.text("device_id", "", LONGEST_ID),
           item.flag("is_blocked", true),
           ++_changes});
  }
  // What was just read is in the file already, so it needn't be written again.
  _stored = _changes;
}

std::string BlockList::written() const {
  std::vector<Record> entries, untold;
  for (const auto& [key, entry] : _entries)
    entries.push_back(Record()
                          .set("nickname", entry.nickname)
                          .set("normalized_nickname", key)
                          .set("device_id", entry.device_id)
                          .set("blocked_at_unix", double(entry.blocked_at_unix)));
  for (const Change& it : _unconfirmed)
    untold.push_back(
        Record().set("nickname", it.nickname).set("device_id", it.device_id).set("is_blocked", it.is_block));
  return Record()
      .set("version", 1)
      .set("updated_at_unix", std::floor(_device.wall_clock()))
      .set("blocked_users", entries)
      .set("untold", untold)
      .written();
}

void BlockList::store_soon() {
  ++_changes;
  // One task is enough, since it goes on until it has caught up.
  if (!_storing.running()) _storing = store();
}

Task BlockList::store() {
  while (_stored != _changes) {
    // Taken together with the text, before the wait. If `_changes` goes from 7 to 8 during the
    // writing, `_stored` becomes 7 and another round follows. After a failure it stays behind, so
    // the next change or the destructor tries again.
    const int changes = _changes;
    if (!co_await aside<bool>(_file.writing(written()))) co_return;  // then it holds for this run
    _stored = changes;
  }
}
