#include <cstdlib>

#include "gallery.h"
#include "kit/buttons.h"
#include "profile/global_game.h"

// The player's real game on one board: earn, claim, buy and wear, kill the program, and find everything
// again.
namespace {

const Picture COIN = {"src/assets/ui/currency_store/icon_coin_gold.png"};
const Picture GEM = {"src/assets/ui/currency_store/icon_gem_blue.png"};

// The second inner part takes all height below the title, since it alone has a share. That is what
// lets callers put an empty part with a share of 1 among their content to push the rest to the
// bottom. A size such as {300, 0} sets only a least width.
Part panel(std::string title, Vec size, auto&&... content) {
  return part(
      Panel{},
      {.least = size, .lay = COLUMN, .inside = {7, 7, 7, 12}},
      part({.least = {0, 44}}, caption(std::move(title), 22)),
      part(
          {.lay = COLUMN, .share = 1, .gap = 10, .inside = {16, 14, 16, 4}},
          std::forward<decltype(content)>(content)...));
}

Part balance(const Picture& picture, int amount, Colour colour) {
  return part(
      Plate{},
      {.least = {0, 46}, .share = 1, .lay = ROW, .gap = 6, .inside = {8, 4, 12, 4}},
      part(picture, {.least = 34}),
      part(caption(with_dots(amount), 19, colour), {.share = 1}));
}

// Two neighbours split the row by their shares: 0.25 gives the coloured box 0.25 and the empty
// part 0.75. Both are held at 0.001 or more, so neither share becomes zero or negative. A share
// above 1 is fine: 1.5 stands against 0.001 and looks full.
Part filled(double share, Colour colour) {  // a bar
  return part(
      Slot{},
      {.least = {0, 16}, .lay = ROW, .inside = 3},
      part(Box{.fill = colour, .corners = 5}, {.share = std::max(share, 0.001)}),
      part({.share = std::max(1 - share, 0.001)}));
}

class Board : public Widget {
 public:
  explicit Board(App app)
      : _random(app.random),
        _game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}) {}

 private:
  // The opponent's level is read before the rewards, so it belongs to the player as they were
  // before this duel's XP. A defeat still pays 60 coins and still counts as a match, so it moves
  // the play mission too. The skill shot mission moves in about six duels of ten, whoever wins.
  void play(bool wins) {
    const int opponent = _game->get_average_enemy_level();
    _game->add_coins(wins ? 400 : 60);
    _game->add_trophies(wins ? 12 : -5);
    _game->apply_duel_xp_result(opponent, wins);
    _game->record_mission_progress("mission_play_matches");
    if (_random.chance(0.6)) _game->record_mission_progress("mission_skill_shots");
    if (wins) _game->record_mission_progress("mission_win_match");
    _game->count_finished_match();
  }

  // The red button ends the process with _Exit, which runs no destructors or exit handlers and
  // flushes no streams. After a restart, the board can therefore show only what the game had
  // already saved by itself.
  Part player() {
    const Progress progress = _game->profile().progress();
    // This is the bar's divisor as well as the number in the text. The XP is cast to double before
    // dividing, so 50 of 200 fills 0.25 of the bar instead of being cut to a whole number.
    const int next = Levels::get_xp_required_for_level(progress.level);
    return panel(
        "JOGADOR",
        {300, 0},
        part(Picture{Ranks::get_medallion_res_path(progress.level)}, {.least = 132}),
        caption(
            Ranks::get_clean_rank_title(progress.level), 18, Ranks::get_rank_accent_color(progress.level)),
        caption(format_text("Nv. {} • {}/{} XP", progress.level, progress.xp, next), 15),
        filled(double(progress.xp) / next, 0x4ade80),
        part(
            {.lay = ROW, .gap = 8},
            balance(COIN, _game->coins(), 0xffdb47),
            balance(GEM, _game->gems(), 0x9be3ff)),
        caption(
            format_text("{} troféus • {} combates", _game->trophies(), _game->profile().matches_played),
            15,
            0xc7d6f2),
        part({.share = 1}),
        button(GREEN, "VENCER UM DUELO", [this] { play(true); }),
        button(BLUE, "PERDER UM DUELO", [this] { play(false); }),
        button(RED, "MATAR O PROGRAMA", [] { std::_Exit(0); }));
  }

  // A mission is in one of three states: unfinished, with a grey, disabled button; finished, with
  // a gold one that takes the tap; and claimed, disabled again and reading PAGO. Progress may pass
  // the target: 4 of 3 gives filled() 1.33, which still looks like a full bar.
  Part mission(MissionId id) {
    const Missions::Done& done = _game->missions()[id];
    const bool is_done = done.progress >= id->target;
    return part(
        Slot{},
        {.least = {0, 78}, .lay = ROW, .gap = 10, .inside = {12, 8, 10, 8}},
        part(
            {.lay = COLUMN, .share = 1, .gap = 6, .pack = CENTRE},
            part(
                Text{.text = id->title, .size = 15, .bold = 0.1, .across = BEGIN, .lines = 2},
                {.least = {0, 38}, .across = WHOLE}),
            filled(double(done.progress) / id->target, is_done ? 0xfacc15 : 0x60a5fa)),
        part(
            {.least = {126, 0}, .enabled = is_done && !done.claimed},
            button(
                is_done && !done.claimed ? GOLD : GREY,
                done.claimed ? "PAGO" : format_text("+{}", id->reward_gold),
                [this, id] { _game->claim_mission_reward(id); })));
  }

  // The status decides everything but the day's name and gold. Only TODAY_CLAIMABLE glows and
  // takes taps, only CLAIMED shows the open chest, and MISSED is faded. Any other status gives a
  // plain closed chest that does not react.
  Part chest(int day, const WeeklyDayRow& row) {
    const bool opens = row.status == WeeklyDayRow::TODAY_CLAIMABLE;
    const bool is_open = row.status == WeeklyDayRow::CLAIMED;
    return part(
        Plate{.rim = opens ? 0xfff3a0 : 0xadc7e6, .glow = opens ? Colour(0xffe45a) : CLEAR},
        {.least = {0, 104},
         .share = 1,
         .lay = COLUMN,
         .inside = {3, 8, 3, 6},
         .enabled = opens,
         .alpha = row.status == WeeklyDayRow::MISSED ? 0.45 : 1},
        on_tap([this, day] { _game->claim_weekly_login_day(day); }),
        part(
            Picture{
                is_open ? "src/assets/ui/missions/chest_day_open_glow.png"
                        : "src/assets/ui/missions/chest_day_closed.png"},
            {.least = 44}),
        caption(WEEK_DAYS[day].short_name, 14, row.is_today ? 0xffdb47 : 0xc7d6f2),
        caption(format_text("{}", WEEK_DAYS[day].gold), 13));
  }

  Part missions() {
    const Missions& missions = _game->missions();
    const auto rows = missions.get_weekly_login_days_config();
    // True only when no day is left unclaimed: a single false among the claimed days keeps the big
    // chest grey and disabled.
    const bool whole_week = !std::ranges::count(missions.weekly_login_claimed_days, false);
    return panel(
        "MISSÕES DE HOJE",
        {500, 0},
        each(MissionId::all(), [this](MissionId id) { return mission(id); }),
        part({.share = 1}),
        caption("BAÚS DA SEMANA", 18),
        part(
            {.lay = ROW, .gap = 6},
            each(std::views::iota(0, 7), [this, rows](int day) { return chest(day, rows[day]); })),
        part({.share = 1}),
        part({.enabled = whole_week}, button(whole_week ? GOLD : GREY, "BAÚ DOS SETE DIAS", [this] {
               _game->claim_weekly_extra_reward();
             })));
  }

  // Worn is tested first, then owned, then the price, and the button's colour, text and enabled
  // state must all keep to that order. An owned item skips the price, so it can be put on with an
  // empty purse. A new one needs the full price in its own currency: with a price of 500, a purse
  // of 500 enables it and 499 does not. The same call serves buying and putting on.
  Part item(AvatarItemId id) {
    const bool owned = _game->is_avatar_item_owned(id);
    const bool worn = std::ranges::count(_game->get_equipped_avatar().items(), id);
    const bool for_gems = id->currency() == Currency::GEMS;
    const int purse = for_gems ? _game->gems() : _game->coins();
    return part(
        Slot{.border = worn ? 0xfacc15 : 0x3b5f9c},
        {.least = {0, 56}, .lay = ROW, .gap = 8, .inside = {10, 4, 6, 4}},
        part(Box{.fill = id->accent, .corners = 8}, {.least = 26}),
        part(caption_from_left(id->name, 15, worn ? 0xffdb47 : WHITE), {.share = 1}),
        owned ? Part() : part(for_gems ? GEM : COIN, {.least = 22}),
        part(
            {.least = {108, 0}, .enabled = !worn && (owned || purse >= id->price)},
            button(
                worn || (!owned && purse < id->price) ? GREY
                : owned                               ? BLUE
                                                      : GREEN,
                worn    ? "VESTIDO"
                : owned ? "VESTIR"
                        : with_dots(id->price),
                [this, id] { _game->buy_avatar_item(id); })));
  }

  Part wardrobe() {
    constexpr const char* SLOTS[] = {"CABEÇA", "CORPO", "ROSTO", "COSTAS"};
    // The slot number is cast straight to AvatarSlot, so the names in SLOTS must stand in the
    // order of that enum. Only the first eight items of a slot get a row, and first(8) expects at
    // least that many.
    const auto items = Cosmetics::get_items_by_slot(AvatarSlot(_slot));
    return panel(
        "GUARDA-ROUPA",
        {420, 0},
        part(
            {.lay = ROW, .gap = 6, .pack = CENTRE},
            each(
                std::views::iota(0, 4),
                [&](int slot) {
                  // The tap comes after wardrobe() has returned, so its handler copies the slot
                  // number. The outer lambda may use references because it is needed only while
                  // the row is being built.
                  return choice(GOLD, SLOTS[slot], slot == _slot, [this, slot] { _slot = slot; });
                })),
        each(items.first(8), [this](AvatarItemId id) { return item(id); }));
  }

  Part picture() override {
    return part(
        Box{.fill = {0x0f5ac8, 0xa8e6ff}},
        {.lay = ROW, .gap = 14, .inside = 16, .pack = CENTRE},
        player(),
        missions(),
        wardrobe());
  }

  Random& _random;
  Own<GlobalGame> _game;
  // From 0 to 3, an index into SLOTS and an AvatarSlot at once.
  int _slot = 0;
};

// The board is made once, on opening, and the returned function shares it. Making it inside that
// function would start a new game for every picture.
const Sample PROFILE("profile", [](App app) {
  const auto board = std::make_shared<Own<Board>>(app);
  return [board] { return Part(*board); };
});

}  // namespace
