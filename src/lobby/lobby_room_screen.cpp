/*
 * Lays out the room before a battle and ties its rules to the chat, the sound and the change of
 * scenes. LobbyRoom holds the state and decides; the screen reads it whenever it draws and turns
 * taps into calls on it. The other way round, the room's signals, bound in the constructor, become
 * chat notices, greetings and new scenes. The dialogs have holders of their own and are laid over
 * the screen. The static methods list pictures and pilots from the game's data, so they can be
 * asked before a screen exists.
 */
#include "lobby/lobby_room_screen.h"

#include "battle/setup/rules/battle_map.h"
#include "kit/backdrops.h"
#include "kit/gender_key.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "kit/safe_area.h"

namespace {

const Picture ORB = {"src/assets/ui/hd_theme/tmx_moondisk_orb_icon.png"};

constexpr double TEAM_WIDTH = 366;
// A full turn takes 2 * PI / 0.48, about 13 seconds.
constexpr double ORB_TURNS = 0.48;  // radians a second

// One of the three ways to get ready.
Part two_lines(Surface surface, Sign sign, const char* first, const char* second, Reaction<> tapped) {
  // The three keys of keys() have equal shares, so they divide the row evenly however long their
  // words are.
  return part(
      Slab{surface, 12, 4.5},
      {.least = {0, 62}, .share = 1, .lay = ROW, .gap = 6, .inside = {8, 2, 8, 7}, .pack = CENTRE},
      on_tap(tapped),
      part({.least = 34}, sign.seen),
      part({.lay = COLUMN, .gap = -3, .pack = CENTRE}, caption(first, 16), caption(second, 16)));
}

}  // namespace

// Members are built in the order of their declaration. _room must stay declared before _map, which
// gets a reference to it here, and before the cards, which get one below.
LobbyRoomScreen::LobbyRoomScreen(const ShopServices& services, MapLoader& maps)
    : _services(services),
      _room(LobbyRoom::Surroundings{services.stage, services.random, maps, services.game, services.room}),
      _map(services, maps, *_room),
      _chat(services.social, TacticalChatPanel::LOBBY),
      _chatter(services.stage, services.social, services.game, BotChatter::LOBBY) {
  // team() finds a card by its seat number, so the cards must be added in the order of ALL_SEATS
  // and none may be left out.
  for (const Seat seat : ALL_SEATS) _cards.emplace_back(services, *_room, seat);
  _chat->command_interceptor = [this](const std::string& text) { hear_command(text); };
  listen(_chat->moderation_asked, [this] {
    open(_moderation, _services.social, _services.game, ModerationContext::ROOM_CHAT);
  });
  // The room doesn't know the chat. What it has to say passes through here, with the seat it
  // concerns if there is one.
  listen(_room->said, [this](const std::string& text, std::optional<Seat> about) {
    _services.social.chat->notice(text, about);
  });
  // Each arrival makes the click, but only one marked as greeting is answered by the chatter.
  listen(_room->arrived, [this](const Arrivals::Arrival& it) {
    _services.sound.play_click();
    if (it.greets) _chatter->greet(it.seat);
  });
  // The room alone decides when the battle begins. The start key merely calls start(), and the
  // scene changes when this signal comes, for host and guest alike.
  listen(_room->begins, [this] { _services.screens.change_scene_smooth(Scene::BATTLE_ARENA); });
  listen(_room->thrown_out, [this] { _services.screens.change_scene_smooth(Scene::MAIN_MENU); });
}

// Gathers what the cards, the map strip and the items dialog name themselves, and adds what this
// screen draws directly. A picture newly used in one of them belongs in that class's own list; one
// used here belongs in the list below.
std::vector<std::string> LobbyRoomScreen::pictures(const GlobalGame& game, MapLoader& maps) {
  const NextMatch& match = game.next_match;
  std::vector<std::string> all = SeatCard::pictures(match);
  for (const std::string& it :
       MapView::pictures(load_battle_map(maps, match.selected_map, match.online_match_seed)))
    all.push_back(it);
  for (const std::string& it : BattleItemsModal::pictures()) all.push_back(it);
  for (const Picture& it : {ORB, SWORDS, SKINS}) all.push_back(it.path);
  all.push_back(Sky::CLOUD);
  return all;
}

