/*
 * Hands out the memory in which a picture is described, and links its parts into a tree. Memory is
 * taken from blocks like a stack: a Picturing remembers how far it was used and goes back there at
 * its end, wiping what needs it but keeping the blocks. Each picture has a number, by which put
 * recognizes parts that belong to another one.
 */
#include "engine/tree/sketch.h"

#include "engine/tree/backstage.h"

namespace engine::inside {

namespace {

constexpr size_t BLOCK = 1 << 17;

struct Wipe {
  void (*wipe)(void*);
  void* it;
};
struct Memory {
  std::vector<std::pair<std::unique_ptr<std::byte[]>, size_t>> blocks;
  size_t block = 0, used = 0;
  std::vector<Wipe> wipes;
  unsigned picture = 0, pictures = 0;  // which is being made, and how many there were
};
Memory memory;  // of the one thread that makes pictures

void wipe_down_to(size_t count) {
  for (; memory.wipes.size() > count; memory.wipes.pop_back())
    memory.wipes.back().wipe(memory.wipes.back().it);
}

}  // namespace

// Sizes are rounded up to 16, so 40 bytes take 48 and the next piece stays aligned. What doesn't
// fit goes to the next block, and the rest of this one lies idle until the stack goes back.
void* picture_memory(size_t size, void (*wipe)(void*)) {
  size = (size + 15) / 16 * 16;
  if (memory.blocks.empty() || memory.used + size > memory.blocks[memory.block].second) {
    if (!memory.blocks.empty()) ++memory.block;
    memory.used = 0;
    const size_t wanted = std::max(size, BLOCK);
    if (memory.block == memory.blocks.size()) memory.blocks.emplace_back();
    // Nothing alive lies in blocks past the current one, so one that is too small can be replaced.
    if (auto& [bytes, room] = memory.blocks[memory.block]; room < wanted)
      bytes.reset(new std::byte[wanted]), room = wanted;
  }
  void* const it = &memory.blocks[memory.block].first[memory.used];
  memory.used += size;
  if (wipe) memory.wipes.push_back({wipe, it});
  return it;
}

unsigned picture_number() {
  return memory.picture;
}

// A nested picture goes on where the outer one stopped, under a number of its own: inside 7 it may
// be 8, and afterwards 7 counts again. 0 is outside every picture.
Picturing::Picturing()
    : _block(memory.block), _used(memory.used), _wipes(memory.wipes.size()), _outer(memory.picture) {
  if (!_outer) {  // parts that were made outside every picture
    wipe_down_to(0);
    _block = _used = _wipes = memory.block = memory.used = 0;
  }
  memory.picture = ++memory.pictures;
}

// Wiping comes first, while the memory still belongs to these objects. Nested ones must end in
// reverse order.
Picturing::~Picturing() {
  wipe_down_to(_wipes);
  memory.block = _block;
  memory.used = _used;
  memory.picture = _outer;
}

const Sketch* Picturing::picture(const Part& part) const {
  // Only the head of the list is local; the parts linked to it lie in picture memory and live
  // until this Picturing ends.
  Sketch all;
  put(&all, part);
  return all.first;
}

Sketch* sketch(const Place& place, AnyLook* look) {
  return sketched<Sketch>(place, look);
}

Sketch* sketch(const Keeper& keeper) {
  Sketch* const it = sketch(Place{});
  it->guest = Backstage::root(keeper);
  it->place.visible = it->guest;
  return it;
}

Sketch* sketch_list() {
  Sketch* const it = sketch(Place{});
  it->list = true;
  return it;
}

// A part that shows nothing takes a place, too, so that those after it keep theirs, and what they remember.
void put(Sketch* into, Part part, const void* known) {
  Sketch* it = Backstage::sketch(part);
  // The number is compared before anything in the sketch is read, since the memory of an earlier
  // picture may hold something else by now.
  if (it && Backstage::picture(part) != memory.picture) {
    complain("A part was kept from an earlier picture; it isn't shown.");
    it = nullptr;
  } else if (it && it->placed) {
    complain("A part was put in two places; only the first shows it.");
    it = nullptr;
  }
  if (!it) it = sketch({.visible = false});
  it->placed = true;
  if (known && !it->who) it->who = reinterpret_cast<size_t>(known);
  (into->last ? into->last->next : into->first) = it;
  into->last = it;
}

// Each trait goes in front, so the list runs from the last one put to the first.
void put(Sketch* into, Trait trait) {
  if (trait.who) into->who = trait.who;
  if (!trait.tell) return;
  trait.next = into->traits;
  into->traits = sketched<Trait>(trait);
}

void complain(const char* what) {
  static const char* last = nullptr;
  if (what != std::exchange(last, what)) log_line(what);
}

}  // namespace engine::inside
