/*
 * Turns random bytes into a session of chat and moderation and stops the program when a line
 * breaks the chat's rules. Each command first acts on the panel, the dialog, the block list or the
 * room link, and then advances the stage once. A listener on the chat checks each line as it is
 * heard, whoever sent it. One stage and one player serve all inputs, so the state left by one
 * input is there for the next.
 */
#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "engine/stage.h"
#include "social/moderation_dialog.h"
#include "social/online_player.h"
#include "social/tactical_chat_panel.h"

namespace {

// A player who types, taps, blocks and unblocks at random, among strangers who send whatever they like.
struct ChatAmongStrangers : Living {
  const std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  Stage& stage;
  ScriptedNet net{stage};
  OnlinePlayer player{stage, *files, *files, device, random, net};
  Maybe<TacticalChatPanel> panel;
  Maybe<ModerationDialog> dialog;
  // True only during the call that hands over a stranger's line. The listener can rely on it
  // because the chat is heard within that call, not later.
  bool a_stranger_speaks = false;

  explicit ChatAmongStrangers(Stage& stage) : Living(stage), stage(stage) {
    player.game->player_nickname = "Ana";
    player.game->setup_lobby_roster(4, true);
    stage.shows([this] { return part({}, panel, dialog); });
    listen(player.social.chat->heard, [this](Chat::Place, const ChatLine& line) {
      // Without the cast, the bytes of accented letters could be negative and pass for control
      // characters.
      const bool is_one_line = std::ranges::none_of(line.text, [](char it) { return uint8_t(it) < ' '; });
      // No line may be empty or hold a control character, and a stranger's may neither count as
      // the player's own nor, below, as the system's. The trap ends the run, so the fuzzer keeps
      // the input.
      if (!is_one_line || line.text.empty() || (a_stranger_speaks && line.is_own)) __builtin_trap();
      if (a_stranger_speaks && line.channel == ChatChannel::SYSTEM) __builtin_trap();
    });
  }

  void act(int what, const std::string& text) {
    const Vec at = {(what * 37) % 1280, (what * 53) % 720};
    switch (what % 16) {
      case 0:
        panel.make(player.social, TacticalChatPanel::Mode(what / 16 % 3));
        break;
      case 1:
        dialog.make(player.social, *player.game, ModerationContext(what / 16 % 3));
        break;
      case 2:
        dialog.drop();
        break;
      case 3:
        player.social.blocks->block_player(text);
        break;
      case 4:
        player.social.blocks->unblock_player(text);
        break;
      case 5:
        // The high half of the byte sets the size, from 1 to 4: 53 gives case 5, and 53 / 16 is 3,
        // so the size is 4. Seats may close under lines already said, which is why they are
        // cleared at once.
        player.game->next_match.match_team_size = 1 + what / 16 % 4;
        player.social.chat->forget_closed_seats();
        break;
      case 6:
        stage.type(text);
        break;
      case 7:
      case 8:
      case 9:
        stage.press(at), stage.release();
        break;
      // The values 10 to 15 all land here, so strangers speak more often than anything else
      // happens.
      default: {
        // Of ten bytes, three become the name and seven the text. The cut may fall inside a
        // character, so broken UTF-8 is tried as well.
        const size_t cut = text.size() / 3;
        Record line;
        line.set("sender_id", "stranger")
            .set("sender_name", text.substr(0, cut))
            .set("text", text.substr(cut));
        line.set("channel", what % 3 ? "SISTEMA" : "EQUIPE").set("is_team_a", what % 5 > 1);
        a_stranger_speaks = true;
        player.room->heard(RoomEvent::CHAT_MESSAGE, line);
        a_stranger_speaks = false;
      }
    }
    stage.advance(1 / 30.0);
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Stage stage;
  static const Own<ChatAmongStrangers> chat(stage);
  // A command is one byte for the action, one for the length and then the text: 3, 2, "hi" blocks
  // "hi". The length is cut to what is left, so nothing is read past the end, and a single last
  // byte is ignored.
  while (size >= 2) {
    const size_t length = std::min<size_t>(data[1], size - 2);
    chat->act(data[0], {reinterpret_cast<const char*>(data + 2), length});
    data += 2 + length, size -= 2 + length;
  }
  return 0;
}
