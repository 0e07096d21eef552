#pragma once

#include "engine/core/device.h"

namespace engine::inside {

class Window;

// A computer with a desktop, as a device of the game.
class Desktop : public Device {
 public:
  void attach(Window&);  // and does there what the game has asked for before: a frame limit, or to close

  void vibrate(Seconds) override {}
  void open_link(const std::string& url) override;
  void limit_frames(int a_second) override;
  void close() override;
  void copy(const std::string& text) override;
  int refresh_rate() const override;
  Edges safe_area() const override { return {}; }
  double wall_clock() const override;
  Seconds stopwatch() const override;
  Day local_day() const override;
  std::string unique_id() const override;
  std::string system_name() const override;
  std::string system_version() const override;
  std::string model() const override { return ""; }
  std::string locale() const override;
  std::string setting(const char* name) const override;

 private:
  Window* _window = nullptr;
  int _frame_limit = 0;
  bool _closed = false;
};

}  // namespace engine::inside
