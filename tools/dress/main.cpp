// dress PICTURE.png MOBILE [female] [ITEM…]      seats a pilot in his mobile, without a display
//
// The build draws every mobile with it, for screens that know of no outfit.
#include <cstdio>
#include <fstream>

#include "avatar/pilot_avatar_composer.h"

static int refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  return 2;
}

int main(int count, char** words) {
  const auto mobile = count > 2 ? VehicleDefinitions::find_vehicle(words[2]) : std::nullopt;
  if (!mobile) return refuse("Name a picture and a mobile: dress picture.png sky_diver female head_crown");
  AvatarLoadout worn;
  for (const std::string word : std::span(words + 3, words + count)) {
    const auto item = Cosmetics::find_item(word);
    if (item)
      worn.wear(*item);
    else if (word == "female")
      worn.gender = Gender::FEMALE;
    else
      return refuse("There is no item " + word);
  }

  const std::unique_ptr<Files> resources = resources_of_the_game();
  PilotAvatarComposer avatars(*resources);
  const SharedImage picture = avatars.get_composed_vehicle_texture(*mobile, worn);
  if (!picture) return refuse("The mobile has no picture.");
  const std::string png = picture->png();
  const bool written =
      bool(std::ofstream(words[1], std::ios::binary).write(png.data(), std::streamsize(png.size())));
  return written ? 0 : refuse(std::string("No picture could be written: ") + words[1]);
}
