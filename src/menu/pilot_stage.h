#pragma once

#include "kit/pilots.h"
#include "kit/services.h"

// The player's pilot in his mobile, on an islet in the sky, with his portrait above.
class PilotStage : public Widget {
 public:
  explicit PilotStage(const Services&);

 private:
  void turn(int by);
  Part picture() override;
  Part name_plate();

  const Services _services;
  Own<PilotInMobile> _pilot;
  Own<PilotOnFoot> _portrait;
};

// What his outfit is good for: six gauges.
Part outfit_gauges(const GlobalGame&);
