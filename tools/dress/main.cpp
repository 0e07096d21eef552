#include <fstream>

#include "avatar/pilot_avatar_composer.h"
#include "engine/core/command_line.h"

int main(int count, char** words) {
  const std::vector<std::string> others = read_command_line(
      count,
      words,
      "dress picture.png sky_diver [female] [head_crown …] seats a pilot in his mobile, without a display.\n"
      "The build draws every mobile with it, for screens that know of no outfit.",
      {},
      7);  // his gender and four items, too
  const auto mobile = others.size() > 1 ? VehicleDefinitions::find_vehicle(others[1]) : std::nullopt;
  if (!mobile) return refuse("Name a picture and a mobile: dress picture.png sky_diver female head_crown");
  AvatarLoadout worn;
  for (const std::string& word : others | std::views::drop(2)) {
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
      bool(std::ofstream(others[0], std::ios::binary).write(png.data(), std::streamsize(png.size())));
  return written ? 0 : refuse("No picture could be written: " + others[0]);
}