// Names just the player's own pilot, with the mobile and the outfit from the profile.
std::vector<PilotAvatarComposer::Seat> LobbyRoomScreen::pilots(const GlobalGame& game) {
  return {{game.profile().selected_character, game.get_equipped_avatar()}};
}

void LobbyRoomScreen::entered() {
  after(0.1, [this] { _services.sound.play_menu_bgm("lobby"); }, REAL);  // the picture comes first
}

// Cuts off the command word and hands on the rest, with the space before it: "/kick 3" becomes "
// 3". The text must have at least the five characters of "/kick", as substr throws when it starts
// past the end.
void LobbyRoomScreen::hear_command(const std::string& text) {
  _room->execute_host_kick_command(text.substr(std::string_view("/kick").size()));
}

// The same dialog serves both mobiles. The purpose is captured by value, so that the answer, which
// comes much later, still goes to the right one of the two.
void LobbyRoomScreen::choose_mobile(MobilePicker::Purpose purpose) {
  listen(open(_picker, _services, purpose).chosen, [this, purpose](MobileId mobile) {
    close(_picker);
    if (purpose == MobilePicker::FIRST)
      _services.game.select_character(mobile);
    else
      _services.game.set_secondary_character(mobile);
  });
}

// The room must move on first, as the music is chosen by the map it names afterwards.
void LobbyRoomScreen::change_map() {
  _room->select_next_map();
  _services.sound.play_map_bgm(_room->map());
}

Part LobbyRoomScreen::picture() {
  return covered(screen(), _picker, _items, _moderation, _shop);
}

Part LobbyRoomScreen::screen() {
  return part(
      Sky{},
      {},
      part(
          SafeAreaHelper::apply_safe_margins_to_container({.lay = COLUMN, .gap = 8}, size(), safe()),
          header(),
          part({.share = 1, .lay = ROW, .gap = 10}, team(Team::A), centre(), team(Team::B))));
}

// A guest reads there how the room is set up, in the same colours.
Part LobbyRoomScreen::header() {
  const NextMatch& match = _room->match();
  const auto rule = [&](MatchRuleMode mode) {
    return choice(
        GOLD, name_of(mode), match.match_rule_mode == mode, [this, mode] { _room->set_rule_mode(mode); });
  };
  // The index counts from 0, the teams from 1: i = 2 gives the key "3v3" and sets a team size of
  // 3.
  const auto size = [&](int i) {
    // The size is set first, so that the chat forgets the seats that are closed under the new size
    // and not under the old one.
    const auto choose = [this, i] {
      _room->set_team_size(i + 1);
      _services.social.chat->forget_closed_seats();
    };
    // A size is open to choice only if the room has seats for all at that size.
    return choice(
        GOLD,
        format_text("{}v{}", i + 1, i + 1),
        match.match_team_size == i + 1,
        when(_room->has_seats_for_all(i + 1), choose));
  };
  return part(
      {.least = {0, 50}, .lay = ROW, .gap = 10},
      button(
          RED,
          "◀  VOLTAR",
          [this] {
            // Leaves the room before the scene changes, while this screen and its room still
            // exist.
            _room->leave();
            _services.screens.change_scene_smooth(Scene::MAIN_MENU);
          }),
      part({.share = 1}),
      caption(format_text("SALA #{:03}", std::max(match.active_room_number, 1)), 23, 0xfde047),
      part({.least = {8, 0}}),
      part(
          {.lay = ROW, .gap = 4, .enabled = _room->may_choose()},
          each(std::array{MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG}, rule),
          part({.least = {10, 0}}),
          each(TEAM_SEATS, size)),
      part({.share = 1}),
      gender_key(_services.game),
      button(GOLD, {SKINS, "SHOP"}, [this] { open(_shop, _services, "lobby"); }));
}

Part LobbyRoomScreen::team(Team team) const {
  const bool is_a = team == Team::A;
  return part(
      {.least = {TEAM_WIDTH, 0}},
      titled(
          is_a ? "TIME A - AZUL" : "TIME B - VERMELHO",
          part(
              {.lay = COLUMN, .gap = 6},
              each(
                  TEAM_SEATS,
                  [this, team](int place) {
                    // Counts on the seats of a team lying side by side in _cards: the team's first
                    // seat plus the place, from 0, gives the card.
                    return part({.share = 1}, _cards[size_t(first_seat(team)) + size_t(place)]);
                  })),
          {},
          {.head = 36, .surface = is_a ? BLUE : RED}));
}

