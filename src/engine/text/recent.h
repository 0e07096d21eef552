#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace engine::inside {

// Keeps what was made for a text for as long as somebody asks for it now and then. Of two generations the
// older one goes whenever the younger one is full; whatever is asked for moves into the younger one.
template <class Value>
class Recent {
 public:
  explicit Recent(size_t most) : _most(most) {}

  Value* find(std::string_view key) {
    if (const auto it = _young.find(key); it != _young.end()) return &it->second.value;
    const auto it = _old.find(key);
    if (it == _old.end()) return nullptr;
    auto node = _old.extract(it);
    make_room(node.mapped().weight);
    return &_young.insert(std::move(node)).position->second.value;
  }
  Value& add(std::string_view key, Value value, size_t weight) {
    make_room(weight);
    return _young.emplace(key, Kept{std::move(value), weight}).first->second.value;
  }

 private:
  struct Kept {
    Value value;
    size_t weight;
  };
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  using Generation = std::unordered_map<std::string, Kept, Hash, std::equal_to<>>;

  void make_room(size_t weight) {
    if (_weight + weight > _most) _old = std::exchange(_young, {}), _weight = 0;
    _weight += weight;
  }

  size_t _most, _weight = 0;
  Generation _young, _old;
};

}  // namespace engine::inside
