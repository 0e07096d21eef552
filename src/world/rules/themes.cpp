/*
 * Turns what a map says about its island into a finished design: a shape, and a look of pictures,
 * colours and props. The map's theme word is looked up in a fixed table, whose row leads to a
 * biome, and the biome fills in parts of the look that the map left open. The table and the biomes
 * live as long as the program, so a reference to a row stays valid. Several rows share one biome,
 * and a change to it reaches them together.
 */
#include "world/rules/themes.h"

namespace {

// clang-format off
const Biome SPACE =   {"rock",    0xf87171, 0x36daff, {"prop_b01_saturn_antenna"}};
// Rows such as neve and praia use this biome too, so they have grass ground and these four props
// in front of an ice or an ocean background.
const Biome FOREST =  {"grass",   0x4ade80, 0x34e8c4,
                       {"prop_totem", "prop_mushrooms", "prop_grass_tuft", "prop_bridge"}};
const Biome DESERT =  {"sand",    0xfef08a, 0xffc64e, {"prop_b03_desert_obelisk"}};
const Biome ICE =     {"ice",     0xe0f2fe, 0x70f2ff, {"prop_b04_arctic_crystals"}};
const Biome VOLCANO = {"lava",    0xfb923c, 0xff6c20, {"prop_b05_volcano_obsidian_vent"}};
const Biome TEMPLE =  {"elysar",  0xfde047, 0xffda5c, {"prop_b06_solaris_lantern"}};
const Biome MINE =    {"metal",   0xf59e0b, 0xffb036, {"prop_b07_steampunk_valve"}};
const Biome OCEAN =   {"coral",   0x5eead4, 0x3af2d8, {"prop_b08_pirate_chest"}};
const Biome CRYSTAL = {"crystal", 0x67e8f9, 0xbc6cff, {"prop_b09_amethyst_druse"}};
const Biome ECLIPSE = {"orlend",  0x34d399, 0x3af6a8, {"prop_b10_astral_monolith"}};

// The second number is the alpha. has_sky_clouds asks whether it is above 0, so a theme without
// clouds needs no flag of its own.
constexpr Colour WHITE_CLOUDS = {0xf2faff, 0.36}, SANDY_CLOUDS = {0xfff2db, 0.32},
                 ICY_CLOUDS = {0xe6f7ff, 0.38}, NO_CLOUDS = CLEAR;
// Gives the last column a readable word; rows that leave it out get false from Theme.
constexpr bool MOTES_RISE = true;
// The first row is also the answer for unknown words, so it must stay first. The row called
// default is an ordinary one, found by that word: it has rock ground, where an unknown word gets
// grass. Ids must be in lower case with no blanks around them, since names are brought to that
// form before the search.
const Theme THEMES[] = {
  {"floresta",  FOREST,  "src/assets/backgrounds/bg_forest.png",       WHITE_CLOUDS},
  {"espaco",    SPACE,   "src/assets/backgrounds/bg_space.png",        NO_CLOUDS},
  {"astral",    SPACE,   "src/assets/backgrounds/bg_space.png",        NO_CLOUDS},
  {"canyon",    SPACE,   "src/assets/backgrounds/bg_forest.png",       WHITE_CLOUDS},
  {"default",   SPACE,   "src/assets/backgrounds/bg_forest.png",       WHITE_CLOUDS},
  {"cozinha",   SPACE,   "src/assets/backgrounds/bg_forest.png",       WHITE_CLOUDS},
  {"sombra",    SPACE,   "src/assets/backgrounds/bg_orlend_night.png", NO_CLOUDS},
  {"deserto",   DESERT,  "src/assets/backgrounds/bg_desert.png",       SANDY_CLOUDS},
  {"tolvane",   FOREST,  "src/assets/backgrounds/bg_desert.png",       WHITE_CLOUDS},
  {"gelo",      ICE,     "src/assets/backgrounds/bg_ice.png",          ICY_CLOUDS},
  {"neve",      FOREST,  "src/assets/backgrounds/bg_ice.png",          ICY_CLOUDS},
  {"vulcao",    VOLCANO, "src/assets/backgrounds/bg_volcano.png",      NO_CLOUDS,    MOTES_RISE},
  {"fogo",      FOREST,  "src/assets/backgrounds/bg_volcano.png",      NO_CLOUDS,    MOTES_RISE},
  {"lava",      FOREST,  "src/assets/backgrounds/bg_volcano.png",      NO_CLOUDS,    MOTES_RISE},
  {"elysar",    TEMPLE,  "src/assets/backgrounds/bg_elysar.png",       SANDY_CLOUDS, MOTES_RISE},
  {"celestial", FOREST,  "src/assets/backgrounds/bg_elysar.png",       WHITE_CLOUDS},
  {"brasquel",  MINE,    "src/assets/backgrounds/bg_brasquel.png",     NO_CLOUDS},
  {"sucata",    FOREST,  "src/assets/backgrounds/bg_brasquel.png",     NO_CLOUDS},
  {"mecanico",  FOREST,  "src/assets/backgrounds/bg_brasquel.png",     NO_CLOUDS},
  {"oceano",    OCEAN,   "src/assets/backgrounds/bg_ocean.png",        WHITE_CLOUDS},
  {"praia",     FOREST,  "src/assets/backgrounds/bg_ocean.png",        WHITE_CLOUDS},
  {"cozy",      FOREST,  "src/assets/backgrounds/bg_ocean.png",        WHITE_CLOUDS},
  {"cristal",   CRYSTAL, "src/assets/backgrounds/bg_crystal_cave.png", NO_CLOUDS,    MOTES_RISE},
  {"caverna",   FOREST,  "src/assets/backgrounds/bg_crystal_cave.png", NO_CLOUDS,    MOTES_RISE},
  {"orlend",    ECLIPSE, "src/assets/backgrounds/bg_orlend_night.png", NO_CLOUDS,    MOTES_RISE},
  {"noturno",   FOREST,  "src/assets/backgrounds/bg_orlend_night.png", NO_CLOUDS},
  {"egito",     FOREST,  "src/assets/backgrounds/bg_forest.png",       SANDY_CLOUDS},
  {"templo",    FOREST,  "src/assets/backgrounds/bg_forest.png",       SANDY_CLOUDS},
  {"solaris",   FOREST,  "src/assets/backgrounds/bg_forest.png",       SANDY_CLOUDS},
  {"artico",    FOREST,  "src/assets/backgrounds/bg_forest.png",       ICY_CLOUDS},
};
// clang-format on

std::string picture(const char* part, const Biome& biome) {
  // The part terrain_ and the material grass give src/assets/terrain/terrain_grass.png, so a
  // material must match the names of its pictures.
  return std::string("src/assets/terrain/") + part + biome.material + ".png";
}

// Thicknesses are forced into fixed ranges: an arch of 100 becomes 205, one of 300 becomes 224.
// With fewer than three terrain points the surface stays as IslandShape has it by default.
IslandShape shape_of(const MapData& map) {
  IslandShape shape;
  shape.arch_thickness_px = std::clamp(map.arch_thickness_px, 205.0, 224.0);
  shape.bastion_thickness_px = std::clamp(map.bastion_thickness_px, 340.0, 405.0);
  shape.sculpt_seed = map.sculpt_seed;
  if (map.terrain_points.size() < 3) return shape;
  shape.surface = map.terrain_points;
  // y grows downwards, so this drops the points close to the island's bottom or below it and keeps
  // the upper outline.
  std::erase_if(shape.surface, [](Vec point) { return point.y >= MAP_ISLAND_BOTTOM_Y - 40; });
  // A single point makes no line, so the full list is taken again, low points included.
  if (shape.surface.size() < 2) shape.surface = map.terrain_points;
  return shape;
}

}  // namespace

