/*
 * Plays the game at random by looking up what can be pressed now and choosing mostly among that.
 * acts() draws one deed, and targets() finds for each part that takes presses a point where it
 * would really get the touch. Counts kept by name steer the monkey to what it has pressed least.
 * Its choices come from the caller's Random, and time passes through the caller's function, so the
 * same seed can repeat a run.
 */
#pragma once

#include "engine/rehearsal.h"
#include "engine/tree/show.h"
#include "engine/tree/touch.h"

// Presses, drags and types at random, mostly on what reacts to it, and there on what was pressed least so
// far.
class Monkey {
 public:
  Monkey(std::string name, const App& app, Random& random, std::function<void(Seconds)> plays)
      : _name(std::move(name)), _app(app), _random(random), _plays(std::move(plays)) {}

  std::vector<std::string> words;  // to type
  std::string written;             // in the text fields, when any were last seen
  // Raised by presses, waves and held keys, but not by rests(), goes_away() or fills().
  // Player::check_scene() tells by it how long nobody has done a thing.
  int deeds = 0;

  void acts() {
    // Of 24 draws, 0 to 2 rest, wave or go away, 3 and 4 hold a key, and the other 19 press
    // something.
    const int deed = _random.pick(24);
    if (deed == 0) return rests(_random.between(1, 25));
    if (deed == 1) return waves();
    if (deed == 2) return goes_away();
    if (deed < 5) return holds(Key(_random.pick(NO_KEY)), _random.pick(2) ? 0.05 : _random.between(0, 2));
    presses_something();
  }

  // The first of these that can be pressed now.
  bool presses_one_of(std::span<const char* const> texts) {
    const std::vector<Target> targets = this->targets();
    // The order of the texts decides, not that of the targets: a later text is tried only when no
    // target holds an earlier one. Parts of words match too.
    for (const std::string text : texts)
      for (const Target& it : targets)
        if (it.words.find(text) != std::string::npos) return presses(it), true;
    return false;
  }
  bool can_press(const char* text) {
    return std::ranges::any_of(
        targets(), [&](const Target& it) { return it.words.find(text) != std::string::npos; });
  }
  // The number counts just the fields that targets() returns, in its order. One that doesn't exist
  // is passed over silently.
  void fills(int field, const std::string& text) {  // counted from the first
    std::vector<Target> fields = targets();
    std::erase_if(fields, [](const Target& it) { return !it.is_typed; });
    if (field >= int(fields.size())) return;
    _app.stage.press(fields[size_t(field)].at), _app.stage.release();
    // Enough backspaces for up to 40 letters; the old text isn't looked at.
    for (int i = 0; i < 40; ++i) _app.stage.type("\b");
    _app.stage.type(text);
    _plays(0.1);
  }
  void holds(Key key, Seconds time) {
    ++deeds;
    log(format_text("holds key {} for {:.1f} s", int(key), time));
    _app.stage.press(key);
    _plays(time);
    _app.stage.release(key);
    _plays(0.1);
  }
  void rests(Seconds time) {
    log(format_text("rests for {:.1f} s", time));
    _plays(time);
  }
  void log(const std::string& deed) const { log_line("🐒 " + _name + " " + deed); }

 private:
  struct Target {
    Vec at;
    std::string words;
    bool is_tapped, is_typed;
  };

  // What a finger would reach, each at a place where nothing lies over it.
  std::vector<Target> targets() {
    using namespace engine::inside;
    Theatre& theatre = Backstage::theatre(_app.stage);
    show_now(_app.stage);
    const std::vector<SeenPart>& parts = parts_seen(theatre);
    std::vector<Target> targets;
    for (const SeenPart& part : parts) {
      const Node& node = *part.node;
      if (!part.enabled || !node.on || !node.on->takes_presses()) continue;
      const Rect seen = seen_of(theatre, part);
      // Draws two numbers for each part that takes presses. Even can_press() therefore moves the
      // shared Random on, and one more call to it changes all that a seed does afterwards.
      const Vec at = {seen.x + seen.w * _random.between(0, 1), seen.y + seen.h * _random.between(0, 1)};
      // Solid parts stop a touch though they don't react to it, so they count here as well.
      const auto takes = [&](const SeenPart& it) {
        return (it.node->place.solid || (it.node->on && it.node->on->takes_presses())) &&
               hits(theatre, it, at);
      };
      const auto reversed = parts | std::views::reverse;
      // Searched from the last part to the first, as later ones lie on top. If another part would
      // take the touch at this point, the node is left out this time, but another random point may
      // find it.
      const auto taker = std::ranges::find_if(reversed, takes);
      if (taker != reversed.end() && taker->node == &node)
        targets.push_back({at, words_of(node), bool(node.on->tap), bool(node.on->typing)});
    }
    note_fields(targets);
    return targets;
  }
  static std::string words_of(const engine::inside::Node& node) {
    // A node's own words come first, then those of its children, so a button is found by the label
    // inside it.
    std::string words = node.look && node.shown ? node.shown->drawing.said() : "";
    for (const auto* it = node.first; it; it = it->next) words += " " + words_of(*it);
    return words;
  }

