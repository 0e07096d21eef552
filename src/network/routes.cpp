/*
 * Holds the table of requests to the server and looks them up from both ends: row_of() goes from a
 * Route to its row by position, find_route() from a method and a path to the row and the room's
 * id. A row also says who asks, which messages go and come, which headers are sent and how long to
 * wait. The table is constant, so references and pointers to its rows stay good for the whole run.
 */
#include "network/routes.h"

#include "catalogue/id.h"

using enum Message;
using enum Asker;

constexpr bool OPEN = false;  // also for whoever isn't signed in
// Each set builds on a smaller one: NO_TOKEN is 1 + 2 = 3, NO_AGENT adds BEARER for 19, and
// NO_VERSION adds USER_AGENT for 23. MODERATION starts from NO_AGENT too, but adds its own agent:
// 19 + 32 = 51.
constexpr int NO_TOKEN = CONTENT_TYPE | ACCEPT, NO_AGENT = NO_TOKEN | BEARER,
              NO_VERSION = NO_AGENT | USER_AGENT, MODERATION = NO_AGENT | MODERATION_AGENT;
constexpr int NO_CONTENT = ACCEPT | USER_AGENT | VERSION;

// clang-format off
static constexpr RouteRow ROWS[] = {
    {Route::REGISTER, "POST", "/auth/register_account", DEVICE, PLAIN, SESSION, OPEN},
    {Route::SIGN_IN, "POST", "/auth/login_account", DEVICE, PLAIN, SESSION, OPEN},
    {Route::GUEST_ACCOUNT, "POST", "/auth/device", DEVICE, PLAIN, SESSION, OPEN},
    {Route::RECOVER_PASSWORD, "POST", "/auth/recover-password", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::LOCK_ACCOUNT, "POST", "/auth/lock-account", ACCOUNT, PLAIN, PLAIN, OPEN},
    {Route::SIGN_OUT, "POST", "/api/v1/auth/logout", DEVICE},
    {Route::DELETE_ACCOUNT, "POST", "/api/v1/auth/delete-account", DEVICE, DELETION},
    {Route::SYNC_PROFILE, "POST", "/profile/sync", ACCOUNT, PROFILE, PLAIN, true, true},
    {Route::VERIFY_GOOGLE, "POST", "/billing/google-play/verify", ACCOUNT, PLAIN, VERDICT, true, true},
    {Route::VERIFY_APPLE, "POST", "/api/v1/billing/apple/verify", ACCOUNT, APPLE_RECEIPT, VERDICT, true, true},
    {Route::ITEM_BOUGHT, "POST", "/billing/shop/purchase", ACCOUNT, PAID_ITEM, PLAIN, true, true},
    {Route::LIST_ROOMS, "GET", "/rooms", NOBODY, PLAIN, ROOM_LIST},
    {Route::ANY_ROOM, "POST", "/rooms", NOBODY, ROOM_WISH, GRANTED_ROOM},
    {Route::MATCHMAKE, "POST", "/rooms/matchmake", GUEST, ROOM_WISH, GRANTED_ROOM},
    {Route::CREATE_ROOM, "POST", "/rooms/create", GUEST, NEW_ROOM, GRANTED_ROOM, true, true},
    {Route::JOIN_ROOM, "POST", "/rooms/join", GUEST, ROOM_TARGET, GRANTED_ROOM, true, true},
    {Route::LAST_ROOM, "GET", "/api/v1/rooms/reconnect-check", RETURNING, PLAIN, GRANTED_ROOM, true, false, ALL_HEADERS, 6},
    {Route::ROOM, "GET", "/api/v1/rooms/{}", NOBODY, PLAIN, GRANTED_ROOM},
    {Route::LEAVE_ROOM, "POST", "/api/v1/rooms/{}/leave", PLAYING},
    {Route::KICK_PLAYER, "POST", "/rooms/{}/kick", HOST, KICK, GRANTED_ROOM},
    {Route::FINISH_MATCH, "POST", "/api/v1/rooms/{}/finish", PLAYING, PLAIN, GRANTED_ROOM},
    {Route::REMATCH, "POST", "/rooms/{}/rematch", ACCOUNT, PLAIN, GRANTED_ROOM},
    {Route::GAME_CONFIG, "GET", "/game-config", NOBODY, PLAIN, Message::GAME_CONFIG, OPEN, false, NO_CONTENT},
    {Route::REGISTER_PUSH, "POST", "/notifications/register-token", DEVICE, PLAIN, PLAIN, OPEN, false, NO_AGENT},
    {Route::UNREGISTER_PUSH, "POST", "/notifications/unregister-token", DEVICE, PLAIN, PLAIN, OPEN, false, NO_AGENT},
    {Route::CLIENT_LOG, "POST", "/notifications/client-log", DEVICE, PLAIN, PLAIN, OPEN, false, NO_TOKEN},
    {Route::APP_OPEN, "POST", "/analytics/app-open", DEVICE, PLAIN, PLAIN, OPEN, false, NO_VERSION},
    {Route::REPORT, "POST", "/api/v1/moderation/report", REPORTER, Message::REPORT, PLAIN, true, false, MODERATION},
    {Route::BLOCK, "POST", "/api/v1/moderation/block", BLOCKER, Message::BLOCK, PLAIN, true, false, MODERATION},
    {Route::UNBLOCK, "POST", "/api/v1/moderation/unblock", BLOCKER, Message::BLOCK, PLAIN, true, false, MODERATION},
    {Route::BLOCKS, "GET", "/api/v1/moderation/blocks", ACCOUNT, PLAIN, BLOCK_LIST, true, false, MODERATION},
    {Route::BLOCKED, "GET", "/api/v1/moderation/blocked", ACCOUNT, PLAIN, BLOCK_LIST},
    {Route::LEADERBOARD, "GET", "/leaderboard", NOBODY, PLAIN, RANKING, OPEN, false, NO_HEADERS, 8},
    {Route::BANS, "GET", "/bans", NOBODY, PLAIN, BAN_LIST, OPEN, false, NO_HEADERS, 8},
};
// clang-format on

