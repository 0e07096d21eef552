#pragma once

#include "engine/core/life.h"

namespace engine {

struct Day {
  int year = 1970, month = 1, day = 1;
  bool operator==(const Day&) const = default;
};

struct Device {  // what the machine offers beside a glass, a loudspeaker and a network
  virtual ~Device() = default;
  virtual void vibrate(Seconds) = 0;
  virtual void open_link(const std::string& url) = 0;  // web and mail addresses; others are refused
  virtual void limit_frames(int a_second) = 0;         // 0: as many as the glass shows
  virtual void close() = 0;                            // ends the game
  virtual void copy(const std::string& text) = 0;      // for the player to paste elsewhere
  virtual int refresh_rate() const = 0;
  virtual Edges safe_area() const = 0;  // how far notch and corners reach into the glass, in its pixels
  virtual double keyboard() const { return 0; }  // how far the on-screen one reaches up, likewise
  virtual double wall_clock() const = 0;         // seconds since 1970
  virtual Seconds stopwatch() const = 0;         // for work that may take only so long
  virtual Day local_day() const = 0;
  virtual std::string unique_id() const = 0;    // empty: the system tells none
  virtual std::string system_name() const = 0;  // "Linux"
  virtual std::string system_version() const = 0;
  virtual std::string model() const = 0;                    // "Moto G54"; empty: the system tells none
  virtual std::string locale() const = 0;                   // "pt_BR"
  virtual std::string setting(const char* name) const = 0;  // from the program's environment; empty: none

  Signal<bool> focused;     // false: another window lies before it
  Signal<bool> background;  // true: it isn't seen, and may end there at any moment
  Signal<> closing;         // the last that is heard
};

struct ScriptedDevice : Device {  // for tests
  int vibrations = 0, frame_limit = 0;
  std::vector<std::string> links;
  std::string copied;
  bool closed = false;
  Edges safe = {};
  double keyboard_height = 0;
  double clock = 1'790'000'000;
  Day day = {2026, 9, 21};
  std::string id = "test-device";
  std::vector<std::pair<std::string, std::string>> settings;

  void vibrate(Seconds) override { ++vibrations; }
  void open_link(const std::string& url) override { links.push_back(url); }
  void limit_frames(int a_second) override { frame_limit = a_second; }
  void close() override { closed = true; }
  void copy(const std::string& text) override { copied = text; }
  int refresh_rate() const override { return 60; }
  Edges safe_area() const override { return safe; }
  double keyboard() const override { return keyboard_height; }
  double wall_clock() const override { return clock; }
  Seconds stopwatch() const override { return 0; }  // all is done at once, however busy the machine is
  Day local_day() const override { return day; }
  std::string unique_id() const override { return id; }
  std::string system_name() const override { return "Test"; }
  std::string system_version() const override { return "1"; }
  std::string model() const override { return "Test phone"; }
  std::string locale() const override { return "pt_BR"; }
  std::string setting(const char* name) const override {
    for (const auto& [key, value] : settings)
      if (key == name) return value;
    return "";
  }
};

}  // namespace engine
