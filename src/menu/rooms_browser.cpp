/*
 * Draws the window of open rooms, with forms beside the list to join by number or to create a
 * room. What is typed, chosen and heard from the server lives in RoomEntry; the window adds the
 * scroll, the map pictures and the PIN prompt. A task without an end of its own loads the pictures
 * one by one, and a row shows an empty frame until its picture is there. The ways into a room lead
 * to RoomEntry, which lets through one request at a time.
 */
#include "menu/rooms_browser.h"

#include "kit/ornaments.h"

namespace {

constexpr Vec MAP_SIZE = {104, 68};
constexpr double HEIGHT = 88, BETWEEN = 7;  // of the rooms' rows
// Picked by asks_pin, so a private room that is full keeps this colour while its badge turns red.
constexpr Surface OPEN_ROOM = {0x2a62c8, 0x123a8c, 0x0a1f52, 0x60a5fa},
                  PRIVATE_ROOM = {0x4c3fa0, 0x28256a, 0x14123c, 0xf59e0b};

Surface surface_of(RoomCard::State state) {
  // In the order of RoomCard::State, which is the index.
  constexpr Surface SURFACES[] = {GREEN, GOLD, RED, BRONZE};
  return SURFACES[state];
}
Surface surface_of(MatchRuleMode rules) {
  constexpr Surface CYAN = {0x22d3ee, 0x0e7490, 0x0c3f4e, 0xcffafe};
  // One for each rule: a new MatchRuleMode needs a colour here and a higher count in
  // create_form().
  constexpr Surface SURFACES[] = {BROWN, PURPLE, CYAN};
  return SURFACES[size_t(rules)];
}

Text line(const std::string& text, double size, Colour colour) {
  return yielding(caption_from_left(text, size, colour));
}

Part heading(Icon::Kind sign, const char* text) {
  return part({.lay = ROW, .gap = 8}, part(Icon{sign}, {.least = 22}), caption_from_left(text, 16));
}

Part field(Typing* text, const char* hint, std::function<void()> done = nullptr) {
  return input(text, {.size = 16, .across = BEGIN}, hint, {.least = {0, 46}}, std::move(done));
}

}  // namespace

RoomsBrowser::RoomsBrowser(const OnlineServices& services, RoomEntry& entry)
    : _services(services), _entry(entry) {
  // Each new window asks for the rooms afresh and sets the team size back to 1.
  _entry.open();
}

void RoomsBrowser::entered() {
  Modal::entered();
  _drawing = draw_maps();
}

// The maps' own pictures fill the glass: a list of them would fill a phone's memory.
Task RoomsBrowser::draw_maps() {
  // The wait stands in the loop's step, so continue also lets a frame pass. The search starts over
  // each time, as a refresh may have brought other rooms.
  for (;; co_await next_frame()) {
    const RoomEntry::Rooms& rooms = _entry.rooms();
    // A picture counts as done once it has an entry, even an empty one, so an unreadable file
    // isn't tried again.
    const auto next =
        std::ranges::find_if(rooms, [this](const auto& room) { return !_maps.contains(room->picture); });
    if (next == rooms.end()) continue;
    // Copied, because the list may be replaced during the wait below, and next would then point
    // nowhere.
    const std::string picture = (*next)->picture;
    std::string file;
    _services.resources.read(picture, file);
    _maps[picture] = co_await aside<SharedImage>([file] {
      constexpr int SHARP = int(2 * MAP_SIZE.y);  // on a fine glass
      const auto whole = Image::read(file);
      if (!whole) return SharedImage();
      // An image of 800 by 600 becomes 181 by 136: twice the height of MAP_SIZE, in its own
      // proportions.
      return SharedImage(
          std::make_shared<Image>(whole->resized(SHARP * whole->width() / whole->height(), SHARP)));
    });
  }
}

