/*
 * Checks how the JSON of a map becomes MapData, how MapLoader finds and keeps maps, and how theme
 * and map together give an island its look and shape. The reading tests append keys to one good
 * text, so each case shows just what it changes. The loader's rules are tried on a disk in memory,
 * while the game's own maps are held to fixed names, colours and slopes.
 */
#include "world/rules/map_loader.h"

#include <gmock/gmock.h>

#include "world/rules/themes.h"

namespace {

const std::string GOOD =
    R"({"id": "a", "name": "Ilha", "gravity": 400, "wind_max": 100, "terrain_color": "#2e5c1e",
  "bg_color": "123", "terrain_points": [[100, 500], [200, 480, 7], [300, 500]]})";

std::string with(const std::string& more) {  // a later key wins
  return GOOD.substr(0, GOOD.rfind('}')) + ", " + more + "}";
}
std::optional<MapData> read(const std::string& json) {
  return MapLoader::validate_and_format(*Record::read(json), "test");
}

TEST(MapLoader, reads_a_map) {
  const auto map = read(GOOD);
  ASSERT_TRUE(map);
  // Each x is multiplied by 2.15, so 100 becomes 215; y stays as it is and a third number is
  // ignored.
  EXPECT_THAT(map->terrain_points, testing::ElementsAre(Vec(215, 500), Vec(430, 480), Vec(645, 500)));
  // Three digits are doubled one by one, 123 to 112233.
  EXPECT_EQ(map->bg_color, Colour(0x112233));
  EXPECT_EQ(*map->mist_color, Colour(0x4ade80));
  EXPECT_EQ(*map->particle_color, Colour(0xffe88e));
  EXPECT_TRUE(map->has_sky_clouds);

  const auto odd =
      read(with(R"("theme": "Orlend", "border_color": "#ff0000", "rim_color": "red", "ray_color": "fff8",
    "arch_thickness_px": 100, "bastion_thickness_px": 500, "surface_props": [" ", " prop_a ", 4],
    "spawn_points": [{"x": 100}, [200, 300], 7], "platforms": {}, "gravity": 0)"));
  ASSERT_TRUE(odd);
  EXPECT_FALSE(odd->has_sky_clouds);
  // The word red is no colour here, so the rim takes border_color, and so does the mist, which
  // isn't given.
  EXPECT_EQ(*odd->rim_color, Colour(0xff0000));
  EXPECT_EQ(*odd->mist_color, Colour(0xff0000));
  EXPECT_NEAR(odd->particle_color->a, 0x88 / 255.0, 1e-6);
  // Thicknesses outside the limits are moved to them, 100 up to 200 and 500 down to 410.
  EXPECT_EQ(odd->arch_thickness_px, 200);
  EXPECT_EQ(odd->bastion_thickness_px, 410);
  EXPECT_THAT(odd->surface_props, testing::ElementsAre("prop_a"));
  // These fields are kept as a record, with the x of spawn points stretched like that of the
  // terrain: 100 to 215 and 200 to 430.
  EXPECT_EQ(
      odd->others.written(), R"({"spawn_points":[{"x":215},[430,300],7],"weather_profile":"THOR_SOLAR"})");
}

TEST(MapLoader, refuses_what_is_no_map) {
  // Each fault overrides a good value of the same key, so nothing else in the text can cause the
  // refusal.
  for (const char* fault :
       {R"("id": null)",
        R"("gravity": "400")",
        R"("wind_max": -1)",
        R"("terrain_color": "green")",
        R"("bg_color": "#12345")",
        R"("terrain_points": {})",
        R"("terrain_points": [[1]])",
        R"("terrain_points": [[1, "2"]])",
        R"("terrain_points": [7])"})
    EXPECT_FALSE(read(with(fault))) << fault;
}

TEST(MapLoader, stays_in_its_folder_and_forgets_failures) {
  const auto disk = std::make_shared<MemoryDisk>();
  const auto files = files_on(disk);
  MapLoader maps(*files);
  // The two files with good content lie outside the folder or too deep in it, so just their paths
  // can make them fail.
  disk->files = {{"MAPAS/mapa_01.json", "{"}, {"secret.json", GOOD}, {"MAPAS/deep/a.json", GOOD}};
  for (const char* map :
       {"mapa_01",
        "mapa_02",
        "",
        "../secret",
        "MAPAS/../secret.json",
        "secret.json",
        "MAPAS/deep/a.json",
        "/etc/passwd",
        "http://a/b"})
    EXPECT_FALSE(maps.load_map(map)) << map;
  EXPECT_EQ(maps.get_map_name("mapa_01"), "mapa_01");
  // The failure isn't remembered, so the same id loads once its file is good; the other spelling
  // then gives the same object.
  disk->files["MAPAS/mapa_01.json"] = GOOD;
  const MapData* const map = maps.load_map("mapa_01");
  ASSERT_TRUE(map);
  EXPECT_EQ(maps.load_map("MAPAS/mapa_01.json"), map);
  EXPECT_EQ(maps.get_map_name("mapa_01.json"), "Ilha");
}

TEST(Maps, keep_their_names) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  std::vector<std::string> names;
  for (const std::string& id : maps.get_available_map_files()) names.push_back(maps.get_map_name(id));
  EXPECT_THAT(
      names,
      testing::ElementsAre(
          "Arena Estelar de Saturno",
          "Floresta Esmeralda Flutuante",
          "Deserto de Dunas Douradas",
          "Glaciar da Aurora Ártica",
          "Cratera Vulcânica de Magma",
          "Templo Celestial de Solaris",
          "Mina Mecânica de Cristal",
          "Ilha do Mar dos Heróis",
          "Caverna de Cristais Abissais",
          "Santuário do Eclipse Astral"));
}

