#pragma once

#include "avatar/pilot_avatar_composer.h"
#include "kit/surfaces.h"

// A pilot as he looks now. Each frame asks `who` that is; when the answer changes, the old picture stays
// until the new one is composed.
class PilotPicture : public Widget {
 public:
  struct Rider {
    MobileId mobile;
    AvatarLoadout worn;
    PilotExpressionState face = PilotExpressionState::IDLE;
    bool operator==(const Rider&) const = default;
  };
  const std::optional<Rider>& shown() const { return _rider; }

 protected:
  PilotPicture(PilotAvatarComposer&, PilotAvatarComposer::Use, std::function<Rider()> who);
  virtual void arrived() {}  // a new one is composed

  PilotAvatarComposer& _avatars;
  std::optional<Rider> _rider;  // who is shown
  Seconds _came_at = -1;        // when the mobile last changed. The first one is there at once

 private:
  Task follow();
  void entered() override { _following = follow(); }

  const PilotAvatarComposer::Use _use;
  const std::function<Rider()> _who;
  Task _following;
};

struct BackSway {        // how wings and the like sway
  double reach = 0.055;  // radians
  double speed = 4.2;    // radians a second
  double ahead = 0;      // so that no two of a row sway together
};

// A pilot in his mobile, alive: he breathes, and what he wears moves. He's as large as there's room.
class PilotInMobile : public PilotPicture {
 public:
  static constexpr Vec SIZE = MOBILE_FRAME;
  static constexpr float GROUND = MOBILE_GROUND;

  PilotInMobile(PilotAvatarComposer& avatars, std::function<Rider()> who, BackSway sway = {})
      : PilotPicture(avatars, PilotAvatarComposer::MENU, std::move(who)), _sway(sway) {}

 private:
  Part picture() override;

  const BackSway _sway;
};

// A pilot alone. He stands at the foot of his room, and is as large as it allows.
class PilotOnFoot : public PilotPicture {
 public:
  PilotOnFoot(PilotAvatarComposer& avatars, std::function<AvatarLoadout()> worn)
      : PilotPicture(avatars, PilotAvatarComposer::PORTRAIT, [worn = std::move(worn)] {
          return Rider{"toy_soldier", worn()};
        }) {}

 private:
  void arrived() override;
  Part picture() override;

  Picture _pilot;
};

struct Portrait {  // what is visible of a picture, in a frame
  SharedImage picture = nullptr;
  Plate frame = {};
  void paint(Painter p) const;
};
