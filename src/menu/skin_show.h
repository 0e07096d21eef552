#pragma once

#include "kit/pilots.h"

// The picture over "LOJA DE SKINS": three pilots in the best that can be worn. Which ones follows from a
// number.
class SkinShow : public Widget {
 public:
  static constexpr int COUNT = 3;
  static std::array<AvatarLoadout, COUNT> models(int number);

  SkinShow(PilotAvatarComposer&, int number);

 private:
  Part picture() override;

  const std::array<AvatarLoadout, COUNT> _models;
  std::array<Own<PilotOnFoot>, COUNT> _pilots;  // the first in front
};
