// Two monkeys play the whole game on the real server, while their networks fail and their games are killed.
//
// Here each seed's first minute is always alike. For a whole night, with as many deaths as you like:
//   MONKEY_LIVES=100 build/checked/app_tests --gtest_filter='Monkeys*' --gtest_random_seed=7 2>night.txt
// That file tells all that they did, and what was paid. The same seed and deaths repeat it.
#include <chrono>

#include "ai/bot_tactical_brain.h"
#include "app/books.h"
#include "app/memory.h"
#include "app/monkey.h"
#include "app/orvalis.h"
#include "engine/core/runtime.h"
#include "online/phone.h"
#include "server/meeting.h"
#include "shop/rules/scripted_stores.h"

namespace {

constexpr const char* INTO_BATTLE[] = {"JOGAR", "MARCAR PRONTO", "INICIAR PARTIDA"};
// The order matters, as presses_one_of() takes the first text that can be pressed. A confirmation
// comes before the button that leads to it, and general ways such as VOLTAR are tried after the
// special ones.
constexpr const char* WAYS_OUT[] = {
    "CONFIRMAR ABANDONO",
    "ABANDONAR PARTIDA",
    "SAIR DO TUTORIAL",
    "IR PRO MENU",
    "IR PARA A ARENA",
    "PULAR",
    "AVANÇAR",
    "ENTENDI",
    "APENAS SAIR",
    "CONTINUAR",
    "FECHAR",
    "VOLTAR",
    "CANCELAR",
    "✕",
    "CONFIRMAR MOBILE",
    "SAIR DA SALA",
    "Menu"};

constexpr Seconds PATIENCE = 20;

// Counts the pieces of music that are heard.
struct Loudspeaker : Sounds {
  std::set<int> music;
  int last = 0;
  // Numbers go up from 1 and aren't used twice, so a stopped piece can't be mistaken for a later
  // one.
  Voice play(const std::string&, Volume) override { return music.insert(++last), Voice(last); }
  // Clips get 0, which play() above never gives to music, so they aren't counted.
  Voice play(std::shared_ptr<const Clip>, Volume) override { return Voice(0); }
  void change(Voice, Volume) override {}
  void stop(Voice voice) override { music.erase(int(voice)); }
  void mute(bool) override {}
  bool playing(Voice voice) const override { return music.contains(int(voice)); }
  Seconds length(Voice) const override { return 1; }
};

// One player whose phone, disk, store and books outlive the game. starts() builds a game on them
// and dies() tears it down, so each new life is measured against what the last one left. Between
// the two, acts() chooses deeds, and check() looks at the result after each 0.1 s of play.
class Player {
 public:
  Player(Meeting& meeting, std::string name, uint64_t seed, std::function<void(Seconds)> plays)
      : _name(std::move(name)), _random(seed), _plays(std::move(plays)), _phones_app(meeting.app(_phone)) {
    // The address and the id are set before starts(), so that the first game already finds them.
    device().settings = {{"ORVALIS_API_URL", meeting.address()}};
    device().id = _store.name = _name;
    _thief = &meeting.guest();
    starts();
  }
  ~Player() { dies(); }

  void starts() {
    ++lives;
    // Takes back the count that dies() had set, before new Files are opened on the same disk.
    _disk->steps = -1;
    _files = files_on(_disk);
    _sounds = {};
    // Half the lives are sure to pay. The others draw one of five outcomes, PAYS perhaps among
    // them.
    _store.next = _random.pick(2) ? Payment::PAYS : Payment(_random.pick(5));
    if (_random.pick(3) == 0) _store.pay_what_waits();
    Stage& stage = _phones_app.stage;
    stage.speed = 1;
    _app.emplace(
        App{stage, _random, *_files, _phones_app.resources, _sounds, _phones_app.net, _phones_app.device});
    Orvalis& game = _game.make(*_app, StorePlugins{.play = &_store});
    // The books look at the profile before begin(), so what the game does from there on counts as
    // a new change and not as a loss. In the first life there are no pages yet, and nothing is
    // compared.
    _books.check_after_restart(game.services().game.profile());
    stage.listen(game.services().billing.credited, [this](CurrencyPackId pack, int amount) {
      _books.credited(pack->currency, amount);
    });
    stage.listen(game.services().account.signed_in, [this] { check_account(); });
    game.begin();
    stage.shows([this] { return Part(_game); });
    // Each life has a new monkey, which has forgotten what it pressed and which texts it saw, and
    // needs its words again.
    _monkey.emplace(_name, *_app, _random, _plays);
    _monkey->words = {
        email(0), email(1), "segredo", "segredo", "EXCLUIR", "#001", "1234", "oi", "👩‍🚀{}"};
    _monkey->log(format_text("lives for the {}. time", lives));
    _born = _now;
  }