void RoomsBrowser::enter(const RoomCard& room) {
  if (!room.asks_pin) return _entry.join(room.target);
  // The target is copied, since the card may be gone when the PIN comes. Joining comes before
  // closing, because the PIN may be the prompt's own text.
  listen(open(_prompt, room.label).answered, [this, target = room.target](const std::string& pin) {
    _entry.join(target, pin);
    close(_prompt);
  });
}

Part RoomsBrowser::picture() {
  return covered(
      window(
          {.title = "SALAS ONLINE", .least = {1180, 640}, .most = {1360, 692}},
          part(
              {.lay = COLUMN, .gap = 10},
              keys(),
              part(
                  {.share = 1, .lay = ROW, .gap = 14},
                  rooms(),
                  part({.least = {420, 0}, .lay = COLUMN, .gap = 10}, join_form(), create_form())))),
      _prompt);
}

Part RoomsBrowser::keys() {
  const bool may = !_entry.is_entering();
  return part(
      {.lay = ROW, .gap = 10},
      part({.share = 1, .down = CENTRE}, status(_entry.tone(), _entry.status())),
      button(GOLD, {Icon::BOLT, "PARTIDA RÁPIDA"}, when(may, [this] { wants_quick_match(); })),
      button(BLUE, {Icon::AGAIN, "Atualizar"}, [this] { _entry.refresh(); }),
      back_button({Icon::CROSS, "FECHAR"}, [this] { closed(); }));
}

Part RoomsBrowser::rooms() {
  constexpr const char* NONE =
      "Nenhuma sala aberta no momento.\nUse 'CRIAR SALA' ao lado ou 'PARTIDA RÁPIDA' no topo!";
  // Until the first answer the place stays blank, so that "no rooms" isn't said too early.
  const bool is_empty = _entry.rooms().empty();
  return part(
      Slot{},
      {.share = 1, .lay = COLUMN, .gap = 6, .inside = 8},
      part(
          {.lay = ROW},
          part({.share = 1}, heading(Icon::RADAR, "SALAS ABERTAS EM TEMPO REAL")),
          badge(NAVY, "LOBBY IMPERIAL • #001 A #050")),
      is_empty ? part({.share = 1}, _entry.has_heard() ? empty_list(Icon::RADAR, NONE) : Part())
               : part(
                     {.share = 1, .lay = COLUMN, .gap = BETWEEN, .inside = {0, 0, 8, 0}},
                     scrolls(DOWN, &_scrolled),
                     each(int(_entry.rooms().size()), [this](int place) {
                       const auto& room = _entry.rooms()[size_t(place)];
                       // A far row is a blank of the same height, which keeps the length of the
                       // scroll and the places of the others.
                       return is_near(place) ? row_of(room) : part({.least = {0, HEIGHT}});
                     })));
}

// Whether the list shows it, or nearly so. All others only take their room.
bool RoomsBrowser::is_near(int place) const {
  // A row and its gap take 95. Scrolled by 950, row 8 lies at 760 - 950 = -190 and is drawn; row 7
  // at -285 is past the limit of -264 and isn't. Downwards the limit is the height of the whole
  // browser.
  const double from = place * (HEIGHT + BETWEEN) - _scrolled.y;
  return from > -3 * HEIGHT && from < size().y;
}

