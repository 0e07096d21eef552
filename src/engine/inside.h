#pragma once

// The insides of paint.h and widget.h, which the compiler must see. Nothing here is for use.

#include <cstring>
#include <ranges>

#include "engine/core/life.h"

// clang-format off
namespace engine { class Painter; class Part; struct Place; }
namespace engine::inside {
struct Sketch;    // a part as picture() has just described it, in memory that is used again
struct Node;      // a part as it's kept from picture to picture
struct Root;      // the node in which a widget's picture lies
struct Name;      // by which a Spot finds a node
struct Reactions; // what a node does when it's touched
struct Recorder;  // notes what a look paints
struct Theatre; struct Touch;
struct Backstage; // what the tree's own sources may do with widgets, parts and stages

// Field by field, so that nobody has to write a comparison for a look.
struct Anything { template <class T> operator T() const; };
template <class T, class... Fields>
consteval int count_fields() {
  if constexpr (requires { T{Fields{}..., Anything{}}; }) return count_fields<T, Fields..., Anything>();
  return sizeof...(Fields);
}
template <class T>
auto fields(const T& t) {
  constexpr int COUNT = count_fields<T>();
  static_assert(COUNT <= 18, "A look with so many fields needs an operator==, or fewer fields.");
#define F(count, ...) if constexpr (COUNT == count) { const auto& [__VA_ARGS__] = t; return std::tie(__VA_ARGS__); } else
  F(1, a) F(2, a, b) F(3, a, b, c) F(4, a, b, c, d) F(5, a, b, c, d, e) F(6, a, b, c, d, e, f)
  F(7, a, b, c, d, e, f, g) F(8, a, b, c, d, e, f, g, h) F(9, a, b, c, d, e, f, g, h, i)
  F(10, a, b, c, d, e, f, g, h, i, j) F(11, a, b, c, d, e, f, g, h, i, j, k)
  F(12, a, b, c, d, e, f, g, h, i, j, k, l) F(13, a, b, c, d, e, f, g, h, i, j, k, l, m)
  F(14, a, b, c, d, e, f, g, h, i, j, k, l, m, n) F(15, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o)
  F(16, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p) F(17, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q)
  F(18, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r) return std::tuple<>();
#undef F
}
template <class T>  // Equal bytes are equal values. Others may be too: what lies between fields says nothing
bool same_bytes(const T& a, const T& b) {
  return std::is_trivially_copyable_v<T> && sizeof(T) > 24 && !std::memcmp((const void*)&a, (const void*)&b, sizeof(T));
}
template <class T>
bool same(const T& a, const T& b) {
  static_assert(Lasting<T>, "A look holds values: what changes behind a pointer would go unseen.");
  if (same_bytes(a, b)) return true;
  const auto both = [](const auto& x, const auto& y) { return same(x, y); };
  if constexpr (std::ranges::range<T> && !std::same_as<T, std::string>) return std::ranges::equal(a, b, both);
  else if constexpr (std::equality_comparable<T>) return a == b;
  else return std::apply([&](const auto&... x) {
    return std::apply([&](const auto&... y) { return (same(x, y) && ...); }, fields(b));
  }, fields(a));
}
struct AnyLook {  // whose type is no longer known
  virtual ~AnyLook() = default;
  virtual bool same(const AnyLook& other) const = 0;
  virtual AnyLook* kept() = 0;  // moves out of the picture's memory, into memory of its own
  virtual void paint(const Painter& p) const = 0; virtual Vec least(const Painter& p) const = 0;
  virtual bool has_least() const = 0;
  virtual float sinks() const = 0;
};
template <class L>
struct LookOf final : AnyLook {
  L look;
  explicit LookOf(L look) : look(std::move(look)) {}
  bool same(const AnyLook& other) const override {
    const auto* it = dynamic_cast<const LookOf*>(&other);
    return it && inside::same(look, it->look);
  }
  AnyLook* kept() override { return new LookOf(std::move(look)); }
  void paint(const Painter& p) const override { look.paint(p); }
  Vec least(const Painter& p) const override {
    if constexpr (requires { look.least(p); }) return look.least(p);
    return {};
  }
  bool has_least() const override { return requires(const L& it, Painter p) { it.least(p); }; }
  float sinks() const override {
    if constexpr (requires { look.sinks(); }) return float(look.sinks());
    return 0;
  }
};
// The pictures' memory. What lies there is wiped once the picture has been compared with the one before.
void* picture_memory(size_t size, void (*wipe)(void*));
template <class T, class Owning = T>  // the second: what of it has to be wiped, if anything
T* sketched(auto&&... with) {
  static_assert(alignof(T) <= 16);
  void (*wipe)(void*) = nullptr;
  if constexpr (!std::is_trivially_destructible_v<Owning>) wipe = [](void* old) { static_cast<T*>(old)->~T(); };
  return new (picture_memory(sizeof(T), wipe)) T{std::forward<decltype(with)>(with)...};
}
struct Closure {  // something to do that lies there, whose type is no longer known
  struct Kind {
    size_t size;
    void (*move)(void* to, void* from), (*wipe)(void*);  // null: its bytes are all there is to it
    void (*function)(const void* closure, void* function);  // makes a std::function of it
  };
  const Kind* kind = nullptr; void* it = nullptr;
};
template <class T, class... Values>
inline constexpr Closure::Kind KIND = {
  sizeof(T),
  std::is_trivially_copyable_v<T> ? nullptr : [](void* to, void* from) { new (to) T(std::move(*static_cast<T*>(from))); },
  std::is_trivially_destructible_v<T> ? nullptr : [](void* it) { static_cast<T*>(it)->~T(); },
  [](const void* it, void* function) {
    *static_cast<std::function<void(Values...)>*>(function) = *static_cast<const T*>(it);
  }
};
struct Trait {  // tells a node what its part does beside being seen
  void (*tell)(Reactions&, void* it) = nullptr; void* it = nullptr; Trait* next = nullptr;
  size_t who = 0;  // instead: who the part is
};

unsigned picture_number();
Sketch* sketch(const Place&, AnyLook* look = nullptr);
Sketch* sketch(const Keeper&); Sketch* sketch_list();
void put(Sketch* into, Part, const void* known = nullptr), put(Sketch* into, Trait);
template <class Record>
const void* kept_or_pointed_to(const Record& record) {  // null: nothing
  if constexpr (std::convertible_to<Record, const void*>) return record;
  else if constexpr (requires { { record.get() } -> std::convertible_to<const void*>; }) return record.get();
  else if constexpr (std::derived_from<Record, Keeper>) return record.operator->();
  else return nullptr;
}
template <class L>
AnyLook* any_look(L look) { return sketched<LookOf<L>, L>(std::move(look)); }
template <class Thing>
concept Content = std::convertible_to<Thing, Part> || std::convertible_to<Thing, Trait>;
}  // namespace engine::inside
