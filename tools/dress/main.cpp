/*
 * Draws one mobile with its pilot into a PNG file. The words on the command line are checked
 * first, then the composer makes the picture from the game's resources, and the file is written
 * last. Every refusal is logged and ends the program with 1, so a build that calls it can stop.
 */
#include <CLI/CLI.hpp>
#include <fstream>

#include "avatar/pilot_avatar_composer.h"

int main(int count, char** words) {
  std::string file, seat;
  std::vector<std::string> outfit;
  CLI::App program(
      "Seats a pilot in his mobile, without a display.\n"
      "The build draws every mobile with it, for screens that know of no outfit.");
  program.add_option("picture", file, "to draw: picture.png")->required();
  program.add_option("mobile", seat, "sky_diver, for instance")->required();
  program.add_option("outfit", outfit, "female head_crown, for instance");
  // This macro returns from main by itself when the words do not parse or help is asked for.
  CLI11_PARSE(program, count, words);
  const auto refuse = [](const std::string& why) { return log_line(why), 1; };
  const auto mobile = VehicleDefinitions::find_vehicle(seat);
  if (!mobile) return refuse("There is no mobile " + seat);
  AvatarLoadout worn;
  // All words are looked up before anything is drawn, so a misspelt item leaves no file behind.
  for (const std::string& word : outfit) {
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
  // A stream that could not be opened fails in write too, so this one test covers both.
  const bool written =
      bool(std::ofstream(file, std::ios::binary).write(png.data(), std::streamsize(png.size())));
  return written ? 0 : refuse("No picture could be written: " + file);
}