Part RoomsBrowser::row_of(const std::shared_ptr<const RoomCard>& card) {
  // The button holds the shared card, so it enters the room it shows even if a refresh has
  // replaced the list.
  const RoomCard& room = *card;
  // This uses find() and not [], which would add an empty entry and make draw_maps() take the
  // picture for loaded.
  const auto drawn = _maps.find(room.picture);
  const SharedImage map = drawn == _maps.end() ? nullptr : drawn->second;
  return part(
      Slab{.surface = room.asks_pin ? PRIVATE_ROOM : OPEN_ROOM},
      {.least = {0, HEIGHT}, .lay = ROW, .gap = 12, .inside = {9, 8, 10, 12}},
      who(card.get()),
      part(
          Plate{.rim = 0xffc94a, .radius = 10},
          {.least = MAP_SIZE, .down = CENTRE, .inside = 5},
          part(
              {.clips = true},
              map ? part(
                        Picture{.fit = Picture::COVER, .image = map},
                        {.least = 1, .across = WHOLE, .down = WHOLE})
                  : Part())),
      part(
          {.share = 1, .lay = COLUMN, .gap = 1, .pack = CENTRE},
          part(
              {.lay = ROW, .gap = 5},
              part(Icon{Icon::LOCK}, {.least = 18, .visible = room.asks_pin}),
              part(line(room.title, 17, WHITE), {.share = 1})),
          line(room.below, 13, 0xc7e6ff),
          part(
              {.lay = ROW, .gap = 6},
              badge(BLUE, room.num),
              badge(BLUE, room.mode),
              badge(surface_of(room.rules), name_of(room.rules)),
              badge(surface_of(room.state), {room.asks_pin ? Icon::LOCK : Icon::USERS, room.occupancy}))),
      part(
          {.least = {118, 0}, .down = CENTRE},
          button(
              GREEN,
              room.asks_pin ? Words{Icon::LOCK, "ENTRAR"} : "ENTRAR",
              when(room.may_enter() && !_entry.is_entering(), [this, card] { enter(*card); }))));
}

Part RoomsBrowser::join_form() {
  // Finishing either field runs this too; while a room is being entered, join() turns it away
  // itself.
  const auto join = [this] { _entry.join_typed(); };
  return part(
      Slot{},
      {.lay = COLUMN, .gap = 8, .inside = {12, 10, 12, 10}},
      heading(Icon::SEARCH, "ENTRAR POR NÚMERO DA SALA"),
      part(
          {.lay = ROW, .gap = 8},
          part({.share = 1}, field(&_entry.form.target, "Ex: #001 ou 5", join)),
          part({.least = {136, 0}}, field(&_entry.form.target_pin, "PIN (opc.)", join))),
      button(BLUE, _entry.is_entering() ? "⏳ ENTRANDO..." : "ENTRAR", when(!_entry.is_entering(), join)));
}

Part RoomsBrowser::create_form() {
  // The lambdas refer to the form inside RoomEntry, not to this local name, so they stay valid
  // after the return.
  RoomEntry::Form& form = _entry.form;
  const auto size = [&form](int number) {
    // Numbers start at 0 and team sizes at 1: number 1 is "2v2" and sets 2.
    const std::string name = format_text("{}v{}", number + 1, number + 1);
    return part({.share = 1}, choice(GOLD, name, form.team_size == number + 1, [&form, number] {
                  form.team_size = number + 1;
                }));
  };
  const auto rules = [&form](int number) {
    const MatchRuleMode mode{uint8_t(number)};
    return part(
        {.share = 1}, choice(GOLD, name_of(mode), form.rules == mode, [&form, mode] { form.rules = mode; }));
  };
  return part(
      Slot{},
      {.share = 1, .lay = COLUMN, .gap = 5, .inside = {12, 9, 12, 10}},
      heading(Icon::PLUS, "CRIAR SALA PÚBLICA OU PRIVADA"),
      field(&form.name, "Nome da Sala (Ex: Duelo Orvalis)"),
      caption_from_left("TAMANHO DA EQUIPE:", 13, 0xc7e6ff),
      part({.lay = ROW, .gap = 6}, each(TEAM_SEATS, size)),
      caption_from_left("REGRA DE COMBATE:", 13, 0xc7e6ff),
      part({.lay = ROW, .gap = 6}, each(3, rules)),
      field(&form.pin, "PIN opcional 4 dígitos (Sala Privada)"),
      part({.share = 1}),
      button(GREEN, {Icon::PLUS, "CRIAR SALA"}, when(!_entry.is_entering(), [this] { _entry.create(); })));
}
