#pragma once

#include "avatar/pilot_avatar_composer.h"
#include "kit/surfaces.h"

// A pilot in his mobile, alive: he breathes, and what he wears moves. He's as large as there's room. It asks
// who he is; when that changes, the one before stays until the new one is composed.
class PilotInMobile : public Widget {
 public:
  struct Rider {
    MobileId mobile;
    AvatarLoadout worn;
    PilotExpressionState face = PilotExpressionState::IDLE;
    bool operator==(const Rider&) const = default;
  };
  static constexpr Vec SIZE = {460, 340};  // as he's drawn
  static constexpr float GROUND = 314;     // on which he stands there

  PilotInMobile(PilotAvatarComposer&, std::function<Rider()> who);

 private:
  Task follow();
  void entered() override { _following = follow(); }
  Part picture() override;

  PilotAvatarComposer& _avatars;
  const std::function<Rider()> _who;
  std::optional<Rider> _rider;  // as he's shown
  Seconds _came_at = 0;
  Task _following;
};

struct Portrait {  // what is visible of a picture, in a frame
  SharedImage picture = nullptr;
  Plate frame = {};
  void paint(Painter p) const;
};