  // Killed: the last writes may not have reached the disk, and the server hears nothing of it.
  void dies() {
    _monkey->log("dies");
    // Set before the game is torn down, so that it already holds for writes made on the way out.
    // Two times in three it's 0, otherwise something from 0 to 2999.
    _disk->steps = _random.pick(3) ? 0 : _random.pick(3000);
    // Cut before the game is dropped, so that its end can't send a farewell. The bot goes before
    // the game whose match it plays, and the network comes back only after the workers have
    // finished.
    net().cut();
    _simulated_player.drop();
    _phones_app.stage.shows({});
    _game.drop();
    inside::wait_for_workers();
    net().mend();
  }

  void acts() {
    if (_random.pick(40) == 0) change_network();
    if (_random.pick(200) == 0) thief_signs_in();
    if (needs_account() && _random.pick(2)) return signs_in_or_up();
    if (!is_in_match()) _simulated_player.drop();
    if (is_in_match() && !_simulated_player && _random.pick(20) == 0) lets_a_bot_play();
    // While a bot plays, 19 of 20 turns just let time pass. The rest fall through to the monkey,
    // which then interferes with the bot's match.
    if (_simulated_player && _random.pick(20)) return _monkey->rests(1);
    if (_random.pick(12) == 0 && _monkey->presses_one_of(INTO_BATTLE)) return;
    _monkey->acts();
  }

  void returns_to_menu() {
    _monkey->log("returns to the menu");
    // A broken network could hold the player on some screen, and that wouldn't be a dead end of
    // the menus.
    net().mend(), net().spoils = 0;
    for (int tries = 0; tries < 150; ++tries) {
      // JOGAR and OPÇÕES together are the sign of the main menu; either one alone isn't enough.
      if (_monkey->can_press("JOGAR") && _monkey->can_press("OPÇÕES")) return;
      if (needs_account())
        signs_in_or_up();
      else if (!_monkey->presses_one_of(WAYS_OUT))
        _monkey->holds(KEY_BACK, 0.1);
      _plays(0.3);
    }
    ADD_FAILURE() << _name << " finds no way out";
  }

  void check() {
    // Night::play() calls this once for each 0.1 s, and the times added up below rely on that
    // step.
    _now += 0.1;
    const OnlineServices services = _game.get()->services();
    const Scene scene = services.screens.scene();
    _books.check(services.game.profile(), _now, scene == Scene::BATTLE_ARENA);
    check_scene(scene);
    // Less may be credited than was paid, as a purchase can still be waiting. More means that one
    // was counted twice.
    for (const Currency of : {Currency::GOLD, Currency::GEMS})
      EXPECT_LE(_books.sold()[size_t(of)], paid_for(of)) << "Paid once, and credited twice";
    EXPECT_LE(_sounds.music.size(), 1u);
    // Any speed but 1 counts, and the sum begins anew at 1, so a slow or fast passage must end
    // within 20 s.
    _slow_for = _phones_app.stage.speed == 1 ? 0 : _slow_for + 0.1;
    EXPECT_LT(_slow_for, 20);
  }

  FlakyNet& net() { return static_cast<FlakyNet&>(_phones_app.net); }
  ScriptedDevice& device() { return static_cast<ScriptedDevice&>(_phones_app.device); }

  int lives = 0;

 private:
  void change_network() {
    // 0 cuts the network, 0 to 2 spoil and repeat, 2 is also slow, and 3 to 5 give a good one. It
    // stays so until the next change, a death, a fall of the server or the way back to the menu.
    const int how = _random.pick(6);
    how == 0 ? net().cut() : net().mend();
    net().spoils = how < 3 ? 0.3 : 0;
    net().most_latency = how == 2 ? 2 : 0;
    net().repeats = how < 3 ? 0.1 : 0;
    _monkey->log(format_text("has network {}", how));
  }