  void note_fields(const std::vector<Target>& targets) {
    // Without a field on the screen the last texts stay, because check_account() needs them after
    // the sign-in form has gone.
    if (std::ranges::none_of(targets, &Target::is_typed)) return;
    written.clear();
    for (const Target& it : targets)
      if (it.is_typed) written += it.words + "\n";
  }

  void presses_something() {
    const std::vector<Target> targets = this->targets();
    if (targets.empty()) return rests(0.3);
    const Target* least_pressed = nullptr;
    // Four draws, perhaps of the same target, and the one with the fewest presses wins. A tie
    // keeps the earlier draw.
    for (int i = 0; i < 4; ++i) {
      const Target& it = targets[size_t(_random.pick(int(targets.size())))];
      if (!least_pressed || _pressed[name_of(it)] < _pressed[name_of(*least_pressed)]) least_pressed = &it;
    }
    presses(*least_pressed);
  }

  // Without its numbers, which change. How it ends says what it does: "Elmo Aviador COMPRAR".
  static std::string name_of(const Target& it) {
    constexpr size_t ENOUGH = 12;
    std::string name = it.words;
    std::erase_if(name, [](char letter) { return (letter >= '0' && letter <= '9') || letter == '.'; });
    // Parts without words are told apart by squares of 80: one pressed at 410, 250 is called "5,
    // 3".
    if (trimmed(name).empty()) return format_text("{}, {}", int(it.at.x) / 80, int(it.at.y) / 80);
    // Counted from the end, so "Elmo Aviador COMPRAR" becomes "ador COMPRAR".
    return name.size() > ENOUGH ? name.substr(name.size() - ENOUGH) : name;
  }

  void presses(const Target& it) {
    ++deeds, ++_pressed[name_of(it)];
    std::string words = trimmed(it.words).substr(0, 60);
    std::ranges::replace(words, '\n', ' ');
    log(format_text("presses \"{}\" at {:.0f}, {:.0f}", words, it.at.x, it.at.y));
    Stage& stage = _app.stage;
    stage.press(it.at);
    if (it.is_typed) {
      stage.release();
      // Two times in three a word is added to a field that shows text; otherwise backspaces are
      // typed.
      stage.type(words[0] && _random.pick(3) ? one_of(this->words) : "\b\b\b\b\b\b\b\b\b\b\b\b\b\b\b\b");
    } else if (!it.is_tapped) {
      // What takes presses but has neither tap nor typing is dragged, up to 8 times, with the
      // finger still down.
      for (int i = _random.pick(9); i > 0; --i)
        stage.drag({_random.between(-40, 40), _random.between(-40, 40)}), _plays(_random.between(0, 0.3));
    }
    stage.release();
    if (_random.pick(9) == 0) stage.press(it.at), stage.release();  // twice
    _plays(_random.between(0.05, 0.8));
  }
  void waves() {
    const Vec glass = _app.stage.glass();
    const Vec at = {_random.between(0, glass.x), _random.between(0, glass.y)};
    ++deeds;
    log(format_text("waves at {:.0f}, {:.0f}", at.x, at.y));
    const int finger = _random.pick(2);
    _app.stage.press(at, finger);
    for (int i = _random.pick(6); i > 0; --i)
      _app.stage.drag({_random.between(-200, 200), _random.between(-200, 200)}, finger), _plays(0.05);
    _app.stage.release(finger);
    if (_random.pick(3) == 0) _app.stage.wheel(_random.pick(9) - 4, at);
    _plays(0.1);
  }
  void goes_away() {  // and comes back, perhaps with the phone turned
    log("goes away");
    // Remembered, so that the same change is undone on return: background or mere loss of focus.
    const bool is_away = _random.pick(2);
    is_away ? _app.device.background(true) : _app.device.focused(false);
    _app.stage.cancel_all();
    _plays(_random.between(0, 3));
    is_away ? _app.device.background(false) : _app.device.focused(true);
    if (_random.pick(3) == 0) _app.stage.resize({_random.between(1280, 1700), 720});
    _plays(0.1);
  }
  const std::string& one_of(const std::vector<std::string>& all) {
    return all[size_t(_random.pick(int(all.size())))];
  }

  const std::string _name;
  const App _app;
  Random& _random;
  const std::function<void(Seconds)> _plays;
  std::map<std::string, int> _pressed;
};
