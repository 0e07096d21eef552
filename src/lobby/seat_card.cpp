/*
 * Draws a seat's card from what the room says at that moment. The seat's state picks a row of
 * text, colour and opacity, its team and occupancy pick the surface, and the team's side decides
 * which way everything is turned. The pilot is a widget of its own that gets rider() to ask for
 * character and outfit. A tap on the player's own card goes back to the room, which alone keeps
 * whether he's ready.
 */
#include "lobby/seat_card.h"

#include "kit/buttons.h"
#include "kit/ornaments.h"
#include "kit/rank_badges.h"
#include "profile/seat_names.h"
#include "social/word_filter.h"

namespace {

constexpr Surface AMBER = {0xfbbf24, 0xd97706, 0x7c3d06, 0xfef3c7, 0x2a1502},
                  SLATE = {0x64748b, 0x334155, 0x1e293b, 0x94a3b8};

struct CardText {
  const char* name;  // null: his own
  Colour colour;
  const char* status;
  Surface pill;
  double alpha;  // of all that belongs to a pilot
};
// The state's number is the index, so the rows have to keep the order of SeatState: WAITING is 2
// and finds "Aguardando...". A new state needs its row at the same place.
constexpr CardText CARD_TEXTS[] = {  // by SeatState
    {"Slot Fechado", 0x7c8bab, "FECHADO", SLATE, 0.3},
    {"Expulso pelo Host", 0xf87171, "EXPULSO", RED, 0.45},
    {"Aguardando...", 0xbfdbfe, "FILA...", SLATE, 0.45},
    {nullptr, WHITE, "HOST • PRONTO", GREEN, 1},
    {nullptr, WHITE, "PRONTO", GREEN, 1},
    {nullptr, WHITE, "AGUARDANDO", AMBER, 1},
    {nullptr, WHITE, "🤖 BOT", SLATE, 1}};

enum Occupancy : uint8_t { CLOSED, EMPTY, TAKEN };
constexpr Surface CARDS[2][3] = {  // by Team and Occupancy
    {{0x0f224a, 0x08142e, 0x050c1c, 0x1d3566},
     {0x16326b, 0x0d2049, 0x08142e, 0x2b4d94},
     {0x2f74f5, 0x1a45c4, 0x0e2470, 0x8ec5ff}},
    {{0x3b0d18, 0x22060d, 0x160308, 0x5a1a28},
     {0x5c1424, 0x3a0a14, 0x22060d, 0x8a2a3e},
     {0xf0284f, 0xa3133d, 0x560a22, 0xffb0c0}}};

// A state not named here counts as taken, so a new one for an empty seat has to be added.
Occupancy occupancy_of(SeatState state) {
  if (state == SeatState::CLOSED) return CLOSED;
  return state == SeatState::KICKED || state == SeatState::WAITING ? EMPTY : TAKEN;
}

const Picture STAR_MEDAL = {"src/assets/ui/tmx_clean/slot_medal_star.png"};
// Four pictures cover the places 0 to 3. A larger team would need more of them, or honours() would
// read past the end.
const Picture MEDALS[] = {  // by the place in the team
    {"src/assets/ui/tmx_clean/slot_medal_gold_crest.png"},
    {"src/assets/ui/tmx_clean/slot_medal_green_mech.png"},
    {"src/assets/ui/tmx_clean/slot_medal_emerald_bionic.png"},
    {"src/assets/ui/tmx_clean/slot_medal_blue_shield.png"}};

}  // namespace

// The sway of a pilot runs ahead by 0.9 times his seat's number, 0.9 for 1 and 1.8 for 2, so that
// the pilots don't move in step.
SeatCard::SeatCard(const Services& services, LobbyRoom& room, Seat seat)
    : _room(room),
      _seat(seat),
      _pilot(
          services.avatars,
          [this] { return rider(); },
          BackSway{.reach = 0.048, .speed = 3.8, .ahead = 0.9 * number_of(seat)}) {}

// The medallions go by the level in the roster, closed seats included, and two entries of the same
// level give the same path twice. The pilots' own pictures aren't among these.
std::vector<std::string> SeatCard::pictures(const NextMatch& match) {
  std::vector<std::string> all = {STAR_MEDAL.path};
  for (const Picture& it : MEDALS) all.push_back(it.path);
  for (const RosterEntry& it : match.seats) all.push_back(Ranks::get_medallion_res_path(it.level));
  return all;
}

// Looks into the roster at the time of the call, so a seat that has changed hands gives its new
// rider.
PilotInMobile::Rider SeatCard::rider() const {
  const RosterEntry& entry = _room.match().seats[_seat];
  return {entry.character_id, entry.avatar_loadout};
}

