#pragma once

#include "kit/modals.h"
#include "kit/pilots.h"
#include "kit/services.h"

// Lets the player leaf through the mobiles, one at a time, with his own pilot in each: by finger, arrows,
// wheel, dots or dice. Nothing changes until one is chosen.
class MobilePicker : public Modal {
 public:
  enum Purpose : uint8_t { FIRST, SECOND };  // the second is what he changes into in TAG matches
  MobilePicker(const Services&, Purpose);

  Signal<MobileId> chosen;

 private:
  void step(int way);
  void step_with_click(int way);  // by finger or wheel
  void jump(int to);
  void show(int at, int way);
  void roll();
  Task follow_drag(Hold);
  Task prepare_all();
  MobileId mobile(int further = 0) const;

  void entered() override;
  Part picture() override;
  Part about_class() const, attributes() const, bonuses() const;
  Part stage(), arrow(int way), dots();
  Part weapons() const;

  const Services _services;
  const Purpose _purpose;
  int _at = 0;
  int _way = 0;           // 1: the mobile slides in from the right, -1: from the left
  Seconds _came_at = -1;  // when that began
  Own<PilotInMobile> _pilot;
  Task _preparing;
};
