#pragma once

#include "ai/bot_tactical_brain.h"
#include "app/fingers.h"
#include "app/orvalis.h"
#include "online/phone.h"
#include "server/meeting.h"

// A player with a whole game on the real server, who can only touch and read the screen. The game can crash,
// and its connection break.
class DistantPlayer : public Fingers {
 public:
  explicit DistantPlayer(Meeting& meeting) : DistantPlayer(meeting, std::make_unique<Rehearsal>()) {}
  DistantPlayer(Meeting& meeting, const std::string& name) : DistantPlayer(meeting) {
    meeting.answer(services().account.register_account(
        {.display_name = name,
         .email = name + "@x.com",
         .password = "segredo",
         .confirm_password = "segredo",
         .accepted_terms = true}));
    EXPECT_TRUE(services().account.is_signed_in());
    taps("PULAR TUTORIAL");
  }
  ~DistantPlayer() { _app.stage.shows({}); }

  void starts() {  // the game; a running one ends without a word to anybody
    _app.stage.shows({});
    _simulated_player.drop();
    _game.make(_app);
    _app.stage.shows([this] { return Part(_game); });
  }
  void restarts_after_crash() {  // the server hears nothing of it, and the phone finds its network late
    net().cut(), starts();
    plays_on(2);
    net().mend();
  }

  void waits_for_battle() {
    ASSERT_TRUE(_meeting.until([&] { return battle() && match().rules.current_player(); }));
    EXPECT_TRUE(match().setup.is_online);
  }
  void lets_a_bot_play(const Habits& habits = {}) {
    _simulated_player.make(match(), seat(), MakeBotMinds(initialize_all_match_bots), habits);
  }

  ShopServices services() { return _game.get()->services(); }
  GlobalGame& profile() { return services().game; }
  RoomLink& room() { return services().room; }
  FlakyNet& net() { return static_cast<FlakyNet&>(_app.net); }
  Stage& stage() { return _app.stage; }
  BattleScreen* battle() { return _game.get()->battle(); }
  Match& match() { return battle()->match(); }
  Seat seat() { return *match().setup.local_seat; }

 private:
  DistantPlayer(Meeting& meeting, std::unique_ptr<Rehearsal> phone)
      : Fingers(phone->app().stage, [&meeting](Seconds time) { meeting.play(time); }),
        _meeting(meeting),
        _phone(std::move(phone)),
        _app(meeting.app(*_phone)) {
    starts();
  }

  Meeting& _meeting;
  const std::unique_ptr<Rehearsal> _phone;
  const App _app;
  Maybe<Orvalis> _game;
  Maybe<SimulatedPlayer> _simulated_player;
};