static_assert(in_order(ROWS, &RouteRow::route, ROUTES));

const RouteRow& row_of(Route route) {
  // The route's number is its place in the table. The static_assert above guards that order, so a
  // new Route needs its row at the same place as in the enum.
  return ROWS[int(route)];
}

constexpr std::string_view PREFIX = "/api/v1";

// Rows are written with or without the prefix, so it's cut from both sides before they are
// compared: "/api/v1/rooms" and "/rooms" both find LIST_ROOMS. The result points into the path it
// was given, which has to outlive it.
static std::string_view without_prefix(std::string_view path) {
  return path.starts_with(PREFIX) ? path.substr(PREFIX.size()) : path;
}

FoundRoute find_route(const std::string& method, const std::string& path) {
  const std::string_view asked = without_prefix(path);
  FoundRoute found;
  // A path that matches in full returns at once. One with an id is only remembered while the
  // search goes on, because "/rooms/{}" would also take "/rooms/reconnect-check", with
  // "reconnect-check" as the id.
  for (const RouteRow& row : ROWS) {
    if (method != row.method) continue;
    const std::string_view known = without_prefix(row.path);
    if (asked == known) return {&row};
    const size_t place = known.find("{}");
    if (place == known.npos || !asked.starts_with(known.substr(0, place))) continue;
    // For "/rooms/42/kick" against "/rooms/{}/kick" the place is 7, the end is "/kick" and the
    // rest is "42/kick", which leaves "42" as the id.
    const std::string_view end = known.substr(place + 2), rest = asked.substr(place);
    // This also keeps the subtraction below from going under zero when the rest is shorter than
    // the end.
    if (!rest.ends_with(end)) continue;
    const std::string_view id = rest.substr(0, rest.size() - end.size());
    // An id is a single piece of the path. Without the check for a slash, a GET of
    // "/rooms/42/kick" would find ROOM with the id "42/kick". The id is copied, so the result
    // doesn't depend on the path.
    if (!id.empty() && id.find('/') == id.npos) found = {&row, std::string(id)};
  }
  return found;  // a path that is written out goes before one with a room in it
}
