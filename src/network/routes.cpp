#include "network/routes.h"

using enum Message;

constexpr bool OPEN = false;  // also for whoever isn't signed in

// clang-format off
static constexpr RouteRow ROWS[] = {
    {Route::REGISTER, "POST", "/auth/register_account", DEVICE, PLAIN, SESSION, OPEN},
    {Route::SIGN_IN, "POST", "/auth/login_account", DEVICE, PLAIN, SESSION, OPEN},
    {Route::RECOVER_PASSWORD, "POST", "/auth/recover-password", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::LOCK_ACCOUNT, "POST", "/auth/lock-account", ACCOUNT, PLAIN, PLAIN, OPEN},
    {Route::SIGN_OUT, "POST", "/api/v1/auth/logout", DEVICE},
    {Route::DELETE_ACCOUNT, "POST", "/api/v1/auth/delete-account", DEVICE, DELETION},
    {Route::SYNC_PROFILE, "POST", "/profile/sync", ACCOUNT, PROFILE, PLAIN, true, true},
    {Route::VERIFY_GOOGLE, "POST", "/billing/google-play/verify", ACCOUNT, PLAIN, VERDICT, true, true},
    {Route::VERIFY_APPLE, "POST", "/api/v1/billing/apple/verify", ACCOUNT, APPLE_RECEIPT, VERDICT, true, true},
    {Route::ITEM_BOUGHT, "POST", "/billing/shop/purchase", ACCOUNT, PAID_ITEM, PLAIN, true, true},
    {Route::LIST_ROOMS, "GET", "/rooms", NOBODY, PLAIN, ROOM_LIST},
    {Route::MATCHMAKE, "POST", "/rooms/matchmake", IN_A_ROOM, ROOM_WISH},
    {Route::CREATE_ROOM, "POST", "/rooms/create", IN_A_ROOM, ROOM_WISH, PLAIN, true, true},
    {Route::JOIN_ROOM, "POST", "/rooms/join", IN_A_ROOM, ROOM_TARGET, PLAIN, true, true},
    {Route::LAST_ROOM, "GET", "/api/v1/rooms/reconnect-check", IN_A_ROOM},
    {Route::ROOM, "GET", "/api/v1/rooms/{}"},
    {Route::LEAVE_ROOM, "POST", "/api/v1/rooms/{}/leave", ALL_IDS},
    {Route::KICK_PLAYER, "POST", "/rooms/{}/kick", ACCOUNT, KICK},
    {Route::FINISH_MATCH, "POST", "/api/v1/rooms/{}/finish", ALL_IDS},
    {Route::REMATCH, "POST", "/rooms/{}/rematch", ACCOUNT},
    {Route::GAME_CONFIG, "GET", "/game-config", NOBODY, PLAIN, GAME_CONFIG, OPEN},
    {Route::REGISTER_PUSH, "POST", "/notifications/register-token", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::UNREGISTER_PUSH, "POST", "/notifications/unregister-token", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::CLIENT_LOG, "POST", "/notifications/client-log", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::APP_OPEN, "POST", "/analytics/app-open", DEVICE, PLAIN, PLAIN, OPEN},
    {Route::REPORT, "POST", "/moderation/report", ACCOUNT},
    {Route::BLOCK, "POST", "/moderation/block", ACCOUNT},
    {Route::UNBLOCK, "POST", "/moderation/unblock", ACCOUNT},
    {Route::BLOCKS, "GET", "/moderation/blocks", ACCOUNT},
    {Route::LEADERBOARD, "GET", "/leaderboard", NOBODY, PLAIN, PLAIN, OPEN},
    {Route::BANS, "GET", "/bans", NOBODY, PLAIN, PLAIN, OPEN},
};
// clang-format on

static consteval bool is_in_order() {
  for (int i = 0; i < ROUTES; ++i)
    if (int(ROWS[i].route) != i) return false;
  return std::size(ROWS) == ROUTES;
}
static_assert(is_in_order());

const RouteRow& row_of(Route route) {
  return ROWS[int(route)];
}

constexpr std::string_view PREFIX = "/api/v1";

static std::string_view without_prefix(std::string_view path) {
  return path.starts_with(PREFIX) ? path.substr(PREFIX.size()) : path;
}

FoundRoute find_route(const std::string& method, const std::string& path) {
  const std::string_view asked = without_prefix(path);
  FoundRoute found;
  for (const RouteRow& row : ROWS) {
    if (method != row.method) continue;
    const std::string_view known = without_prefix(row.path);
    if (asked == known) return {&row};
    const size_t place = known.find("{}");
    if (place == known.npos || !asked.starts_with(known.substr(0, place))) continue;
    const std::string_view end = known.substr(place + 2), rest = asked.substr(place);
    if (!rest.ends_with(end)) continue;
    const std::string_view id = rest.substr(0, rest.size() - end.size());
    if (!id.empty() && id.find('/') == id.npos) found = {&row, std::string(id)};
  }
  return found;  // a path that is written out goes before one with a room in it
}