  int paid_for(Currency of) const {
    int sum = 0;
    // Covers all lives, as the books' sums do, because _store isn't made anew in starts(). Names
    // that aren't in the catalogue add nothing.
    for (const std::string& pack : _store.sold)
      if (const auto known = CurrencyPackId::named(pack); known && (*known)->currency == of)
        sum += (*known)->total();
    return sum;
  }

  // Nothing but the player's own doing leads into a room or match, or a restart back into the last one.
  void check_scene(Scene scene) {
    // exchange() returns the count from the last check. If it equals the present one, nothing was
    // done meanwhile and the idle time grows.
    _idle = std::exchange(_deeds, _monkey->deeds) == _monkey->deeds ? _idle + 0.1 : 0;
    // The exchange stands first so that _scene is kept up to date whatever the other conditions
    // say. A restart has PATIENCE seconds to lead back into a room or match unasked.
    if (std::exchange(_scene, scene) != scene && scene != Scene::MAIN_MENU && _now - _born > PATIENCE)
      EXPECT_LT(_idle, PATIENCE) << "Nobody has asked for this";
    const bool is_held =
        scene == Scene::MAIN_MENU && _game.get()->services().room.where() >= RoomLink::IN_ROOM;
    _held_for = is_held ? _held_for + 0.1 : 0;
    EXPECT_LT(_held_for, 5) << "The menu is shown, though the player sits in a room";
  }

  // Nobody gets into an account whose name wasn't typed.
  void check_account() {
    const std::string email = _game.get()->services().account.holder().email;
    const std::string name = email.substr(0, email.find('@'));
    // Compares the part before the @ in lower case with the fields last seen: "ana0" must be found
    // in them.
    EXPECT_NE(lower_case(_monkey->written).find(name), std::string::npos)
        << name << " in " << _monkey->written;
  }

  void thief_signs_in() {  // to this player's account, from another phone
    const Account& account = _game.get()->services().account;
    if (!account.is_signed_in()) return;
    // The thief uses the password that signs_in_or_up() gives to each account. The answer is
    // ignored, as the check is how this player's game bears it.
    _monkey->log("loses the account to a thief");
    (*_thief)->account->login_account({account.holder().email, "segredo"}).start([](AccountAnswer) {});
  }

  // Each player has two accounts, 0 and 1, so that changing between them is tried as well.
  std::string email(int account) const { return format_text("{}{}@x.com", lower_case(_name), account); }
  bool needs_account() { return _monkey->can_press("E ENTRAR") || _monkey->can_press("ENTRAR NO JOGO"); }
  void signs_in_or_up() {
    const int account = _random.pick(2);
    const bool is_new = _random.pick(2);
    _monkey->log(format_text("{} as {}", is_new ? "signs up" : "signs in", email(account)));
    _monkey->presses_one_of(std::array{is_new ? "CRIAR NOVA CONTA" : "VOLTAR AO LOGIN"});
    // Gives up if the form on the screen isn't the wanted one. acts() or returns_to_menu() comes
    // back here while an account is needed.
    if (is_new != _monkey->can_press("CADASTRAR E")) return;
    if (is_new) _monkey->fills(0, format_text("{}{}", _name, account));
    // Fields are counted from 0 and differ by form: the address is field 2 when signing up and 0
    // when signing in, and the password follows it.
    _monkey->fills(is_new ? 2 : 0, email(account));
    _monkey->fills(is_new ? 3 : 1, "segredo");
    if (is_new) _monkey->fills(4, "segredo");
    // Pressed only while no ✓ is seen, since an earlier try may have left one.
    if (is_new && !_monkey->can_press("✓")) _monkey->presses_one_of(std::array{"5. Declaro"});
    _monkey->presses_one_of(std::array{"E ENTRAR", "ENTRAR NO JOGO"});
    _plays(1);
  }

  bool is_in_match() {
    BattleScreen* const battle = _game.get()->battle();
    // A battle without a current player hasn't begun its turns yet, so no bot is put into it.
    return battle && !battle->match().is_over() && battle->match().rules.current_player();
  }
  void lets_a_bot_play() {
    _monkey->log("lets a bot play");
    Match& match = _game.get()->battle()->match();
    // Health is lowered only in a local match that is no lesson. An online one is shared with the
    // server, and a lesson has its own course.
    const bool is_theirs = match.setup.is_online || match.setup.is_lesson;
    for (const Seat seat : ALL_SEATS)
      if (!is_theirs && match.combatants[seat].plays && match.mobiles[seat]->is_alive())
        match.overrule().mobile(seat)->set_health_authoritative(40, 40, 0);  // so that it ends tonight
    _simulated_player.make(match, *match.setup.local_seat, MakeBotMinds(initialize_all_match_bots), Habits{});
  }

