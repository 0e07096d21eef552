/*
 * Opens the beginner lesson at a chosen card and registers samples of its stops. Opening one
 * builds the app, sets up the tutorial match in its game and puts a battle screen on it. Once the
 * widget is entered, a coroutine plays the steps in turn and returns at the requested card, so a
 * sample's drawing time has to be later than the script needs to get there.
 */
#include "app/orvalis.h"
#include "battle/battle_screen.h"
#include "battle/setup/rules/battle_map.h"
#include "battle/tutorial/ideal_force.h"
#include "gallery.h"

// The first lesson, up to one of its cards: a scripted player does what the cards before it say. In the
// gallery you can play on from there.
namespace {

constexpr Seat OWN = BeginnerTutorial::PLAYER, TARGET = BeginnerTutorial::TARGET;

// Names the card at which the script stops. COMPLETION is never compared, so it plays through to
// the last press.
enum Card { MOVE, ANGLE, SHOOT, WEAPON, ITEM, DUAL_ARMED, WEATHER, COMPLETION };

class LessonBattle : public Widget {
 public:
  LessonBattle(App app, Card card, MobileId mobile) : _stage(app.stage), _card(card), _orvalis(app) {
    GlobalGame& game = _orvalis->services().game;
    game.select_character(mobile);
    game.configure_beginner_tutorial_match();
    // The setup is taken out of the game, so the character and the tutorial match have to be
    // chosen first.
    const MatchSetup setup = take_match_setup(game, app.random);
    MapLoader maps(app.resources);
    _screen.make(_orvalis->services(), setup, load_battle_map(maps, setup.map, setup.seed));
  }

 private:
  void entered() override { follow_cards(); }

  Match& match() { return _screen.get()->match(); }
  void fire() {
    const VehicleBase& own = *match().mobiles[OWN];
    const double angle = own.get_real_shoot_angle();
    // The search gives a share of the full force: 0.5 becomes half of MAX_SHOOT_FORCE below.
    const double force =
        find_ideal_force(match().bots.view(OWN), own.aim().weapon(), angle, match().mobiles[TARGET]->place());
    match().fire({.seat = OWN, .angle = angle, .force = force * MAX_SHOOT_FORCE});
  }
  Task hold(Key key, Seconds time) {
    _stage.press(key);
    co_await seconds(time);
    _stage.release(key);
    co_await seconds(0.5);
  }
  // Goes straight on if OWN may already act, otherwise looks again each frame.
  Task wait_for_turn() {
    while (!match().may_act(OWN)) co_await next_frame();
  }
  Task follow_cards() {
    co_await seconds(1.5);
    if (_card == MOVE) co_return;
    co_await hold(KEY_RIGHT, 0.3);
    if (_card == ANGLE) co_return;
    co_await hold(KEY_UP, 0.3);
    if (_card == SHOOT) co_return;
    fire();
    co_await wait_for_turn();
    if (_card == WEAPON) co_return;
    match().choose_weapon(OWN, WeaponType::SHOT2);
    co_await seconds(0.3);
    if (_card == ITEM) co_return;
    match().use_item(OWN, "dual");
    co_await seconds(0.3);
    if (_card == DUAL_ARMED) co_return;
    fire();
    // After the second shot the script waits for this text and not for its turn, since the press
    // below needs it on the stage.
    const char* const read = "ENTENDI! IR P/ GRADUAÇÃO";
    while (!_stage.sees(read)) co_await next_frame();
    if (_card == WEATHER) co_return;
    co_await seconds(0.3);
    _stage.press(read), _stage.release();
  }
  Part picture() override { return part({}, _screen); }

  Stage& _stage;
  const Card _card;
  // Declared before the screen, which uses its services, so that it's destroyed after it.
  const Own<Orvalis> _orvalis;
  Maybe<BattleScreen> _screen;
};

auto lesson(Card card, MobileId mobile = "toy_soldier") {
  return [card, mobile](App app) {
    const auto made = std::make_shared<Own<LessonBattle>>(app, card, mobile);
    return [made] { return Part(*made); };
  };
}

const Sample MOVES("lesson_1_move", lesson(MOVE), 2.5);
const Sample AIMS("lesson_2_angle", lesson(ANGLE), 3);
const Sample FIRES("lesson_3_force", lesson(SHOOT), 4);
// The first shot leaves after about 1.5 + 0.8 + 0.8 = 3.1 seconds. At 4.2 it's barely a second
// old, while the 12 of the next sample leave time for the turn to come back.
const Sample FLIES("lesson_3_shot", lesson(WEAPON), 4.2);
const Sample CHOOSES("lesson_4_weapon", lesson(WEAPON), 12);
const Sample ITEMS("lesson_5_item", lesson(ITEM), 13);
const Sample DUALS("lesson_5_dual_armed", lesson(DUAL_ARMED, "toy_engineer"), 13);
const Sample READS("lesson_6_weather", lesson(WEATHER), 22);
const Sample ENDS("lesson_end", lesson(COMPLETION), 23);

const Sample WELCOME("lesson_welcome", [](App app) {
  const auto orvalis = std::make_shared<Own<Orvalis>>(app);
  const auto prompt = std::make_shared<Own<TutorialWelcomePrompt>>();
  return [orvalis, prompt] { return part({}, part({.enabled = false}, *orvalis), *prompt); };
});

}  // namespace