TEST(Maps, suit_their_biome_and_are_good_to_drive_on) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  for (const std::string& id : maps.get_available_map_files()) {
    SCOPED_TRACE(id);
    const MapData* const map = maps.load_map(id);
    ASSERT_TRUE(map);
    EXPECT_EQ(map->id, id);
    const Biome& biome = find_theme(map->theme).biome;
    EXPECT_EQ(*map->border_color, biome.border_color);
    EXPECT_EQ(*map->rim_color, biome.rim_color);
    // design_island may change thicknesses, as it turns 240 into 224 in the test of themes; those
    // of the game's maps must come through unchanged.
    const IslandShape built = design_island(*map).shape;
    EXPECT_EQ(map->arch_thickness_px, built.arch_thickness_px);
    EXPECT_EQ(map->bastion_thickness_px, built.bastion_thickness_px);
    for (const auto& colour : {map->mist_color, map->ray_color, map->particle_color})
      EXPECT_LT(colour->a, 0.7);

    const std::vector<Vec>& points = map->terrain_points;
    EXPECT_TRUE(points.size() >= 20 && points.size() <= 40);
    // Neighbours 100 apart may differ in height by 40 at most. A step back in x fails too, since
    // the limit is then negative.
    for (size_t k = 0; k < points.size(); ++k) {
      EXPECT_TRUE(points[k].y >= 352 && points[k].y <= 525) << points[k].y;
      if (k > 0)
        EXPECT_LE(std::abs(points[k].y - points[k - 1].y), 0.4 * (points[k].x - points[k - 1].x)) << k;
    }
  }
}

TEST(Themes, make_a_look_that_maps_may_change) {
  EXPECT_EQ(design_island({.theme = " GELO "}).look.terrain_texture, "src/assets/terrain/terrain_ice.png");
  EXPECT_EQ(design_island({.theme = "?"}).look.surface_prop_keys.back(), "prop_bridge");
  const IslandDesign design = design_island(
      {.theme = "gelo",
       .border_texture = "mine.png",
       .border_color = Colour(0x123456, 0.01),
       .rim_color = 0x123456,
       .arch_thickness_px = 240,
       .bastion_thickness_px = 410,
       .terrain_points = {{0, 1080}, {0, 500}, {100, 400}}});
  EXPECT_EQ(design.look.border_texture, "mine.png");
  // A border colour with an alpha of 0.01 gives way to another one, while the opaque rim colour
  // stays.
  EXPECT_EQ(design.look.border_color, Colour(0xe0f2fe));
  EXPECT_EQ(design.look.rim_color, Colour(0x123456));
  EXPECT_EQ(design.shape.arch_thickness_px, 224);
  EXPECT_EQ(design.shape.bastion_thickness_px, 405);
  EXPECT_EQ(design.shape.surface.size(), 2u);
}

}  // namespace
