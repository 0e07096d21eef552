/*
 * Checks the bots' talk in two layers. The first tests call the classifier and the line pools
 * directly: which intent a line has, whether each text is fit to show, and how repeats are
 * avoided. The others seat bots around a player and let time pass, since an answer comes only
 * after a pause and from a bot that suits the line.
 */
#include "one_player.h"
#include "social/bot_chatter.h"
#include "social/word_filter.h"

namespace {

using enum ChatIntent;

TEST(BotTalk, knows_what_a_line_is_about) {
  // Neighbouring pairs show where one word isn't enough: "boa" alone is praise but "Boa noite" a
  // greeting, and "ia" is a provocation in "vc é uma ia" but only a verb in "eu ia atirar".
  constexpr std::pair<const char*, ChatIntent> LINES[] = {
      {"", GERAL},
      {"gg", ELOGIO_GG},
      {"gg wp", COMEMORACAO},
      {"ajuda", TATICO},
      {"me ajuda!!", PEDIDO_AJUDA},
      {"vento", TATICO},
      {"FORÇA do vento!", CLIMA_VENTO},
      {"que vento", RECLAMACAO_DESCULPA},
      {"vc é BOT?", PROVOCACAO},
      {"bot, vem x1", DESAFIO_X1},
      {"vc é uma ia", PROVOCACAO},
      {"oi😀", SAUDACAO},
      // What was once misread
      {"Boa noite", SAUDACAO},
      {"boa tarde, gente", SAUDACAO},
      {"boa sorte", SAUDACAO},
      {"boa", ELOGIO_GG},
      {"tempestade solar", CLIMA_VENTO},
      {"eu ia atirar", GERAL},
      {"ia te acertar", GERAL}};
  for (const auto& [line, intent] : LINES)
    EXPECT_EQ(NPCSocialAI::classify_message_intent(line), intent) << line;
}

TEST(BotTalk, is_decent_in_all_that_it_says_and_is_called) {
  const std::string all_topics = "vento terreno sorte";
  std::vector<std::string> texts = Bots::pick_unique_nicknames(28, {}, *std::make_unique<Random>(1));
  const auto add = [&](const BotLines::Pool& pool) { texts.insert(texts.end(), pool.begin(), pool.end()); };
  add(BotLines::denials());
  for (const BotPersonality who :
       {BotPersonality::TACTICAL, BotPersonality::COMPETITIVE, BotPersonality::JOKING}) {
    add(BotLines::greetings(who));
    // The four numbers stand for all pairs of the two flags: 0 is true and true, 1 false and true,
    // 2 true and false, 3 false and false.
    for (int side = 0; side < 4; ++side) {
      const BotSpeaker bot = {who, side % 2 == 0, side / 2 == 0};
      // This reaches every intent only while GERAL is the last of them. The loop over events
      // relies on OTHER in the same way.
      for (int intent = 0; intent <= int(GERAL); ++intent)
        add(BotLines::answers(ChatIntent(intent), bot, all_topics));
      for (int event = 0; event <= int(MatchEventType::OTHER); ++event)
        for (const char* victim : {"", "Ana"}) add(BotLines::remarks(MatchEventType(event), bot, victim));
    }
  }
  // Sorting comes first because unique drops only equal neighbours. The total is 28 names and 251
  // different lines, so adding or removing a line changes the number here.
  std::ranges::sort(texts);
  texts.erase(std::ranges::unique(texts).begin(), texts.end());
  EXPECT_EQ(texts.size(), 28u + 251u);
  for (const std::string& it : texts) {
    // The word filter must leave each text as it is, and no sign of a template may be left over.
    EXPECT_EQ(sanitize_text(it), it);
    EXPECT_EQ(it.find_first_of("|{}"), it.npos) << it;
  }
}

TEST(BotTalk, has_different_lines_for_everything_and_repeats_none_too_soon) {
  Random random(1);
  NPCSocialAI bots(random);
  const BotSpeaker rival = {BotPersonality::JOKING, false};
  std::vector<std::string> recent;
  for (int i = 0; i < 200; ++i) {  // eight lines, and then the oldest again
    const std::string line = bots.generate_contextual_reply("vc é bot", rival).text;
    // Only the first eight are compared with what came before. The other 192 calls run with the
    // pool used up.
    if (i < 8) EXPECT_EQ(std::ranges::count(recent, line), 0) << line;
    recent.push_back(line);
  }
  const std::vector<std::string> said = BotLines::remarks(MatchEventType::TIMEOUT, rival);
  // A comment on the match may be left out: when every remark has been said, the result is empty.
  // A reply, as above, repeats itself instead.
  EXPECT_EQ(bots.generate_match_event_comment(MatchEventType::TIMEOUT, rival, "", said), "");
  // The braces in the name must come through as they are, and not be taken for a place to fill in.
  const auto revenge = BotLines::remarks(MatchEventType::KILL, rival, "Piloto7 {}");
  EXPECT_EQ(std::ranges::count(revenge, "relaxa Piloto7 {}, a gente vinga vc agora!"), 1);
}

struct Chattering : OnePlayer {
  // Being a member of the derived fixture, it is destroyed before the player whose chat and game
  // it was given.
  Maybe<BotChatter> chatter;
  Chattering() { player->game->player_nickname = "Ana"; }
  void sits_among(int team_size, BotChatter::Room room) {
    player->game->setup_lobby_roster(team_size, true);
    chatter.make(stage, social(), *player->game, room);
  }
  // Empty when the last line in the room is still the player's own after 3.1 seconds, which means
  // that nobody answered.
  std::optional<ChatLine> answer_to(const char* text, ChatChannel channel = ChatChannel::ALL) {
    social().chat->say(text, channel);
    live(3.1);
    const ChatLine& last = social().chat->lines(Chat::ROOM).back();
    return last.is_own ? std::nullopt : std::optional(last);
  }
};

TEST_F(Chattering, answers_after_typing_and_by_a_bot_who_is_meant) {
  sits_among(4, BotChatter::BATTLE);
  // Repeated because chance has a part in who answers. After 1.3 seconds nobody has yet, and after
  // 3.1 in all a rival has answered the insult. The call for help is answered from the player's
  // own team.
  for (int i = 0; i < 10; ++i) {
    social().chat->say("seu noob");
    live(1.3);
    EXPECT_TRUE(social().chat->lines(Chat::ROOM).back().is_own);
    live(1.8);
    EXPECT_EQ(team_of(*social().chat->lines(Chat::ROOM).back().seat), Team::B);
    const auto help = answer_to("me ajuda");
    ASSERT_TRUE(help);
    EXPECT_EQ(team_of(*help->seat), Team::A);
    EXPECT_EQ(help->channel, ChatChannel::TEAM);  // the rivals needn't read it
  }
  social().chat->say("oi todo mundo", ChatChannel::ALL, Chat::GLOBAL);
  live(3.1);
  EXPECT_EQ(social().chat->lines(Chat::GLOBAL).back().channel, ChatChannel::SYSTEM);  // nobody answers
}

TEST_F(Chattering, says_nothing_for_whoever_has_left) {
  sits_among(1, BotChatter::LOBBY);
  EXPECT_FALSE(answer_to("oi", ChatChannel::TEAM));  // he has no team
  EXPECT_EQ(answer_to("oi")->seat, Seat{4});
  social().chat->say("oi");
  // The only bot leaves while his answer is still to come, so it must never appear.
  match().seats[Seat{4}].is_connected = false;
  live(3.1);
  EXPECT_TRUE(social().chat->lines(Chat::ROOM).back().is_own);
}

}  // namespace