Part SeatCard::picture() {
  const SeatState state = _room.state(_seat);
  const CardText& it = CARD_TEXTS[size_t(state)];
  const bool is_own = _room.is_own(_seat), is_left = team_of(_seat) == Team::A;
  // The outer side is the card's far edge, the inner one faces the other team. Taking both from
  // the team is what mirrors the card: name and honours go outside, pilot and status inside.
  const Side outer = is_left ? BEGIN : END, inner = is_left ? END : BEGIN;
  // A player's name passes through sanitize_text() before it's shown; the fixed texts for seats
  // without a pilot don't need that.
  const std::string name = it.name ? it.name : sanitize_text(name_in_room(_room.match(), _seat));
  const Part number = part(
      {.down = CENTRE},
      badge(place_in_team(_seat) % 2 ? SILVER : GOLD, format_text("{}P", number_of(_seat))));
  Text title = yielding(caption_from_left(name, 18, it.colour));
  title.across = outer;
  const Part called = part(title, {.share = 1});
  // The host's card takes no tap, since state() calls him HOST whatever his ready flag says. The
  // honours fade a little less than the pilot: 0.36 against 0.3 on a closed seat, 0.56 against
  // 0.45 on a kicked or waiting one.
  return part(
      Slab{
          .surface = CARDS[size_t(team_of(_seat))][occupancy_of(state)],
          .radius = 12,
          .precious = is_own,
          .glow = is_own ? Colour(0xfde047, 0.9) : CLEAR},
      {.share = 1, .inside = {9, 6, 9, 10}},
      on_tap(when(is_own && !_room.is_host(), [this] { _room.toggle_ready(); })),
      pilot(it.alpha),
      part(
          {.down = BEGIN, .lay = COLUMN, .gap = 3},
          part(
              {.least = {0, 28}, .lay = ROW, .gap = 8}, is_left ? number : called, is_left ? called : number),
          is_own && name != YOU ? part({.across = outer}, badge(GOLD, "VOCÊ")) : Part()),
      honours(
          state == SeatState::CLOSED ? 0.36
          : it.alpha < 1             ? 0.56
                                     : 1),
      part({.across = inner, .down = END}, badge(it.pill, it.status)));
}

// The pilot doesn't make the card higher. On a tablet, where cards are higher, he's larger.
Part SeatCard::pilot(double alpha) const {
  // Between heights of about 133 and 163 the pilot grows with the card, and beyond these he keeps
  // the nearer limit: 148 gives 0.4, 120 gives 0.36 and 200 gives 0.44.
  const double larger = std::clamp(size().y / 370, 0.36f, 0.44f);
  const bool is_left = team_of(_seat) == Team::A;
  const Vec pilot_size = PilotInMobile::SIZE * larger;
  // He's placed from the lower inner corner, by half his size less 4 across: with a width of 100
  // that's -46 on the left card and 46 on the right one. The negative scale turns him round to
  // face the other team.
  return part(
      {.across = is_left ? END : BEGIN, .down = END, .lay = POINT},
      part(
          {.at = {(is_left ? 8 - pilot_size.x : pilot_size.x - 8) / 2, -pilot_size.y / 2},
           .least = pilot_size,
           .alpha = alpha,
           .scale = {is_left ? 1 : -1, 1}},
          _pilot));
}

// The player's rank and medals, and below them the bonuses of his outfit.
Part SeatCard::honours(double alpha) const {
  // The entry is read whatever the seat's state, so a waiting or closed seat shows the level and
  // bonuses of the entry that stands there, only paler.
  const RosterEntry& entry = _room.match().seats[_seat];
  const Side outer = team_of(_seat) == Team::A ? BEGIN : END;
  const LoadoutStats stats = Cosmetics::calculate_loadout_stats(entry.avatar_loadout);
  const std::string bonuses = format_text(
      "⚔️+{}% 🛡️+{}% ⛏️+{}% ⭐+{}%", stats.attack_pct, stats.defense_pct, stats.dig_pct, stats.popularity_pct);
  Text line = caption_from_left(bonuses, 13);
  line.across = outer;
  return part(
      {.across = outer, .down = END, .lay = COLUMN, .gap = 4, .alpha = alpha},
      part(
          {.across = outer, .lay = ROW, .gap = 4},
          part(
              RankBadgeHelper::get_rank_medallion_texture(entry.level),
              {.least = 38},
              tip(format_text(
                  "Nv. {}/{} • {}",
                  entry.level,
                  int(Ranks::MAX_LEVEL),
                  Ranks::get_clean_rank_title(entry.level)))),
          part({.down = CENTRE}, caption(format_text("Nv. {}", entry.level), 13)),
          part(STAR_MEDAL, {.least = 30}),
          part(MEDALS[place_in_team(_seat)], {.least = 30})),
      line);
}
