#pragma once

#include "engine/widget.h"

// When a mobile is lost, its pilot's soul leaves the battle: on golden wings it rises out of the picture, and
// sheds light and feathers. It lies in the world.
class PilotSouls : public Widget {
 public:
  explicit PilotSouls(std::function<double()> top);  // the y in the world at the glass's upper edge
  static std::vector<std::string> pictures();

  void rise(Vec from, std::shared_ptr<const Image> pilot, bool faces_right);

 private:
  struct Soul {
    Vec from;
    std::shared_ptr<const Image> pilot;
    bool faces_right;
    Seconds since;
    double height = 0;  // to which it rises

    Seconds duration() const;
    Vec way(Seconds age) const;         // from where it began
    double leaving(Seconds age) const;  // 0 to 1: how far it has faded at its end
  };

  Part picture() override;
  Task fly_on();
  Part soul(const Soul&) const, body(const Soul&, Seconds age) const;
  Part feather(const Soul&, Seconds age, int number) const;
  double height_to_leave(Vec from) const;

  const std::function<double()> _top;
  std::vector<Soul> _souls;
};
