/*
 * Turns room records, written as JSON, into the cards of a room list and checks what is shown on
 * them. All tests go through card(), which parses the text, reads it as a room at a given place in
 * the list and makes the card with the loaded maps. The tables show which field wins where several
 * compete, and what is shown where one is missing.
 */
#include "menu/room_card.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"

namespace {

struct RoomCardTest : testing::Test {
  Rehearsal rehearsal;
  MapLoader maps{rehearsal.app().resources};
  // The text has to be readable JSON, as the result is dereferenced at once. The place counts from
  // zero and gives the number of a room that has none: place 4 becomes #005.
  RoomCard card(const char* room, int place = 0) {
    return card_of(read_listed_room(*Record::read(room), place), maps);
  }
};

TEST_F(RoomCardTest, says_whether_one_may_enter) {
  // An empty record is one player in a room for two. A running match outweighs a full room, so 2/2
  // shows EM JOGO. An explicit is_private outweighs the status PRIVADA, and the PIN is asked for
  // even where nobody may enter.
  const struct {
    const char* room;
    const char* occupancy;
    bool may_enter, asks_pin;
  } ROOMS[] = {
      {"{}", "1/2 • ABERTA", true, false},
      {R"({"player_count": 2})", "2/2 • LOTADA", false, false},
      {R"({"status": "em jogo", "team_size": 3})", "1/6 • EM JOGO", false, false},
      {R"({"status": "PLAYING", "player_count": 2, "is_private": true})", "2/2 • EM JOGO", false, true},
      {R"({"status": "PRIVADA"})", "1/2 • PRIVADA", true, true},
      {R"({"status": "PRIVADA", "is_private": false})", "1/2 • ABERTA", true, false},
      {R"({"is_private": true, "player_count": 2})", "2/2 • LOTADA", false, true}};
  for (const auto& it : ROOMS) {
    const RoomCard card = this->card(it.room);
    EXPECT_EQ(card.occupancy, it.occupancy);
    EXPECT_EQ(card.may_enter(), it.may_enter) << it.room;
    EXPECT_EQ(card.asks_pin, it.asks_pin) << it.room;
  }
}

TEST_F(RoomCardTest, is_called_by_its_number_and_its_name) {
  // A full title stands alone. Otherwise the number comes first, in three digits, and then the
  // name, unless the name brings the number itself, as "Sala #7 do Beto" does. A line break
  // becomes a blank.
  const std::pair<const char*, const char*> TITLES[] = {
      {R"({"room_number": 7})", "SALA #007"},
      {R"({"room_number": 7, "name": "sala #007"})", "SALA #007"},
      {R"({"room_number": 7, "name": "Sala #7 do Beto"})", "Sala #7 do Beto"},
      {R"({"room_number": 7, "name": "Duelo"})", "SALA #007 • Duelo"},
      {R"({"room_number": 7, "full_title": "Final", "name": "Duelo"})", "Final"},
      {R"({"name": "linha\noutra"})", "SALA #001 • linha outra"}};
  for (const auto& [room, title] : TITLES) EXPECT_EQ(card(room).title, title);
  EXPECT_EQ(card(R"({"room_number": 7})").target, "7");
  EXPECT_EQ(card(R"({"room_number": 7, "room_id": "abc"})").target, "abc");
  EXPECT_EQ(card("{}", 4).num, "#005");
}

TEST_F(RoomCardTest, shows_a_map_that_the_game_has) {
  // A map is known by its file name, whatever the folder. Without a known one the room number
  // chooses and goes round: 1 and 11 give the same map. The record may name its own title and
  // picture, but a picture path outside the backgrounds gives way to the map's own.
  const struct {
    const char* room;
    const char *name, *picture;
  } ROOMS[] = {
      {R"({"map_id": "MAPAS/mapa_03.json"})", "Deserto de Dunas Douradas", "bg_desert"},
      {R"({"room_number": 1})", "Caverna de Cristais Abissais", "bg_crystal_cave"},
      {R"({"room_number": 10, "map_id": "mapa_99"})", "Santuário do Eclipse Astral", "bg_orlend_night"},
      {R"({"room_number": 11})", "Caverna de Cristais Abissais", "bg_crystal_cave"},
      {R"({"map_id": "mapa_02", "map_name": "Quintal", "map_tex": "src/assets/backgrounds/bg_ice.png"})",
       "Quintal",
       "bg_ice"},
      {R"({"map_id": "mapa_02", "map_tex": "../../segredo.png"})",
       "Floresta Esmeralda Flutuante",
       "bg_forest"}};
  for (const auto& it : ROOMS) {
    EXPECT_EQ(card(it.room).below, std::string("Host: Piloto  •  Mapa: ") + it.name);
    EXPECT_EQ(card(it.room).picture, std::string("src/assets/backgrounds/") + it.picture + ".png");
  }
}

}  // namespace