const Theme& find_theme(const std::string& name) {
  // One side is a std::string, so this compares the text and not the addresses of the ids.
  const auto* found = std::ranges::find(THEMES, lower_case(trimmed(name)), &Theme::id);
  return found == std::end(THEMES) ? THEMES[0] : *found;
}

// A map's list of props replaces the biome's and isn't added to it. A rim colour counts as soon as
// it is set, even a transparent one, while a border colour must also be visible.
IslandDesign design_island(const MapData& map) {
  const Biome& biome = find_theme(map.theme).biome;
  const auto or_else = [](const std::string& text, const std::string& other) {
    return text.empty() ? other : text;
  };
  // A border with an alpha of 0.01 or less counts as none. Whether there is a colour must be asked
  // first, before its alpha is read.
  const bool has_border = map.border_color && map.border_color->a > 0.01;
  return {
      .shape = shape_of(map),
      .look = {
          .terrain_texture = or_else(map.terrain_texture, picture("terrain_", biome)),
          .border_texture = or_else(map.border_texture, picture("border_", biome)),
          .terrain_color = map.terrain_color,
          .border_color = has_border ? *map.border_color : biome.border_color,
          .rim_color = map.rim_color.value_or(biome.rim_color),
          .surface_prop_keys = map.surface_props.empty() ? biome.surface_prop_keys : map.surface_props}};
}
