#pragma once

#include <condition_variable>
#include <list>
#include <mutex>
#include <set>
#include <unordered_map>

#include "avatar/outfits.h"
#include "engine/core/files.h"
#include "engine/core/image.h"

using SharedImage = std::shared_ptr<const Image>;  // null: there is no such picture

enum class PictureGroup : uint8_t {
  // What only serves to make others: first the art, then what an outfit makes of it.
  SOURCE,
  FITTED_ITEM,
  HEAD,
  HEAD_RIM,
  PILOT,
  // What screens show of an outfit.
  PORTRAIT,
  PILOT_WITHOUT_BACK,
  BACK,
  MOUNTED_PILOT,
  MOUNTED_PILOT_WITHOUT_BACK,
  MOUNTED_BACK,
  VEHICLE,
  UI_CHASSIS,
  UI_BACK,
  UI_PILOT,
  CARD_BACK,
  CARD_PILOT,
  // What they show of a mobile or an item alone.
  CHASSIS,
  COCKPIT,
  ITEM_ICON,
};

struct PictureKey {  // names what the picture depends on, and nothing else
  PictureGroup group;
  std::string path = {};
  MobileId mobile = "toy_soldier";
  AvatarLoadout loadout = {};
  PilotExpressionState face = PilotExpressionState::IDLE;
  int variant = 0;
  bool operator==(const PictureKey&) const = default;
};

// All pictures of pilots and mobiles, made once and shared by screens and workers. Their bytes have one
// limit: first goes what only served to make others, then what nobody has asked for the longest time.
// Whatever is still shown somewhere stays alive there.
class PictureCache {
 public:
  static constexpr size_t MOST_BYTES = 128'000'000;

  explicit PictureCache(const Files& resources, size_t most_bytes = MOST_BYTES);

  // Makes what isn't there; if another thread is making it, waits for that. `make` may ask for other
  // pictures, but not for one that needs this one.
  SharedImage get(const PictureKey&, const std::function<SharedImage()>& make);

  SharedImage load(const std::string& path);         // complains once of one that is missing or damaged
  SharedImage load_if_any(const std::string& path);  // complains only of a damaged one

  bool holds_any(PictureGroup) const;
  size_t bytes() const;
  void clear_intermediates();  // all that only serves to make others, and what was shown long ago
  void clear_outfits();        // all that is derived from what pilots wear
  void clear();

 private:
  struct Hash {
    size_t operator()(const PictureKey&) const;
  };
  using Order = std::list<PictureKey>;  // the latest first
  struct Entry {
    SharedImage image = nullptr;
    bool ready = false;
    Order::iterator place = {};
  };

  SharedImage read(const std::string& path, bool expected);
  void complain(const std::string& path);
  Order& order_of(PictureGroup group) { return group <= PictureGroup::PILOT ? _intermediates : _shown; }
  void keep(const PictureKey&, SharedImage);
  void make_room(size_t most_bytes);
  void drop(const PictureKey&);
  void clear(PictureGroup first, PictureGroup last);

  const Files& _resources;
  const size_t _most_bytes;
  mutable std::mutex _mutex;
  std::condition_variable _made;
  std::unordered_map<PictureKey, Entry, Hash> _entries;
  Order _intermediates, _shown;
  std::set<std::string> _missed;
  size_t _bytes = 0;
};
