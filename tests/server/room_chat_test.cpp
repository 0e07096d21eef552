/*
 * Checks who hears which chat line in a room, and that a block hides a player's lines in later
 * rooms too. It then lifts the block without a connection and follows that wish through a restart
 * of the game to the server.
 */
#include <gmock/gmock.h>

#include "server/meeting.h"

namespace {

std::vector<std::string> heard_by(Guest& guest) {
  std::vector<std::string> all;
  for (const ChatLine& it : guest->social.chat->lines(Chat::ROOM))
    all.push_back(it.nickname + ": " + it.text);
  return all;
}

TEST(RoomChats, hide_whoever_is_blocked_for_as_long_as_the_player_wishes) {
  Meeting meeting;
  Guest &ana = meeting.guest("Ana"), &beto = meeting.guest("Beto");
  const auto meet = [&] {
    for (Guest* it : {&ana, &beto}) EXPECT_TRUE(meeting.answer((*it)->room->enter({})).entered);
  };
  const auto beto_says = [&](const char* text) {
    beto->social.chat->say(text);
    meeting.play(0.5);
  };
  meet();
  ana->social.chat->say("ele tá no buraco", ChatChannel::TEAM);
  ana->social.chat->say("oi");
  meeting.play(0.5);
  // They sit in different teams, so the line for Ana's team doesn't reach Beto.
  EXPECT_THAT(heard_by(beto), testing::ElementsAre("Ana: oi"));
  beto_says("vc é ruim");
  EXPECT_EQ(heard_by(ana).back(), "Beto: vc é ruim");

  EXPECT_TRUE(ana->social.blocks->block_player("Beto"));
  beto_says("ruim demais");
  for (Guest* it : {&ana, &beto}) (*it)->room->leave();
  meeting.play(0.5);
  meet();
  beto_says("de novo vc");
  EXPECT_EQ(heard_by(ana).back(), "Beto: vc é ruim");  // still kept, but hidden
  // A seat mark before the nickname doesn't hide him from the block.
  EXPECT_TRUE(ana->social.blocks->is_blocked("5P Beto"));

  ana.net.cut();
  // Ana has no connection now, so her phone has to remember the wish over the restart. Otherwise
  // the sync would bring the old block back.
  ana->social.blocks->unblock_player("Beto");
  meeting.play(0.5);
  ana.start_game();
  ana.net.mend();
  ana->social.blocks->sync_from_server();
  meeting.play(1);
  EXPECT_FALSE(ana->social.blocks->is_blocked("Beto"));
  ana->social.blocks->sync_from_server();  // the server has heard of it
  meeting.play(1);
  EXPECT_FALSE(ana->social.blocks->is_blocked("Beto"));
}

}  // namespace
