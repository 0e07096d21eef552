/*
 * Keeps finished pictures in a map and drops them by last use once their bytes pass the limit. One
 * mutex guards the map, both order lists, the byte count and the set of reported paths. It's
 * released while a picture is being made, so that making one can ask for others. Files go the same
 * way, as pictures of the SOURCE group.
 */
#include "avatar/picture_cache.h"

static size_t bytes_of(const SharedImage& image) {
  return image ? image->memory() : 0;
}

PictureCache::PictureCache(const Files& resources, size_t most_bytes)
    : _resources(resources), _most_bytes(most_bytes) {}

SharedImage PictureCache::get(const PictureKey& key, const std::function<SharedImage()>& make) {
  std::unique_lock lock(_mutex);
  // After waking, the key is looked up afresh: the picture may already have been dropped again,
  // and then this thread makes it itself.
  for (auto it = _entries.find(key); it != _entries.end(); it = _entries.find(key)) {
    Entry& entry = it->second;
    if (entry.ready) {
      Order& order = order_of(key.group);
      order.splice(order.begin(), order, entry.place);
      return entry.image;
    }
    _made.wait(lock);
  }
  _entries[key];  // for others to see that it's being made
  lock.unlock();
  SharedImage image = Image::trimmed(make());
  lock.lock();
  keep(key, image);
  lock.unlock();
  _made.notify_all();
  return image;
}

// The caller holds the lock. A null picture is kept too, at no bytes, so a missing file isn't read
// at every request.
void PictureCache::keep(const PictureKey& key, SharedImage image) {
  _bytes += bytes_of(image);
  Order& order = order_of(key.group);
  order.push_front(key);
  _entries[key] = {std::move(image), true, order.begin()};
  make_room(_most_bytes);
}

void PictureCache::make_room(size_t most_bytes) {
  while (_bytes > most_bytes && !(_intermediates.empty() && _shown.empty()))
    drop(_intermediates.empty() ? _shown.back() : _intermediates.back());
}

void PictureCache::drop(const PictureKey& key) {
  const auto it = _entries.find(key);
  _bytes -= bytes_of(it->second.image);
  // The place is copied before its entry goes, and the list node goes last, because the key may be
  // a reference into that very node.
  const Order::iterator place = it->second.place;
  _entries.erase(it);
  order_of(place->group).erase(place);
}

SharedImage PictureCache::load(const std::string& path) {
  return read(path, true);
}
SharedImage PictureCache::load_if_any(const std::string& path) {
  return read(path, false);
}
SharedImage PictureCache::read(const std::string& path, bool expected) {
  return get({PictureGroup::SOURCE, path}, [&]() -> SharedImage {
    std::string content;
    const Found found = _resources.read(path, content);
    const SharedImage image = found == READ ? Image::read(content) : nullptr;
    if (!image && (expected || found != MISSING)) complain(path);
    return image;
  });
}

void PictureCache::complain(const std::string& path) {
  const std::lock_guard lock(_mutex);
  if (_missed.insert(path).second)
    log_line("[PilotAvatarComposer] Recurso de imagem ausente ou inválido: " + path);
}

bool PictureCache::holds_any(PictureGroup group) const {
  const std::lock_guard lock(_mutex);
  return std::ranges::any_of(
      _entries, [group](const auto& it) { return it.first.group == group && it.second.image; });
}

size_t PictureCache::bytes() const {
  const std::lock_guard lock(_mutex);
  return _bytes;
}

void PictureCache::clear_intermediates() {
  clear(PictureGroup::SOURCE, PictureGroup::PILOT);
  const std::lock_guard lock(_mutex);
  // With the default limit of 128,000,000 bytes, shown pictures are dropped here, the longest
  // unused first, until 64,000,000 or less are left.
  make_room(_most_bytes / 2);
}
void PictureCache::clear_outfits() {
  clear(PictureGroup::HEAD, PictureGroup::CARD_PILOT);
}
void PictureCache::clear() {
  clear(PictureGroup::SOURCE, PictureGroup::ITEM_ICON);
}
// The range follows the order of PictureGroup, so the position of a new group decides which clears
// reach it. Pictures still being made are passed over, as they have no place in a list yet.
void PictureCache::clear(PictureGroup first, PictureGroup last) {
  const std::lock_guard lock(_mutex);
  std::vector<PictureKey> going;
  for (const auto& [key, entry] : _entries)
    if (entry.ready && key.group >= first && key.group <= last) going.push_back(key);
  for (const PictureKey& key : going) drop(key);
}

size_t PictureCache::Hash::operator()(const PictureKey& key) const {
  uint64_t all = uint64_t(key.group);
  // The factor makes the position count: starting from zero, 1 then 2 gives 133, but 2 then 1
  // gives 263.
  for (const int part :
       {key.mobile.index(),
        key.loadout.head.index(),
        key.loadout.body.index(),
        key.loadout.face.index(),
        key.loadout.back.index(),
        int(key.loadout.gender),
        int(key.face),
        key.variant})
    all = all * 131 + uint64_t(part);
  return std::hash<uint64_t>()(all) ^ std::hash<std::string>()(key.path);
}