  const std::string _name;
  Random _random;
  const std::function<void(Seconds)> _plays;
  Rehearsal _phone;
  const App _phones_app;  // the game gets another one, with a disk, a shop and sounds that are watched
  // Shared with the Files that starts() makes anew, so each game finds what the one before it had
  // written.
  const std::shared_ptr<MemoryDisk> _disk = std::make_shared<MemoryDisk>();
  std::unique_ptr<Files> _files;
  Loudspeaker _sounds;
  ScriptedPlay _store;
  std::optional<App> _app;
  Maybe<Orvalis> _game;
  Maybe<SimulatedPlayer> _simulated_player;
  std::optional<Monkey> _monkey;
  Books _books;
  Guest* _thief = nullptr;
  Scene _scene = Scene::MAIN_MENU;
  int _deeds = 0;
  Seconds _now = 0, _born = 0, _idle = 0, _slow_for = 0, _held_for = 0;
};

// Lets both players act by turns against one server and draws when a game dies or the server
// falls. Whoever lets time pass, it passes for the whole meeting, and both players are checked
// after each step.
class Night {
 public:
  explicit Night(uint64_t seed) : _meeting(seed), _random(seed) {
    for (const char* name : {"Ana", "Beto"})
      _players.emplace_back(_meeting, name, _random.bits(), [this](Seconds time) { play(time); });
  }

  void pass(int deaths, int deeds_a_life) {
    // Ends at the first failure, so that the log stops close to its cause.
    while (deaths > 0 && !testing::Test::HasFailure()) {
      for (Player& it : _players) it.acts();
      // A death has a chance of 1 in deeds_a_life each round and a fall 1 in 20 times that, so the
      // server falls about once in 20 deaths.
      if (_random.pick(20 * deeds_a_life) == 0) server_falls();
      if (_random.pick(deeds_a_life)) continue;
      Player& one = _random.pick(2) ? _players.front() : _players.back();
      if (_random.pick(2)) one.returns_to_menu();
      one.dies(), one.starts(), --deaths;
      pass_hours(_random.between(0, 24));
      log_line(format_text("{} bytes", double(memory())));
    }
  }

 private:
  void play(Seconds time) {
    // Time goes in whole steps of 0.1 and is rounded up: 0.25 s takes three steps, and 0.05 s
    // takes one.
    for (; time > 0; time -= 0.1) {
      _meeting.play(0.1);
      for (Player& it : _players) it.check();
    }
  }
  void pass_hours(double hours) {
    using namespace std::chrono;
    _clock += 3600 * hours;
    // Whole days since 1970: the first clock gives 20717, with about 9.8 hours left until
    // midnight, so a pause of 10 hours brings the next day and its rewards. Server and phones get
    // the same clock and day.
    const year_month_day date{sys_days(days(int(_clock / 86400)))};
    const Day today = {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
    for (ScriptedDevice* it :
         {&_meeting.servers_device, &_players.front().device(), &_players.back().device()})
      it->clock = _clock, it->day = today;
  }
  void server_falls() {
    log_line("The server falls");
    // Both phones lose the network before the restart and get it back after it, even one that
    // change_network() had cut.
    for (Player& it : _players) it.net().cut();
    _meeting.restart_server();
    for (Player& it : _players) it.net().mend();
  }

  Meeting _meeting;
  Random _random;
  // A list, because players mustn't move: their listeners hold this, and each monkey refers to its
  // player's Random.
  std::list<Player> _players;
  double _clock = 1'790'000'000;
};

TEST(MonkeysNight, ends_without_a_crash_a_dead_end_or_a_lost_coin) {
  const char* const lives = std::getenv("MONKEY_LIVES");
  Night night{uint64_t(GTEST_FLAG_GET(random_seed))};
  // Without MONKEY_LIVES there are 2 deaths, with about 6 rounds of deeds to each; with it, about
  // 100 rounds. A value that isn't a number gives 0, and the night ends at once.
  night.pass(lives ? std::atoi(lives) : 2, lives ? 100 : 6);
}

}  // namespace