// The key for the second mobile appears only under the TAG rule; otherwise an empty Part takes its
// place in the column. The chat alone has a share, so it takes the height that the others leave.
Part LobbyRoomScreen::centre() {
  const bool is_tag = _room->match().match_rule_mode == MatchRuleMode::TAG;
  const MobileId second = _services.game.profile().get_secondary_character();
  return part(
      {.share = 1, .lay = COLUMN, .gap = 8},
      map(),
      bonuses(),
      keys(),
      is_tag ? button(
                   BLUE,
                   format_text("🔄 2º MOBILE (TAG): {}", second->name),
                   [this] { choose_mobile(MobilePicker::SECOND); })
             : Part(),
      part({.share = 1}, _chat),
      start_key());
}

// For the host the area is 20 higher than the strip of 152, so the key at its lower end hangs over
// the map's edge. A guest has no such key and needs no extra room.
Part LobbyRoomScreen::map() {
  return part(
      {.least = {0, _room->is_host() ? 172 : 152}},
      part(
          Plate{.rim = 0xfde047, .body = 0x14213d, .border = 0xb45309},
          {.least = {0, 152}, .across = WHOLE, .down = BEGIN, .inside = 7},
          _map),
      part(
          ORB,
          {.at = {8, -10},
           .least = 54,
           .across = END,
           .down = BEGIN,
           .turn = std::fmod(now() * ORB_TURNS, 2 * PI)}),
      _room->is_host()
          ? part(
                {.across = CENTRE, .down = END},
                button(BLUE, "❖  TROCAR MAPA  ❖", when(_room->may_choose(), [this] { change_map(); })))
          : Part());
}

// What the player's own outfit is good for.
Part LobbyRoomScreen::bonuses() const {
  // Texts and icons are matched by position alone. BONUS_ICONS must have an icon for each text, in
  // the same order.
  const auto texts = Cosmetics::calculate_loadout_stats(_services.game.get_equipped_avatar()).texts();
  return part(
      Slot{}, {.least = {0, 30}, .lay = ROW, .inside = {6, 0, 6, 0}}, each(texts.size(), [&](size_t i) {
        return part(
            {.share = 1, .lay = ROW, .gap = 4, .pack = CENTRE},
            part(BONUS_ICONS[i], {.least = 20, .down = CENTRE}),
            caption(texts[i], 15));
      }));
}

Part LobbyRoomScreen::keys() {
  return part(
      {.lay = ROW, .gap = 8},
      two_lines(BLUE, Icon::GEAR, "ESCOLHER", "MOBILE", [this] { choose_mobile(MobilePicker::FIRST); }),
      two_lines(BLUE, Icon::ROCKET, "ITENS DE", "BATALHA", [this] { open(_items, _services); }),
      two_lines(BLUE, Icon::SWAP, "MUDAR", "TIME", [this] { _room->switch_team(); }));
}

// The order of the tests matters. A lost connection comes before everything else, then a start
// under way, and only then does it count who is host. In the waiting states nullptr is passed, so
// a tap has no reaction to call. Host and guest both call the room's start(), and a guest who is
// ready can still press the key; the room tells these cases apart.
Part LobbyRoomScreen::start_key() {
  const auto start = [this] { _room->start(); };
  if (_room->is_cut_off()) return action(GREEN, "⏳ RECONECTANDO...", nullptr);
  if (_room->is_starting()) return action(GREEN, "⏳ INICIANDO...", nullptr);
  if (_room->is_host())
    return _room->are_all_active_players_ready() ? action(GREEN, {SWORDS, "INICIAR PARTIDA"}, start)
                                                 : action(GREEN, "AGUARDANDO TODOS PRONTOS...", nullptr);
  return _room->match().local_player().is_ready ? action(GOLD, "PRONTO! (AGUARDANDO)", start)
                                                : action(GREEN, {Icon::CHECK, "MARCAR PRONTO"}, start);
}
