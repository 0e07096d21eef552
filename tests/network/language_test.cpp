/*
 * Checks the translation between the game's own field names and those on the wire, in both
 * directions. Going out, tables of requests and room frames are put through a scripted phone and
 * the whole message is compared, so a missing or surplus field fails. Coming in, frames and
 * answers under several spellings are read, and only the fields listed as known are compared. Both
 * directions rest on turning a Record into text first. The remaining tests cover the cost of
 * translating, the joining of player ids, finding a route by its path, and the defaults of a
 * listed room.
 */
#include <gmock/gmock.h>

#include "phone.h"

// Each message written out in full: what the game sends, and what it reads under other names.

namespace {

// A key a line, so that a failure shows which of them differ.
std::string plain(const Record& record) {
  // Both sides of a comparison go through here, so the spacing and line breaks of the JSON in the
  // tables don't matter, while every key and its written value do. An empty record gives an empty
  // string.
  std::string lines;
  // A nested object or array is written whole on its key's line, so a difference deep inside
  // avatar_loadout shows up as one differing avatar_loadout line.
  for (const std::string& key : record.keys())
    lines += key + ": " + record.value(key.c_str()).written() + "\n";
  return lines;
}
// Lets a raw body be compared directly with a table's text; what parses is handed on to the
// overload above.
std::string plain(const std::string& json) {
  const auto record = Record::read(json);
  // Text that can't be read becomes a visible mismatch with the text itself in it, rather than a
  // dereference of an empty result.
  return record ? plain(*record) : "not JSON: " + json;
}

// Ana's phone is "phone", her account 7.
struct Question {
  // Which route is asked; it is also collected afterwards to prove that no route was left out.
  Route route;
  // What the game hands to the api, then the expected method and path with any query, then the
  // expected JSON body. An empty body means that the request must carry none at all.
  const char *asked, *address, *body;
};
const Question QUESTIONS[] = {
    {Route::REGISTER,
     R"({"display_name": "Ana", "full_name": "", "email": "ana@x.com", "password": "123456",
         "confirm_password": "123456", "accepted_terms": true, "remember_me_30d": true})",
     "POST /auth/register_account",
     R"({"device_id": "phone", "display_name": "Ana", "full_name": "", "email": "ana@x.com",
         "password": "123456", "confirm_password": "123456", "accepted_terms": true,
         "remember_me_30d": true})"},
    {Route::SIGN_IN,
     R"({"identifier": "Ana", "password": "123456", "remember_me_30d": true, "unlock_confirmed": false})",
     "POST /auth/login_account",
     R"({"device_id": "phone", "identifier": "Ana", "password": "123456", "remember_me_30d": true,
         "unlock_confirmed": false})"},
    {Route::GUEST_ACCOUNT,
     R"({"nickname": "Ana", "platform": "Android"})",
     "POST /auth/device",
     R"({"device_id": "phone", "nickname": "Ana", "platform": "Android"})"},
    {Route::RECOVER_PASSWORD,
     R"({"email": "", "identifier": "Ana", "mode": "request_code", "recovery_code": "", "new_password": "",
         "confirm_password": ""})",
     "POST /auth/recover-password",
     R"({"device_id": "phone", "email": "", "identifier": "Ana", "mode": "request_code", "recovery_code": "",
         "new_password": "", "confirm_password": ""})"},
    {Route::LOCK_ACCOUNT,
     R"({"account_id": "ana@x.com", "security_lock_token": "theirs"})",
     "POST /auth/lock-account",
     R"({"device_id": "7", "account_id": "ana@x.com", "security_lock_token": "theirs"})"},
    {Route::SIGN_OUT,
     R"({"email": "ana@x.com"})",
     "POST /auth/logout",
     R"({"device_id": "phone", "email": "ana@x.com"})"},
    {Route::DELETE_ACCOUNT,
     R"({"email": "ana@x.com", "identifier": "ana@x.com", "password": "123456", "confirm_text": "EXCLUIR",
         "confirm_delete": true})",
     "POST /auth/delete-account",
     R"({"device_id": "phone", "email": "ana@x.com", "identifier": "ana@x.com", "login": "ana@x.com",
         "password": "123456", "confirm_text": "EXCLUIR", "confirm_delete": true})"},
    {Route::SYNC_PROFILE,
     R"({"coins": 5, "display_name": "Ana"})",
     "POST /profile/sync",
     R"({"device_id": "7", "auth_token": "secret", "coins": 5, "display_name": "Ana", "nickname": "Ana"})"},
    {Route::VERIFY_GOOGLE,
     R"({"product_id": "gems_100", "purchase_token": "p", "order_id": "o", "package_name": "com.orvalis"})",
     "POST /billing/google-play/verify",
     R"({"device_id": "7", "auth_token": "secret", "product_id": "gems_100", "purchase_token": "p",
         "order_id": "o", "package_name": "com.orvalis"})"},
    {Route::VERIFY_APPLE,
     R"({"product_id": "gems_100", "receipt_data": "r", "transaction_id": "t", "platform": "ios",
         "package_name": "com.orvalis", "signed_transaction_info": "s"})",
     "POST /billing/apple/verify",
     R"({"device_id": "7", "auth_token": "secret", "product_id": "gems_100", "receipt_data": "r",
         "receipt": "r", "transaction_id": "t", "platform": "ios", "package_name": "com.orvalis",
         "bundle_id": "com.orvalis", "signed_transaction_info": "s"})"},
    {Route::ITEM_BOUGHT,
     R"({"item_id": "head_lunar_ears", "currency": "gold", "price": 5700})",
     "POST /billing/shop/purchase",
     R"({"device_id": "7", "auth_token": "secret", "item_id": "head_lunar_ears", "currency": "gold",
         "price": 5700, "cost": 5700})"},
    {Route::LIST_ROOMS, R"({"mode": "2v2"})", "GET /rooms?mode=2v2", ""},
    {Route::ANY_ROOM, R"({"team_size": 1})", "POST /rooms", R"({"team_size": 1})"},
    {Route::LAST_ROOM,
     R"({"nickname": "Ana"})",
     "GET /rooms/reconnect-check?device_id=7_ana%40x.com&email=ana%40x.com&nickname=Ana",
     ""},
    {Route::ROOM, R"({"room_id": "a b"})", "GET /rooms/a%20b", ""},
    {Route::LEAVE_ROOM,
     R"({"room_id": "room_7", "match_already_finished": true})",
     "POST /rooms/room_7/leave",
     R"({"device_id": "7_ana@x.com", "alt_device_id": "7", "player_id": "phone", "room_id": "room_7",
         "match_already_finished": true})"},
    {Route::KICK_PLAYER,
     R"({"room_id": "room_7", "target_player_id": "8"})",
     "POST /rooms/room_7/kick",
     R"({"device_id": "7", "host_device_id": "7", "room_id": "room_7", "target_player_id": "8",
         "target_device_id": "8"})"},
    {Route::FINISH_MATCH,
     R"({"room_id": "room_7", "winner_team": "Aliados"})",
     "POST /rooms/room_7/finish",
     R"({"device_id": "7_ana@x.com", "alt_device_id": "7", "player_id": "phone", "room_id": "room_7",
         "winner_team": "Aliados"})"},
    {Route::REMATCH,
     R"({"room_id": "room_7"})",
     "POST /rooms/room_7/rematch",
     R"({"device_id": "7", "room_id": "room_7"})"},
    {Route::GAME_CONFIG, "{}", "GET /game-config", ""},
    {Route::REGISTER_PUSH,
     R"({"platform": "android", "push_token": "fcm", "nickname": "Ana", "app_version": "1", "locale": "pt"})",
     "POST /notifications/register-token",
     R"({"device_id": "phone", "platform": "android", "push_token": "fcm", "nickname": "Ana",
         "app_version": "1", "locale": "pt"})"},
    {Route::UNREGISTER_PUSH,
     R"({"platform": "android", "push_token": "fcm"})",
     "POST /notifications/unregister-token",
     R"({"device_id": "phone", "platform": "android", "push_token": "fcm"})"},
    {Route::CLIENT_LOG,
     R"({"platform": "android", "stage": "s", "error": "e", "status_code": 500, "app_version": "1"})",
     "POST /notifications/client-log",
     R"({"device_id": "phone", "platform": "android", "stage": "s", "error": "e", "status_code": 500,
         "app_version": "1"})"},
    {Route::APP_OPEN,
     R"({"platform": "ios", "install_source": "app_store", "app_version": "1", "device_model": "m",
         "locale": "pt", "is_first_open": true})",
     "POST /analytics/app-open",
     R"({"device_id": "phone", "platform": "ios", "install_source": "app_store", "app_version": "1",
         "device_model": "m", "locale": "pt", "is_first_open": true})"},
    {Route::REPORT,
     R"({"reported_nickname": "Zé", "reported_device_id": "9", "context": "room_chat", "reason": "spam",
         "message_excerpt": "x"})",
     "POST /moderation/report",
     R"({"reporter_device_id": "7", "reported_nickname": "Zé", "reported_device_id": "9",
         "context": "room_chat", "reason": "spam", "message_excerpt": "x"})"},
    {Route::BLOCK,
     R"({"blocked_nickname": "Zé", "blocked_device_id": "9"})",
     "POST /moderation/block",
     R"({"blocker_device_id": "7", "blocked_nickname": "Zé", "blocked_device_id": "9"})"},
    {Route::UNBLOCK,
     R"({"blocked_nickname": "Zé"})",
     "POST /moderation/unblock",
     R"({"blocker_device_id": "7", "blocked_nickname": "Zé"})"},
    {Route::BLOCKS, "{}", "GET /moderation/blocks?device_id=7", ""},
    {Route::BLOCKED, "{}", "GET /moderation/blocked?device_id=7", ""},
    {Route::LEADERBOARD, R"({"limit": 30})", "GET /leaderboard?limit=30", ""},
    {Route::BANS, R"({"limit": 50})", "GET /bans?limit=50", ""},
};

// All rows share one signed-in phone and run in table order. SYNC_PROFILE comes after SIGN_OUT and
// DELETE_ACCOUNT and still expects the token "secret", so asking through the api alone must not
// end the session.
TEST(Language, of_each_question) {
  Phone phone;
  phone.sign_in();
  // Seeded with the three routes that the room wish test covers, because their bodies are built
  // from the player's state and not from a record given here.
  std::set<Route> asked = {Route::MATCHMAKE, Route::CREATE_ROOM, Route::JOIN_ROOM};  // below
  for (const Question& it : QUESTIONS) {
    // Drops what signing in and the earlier rows have sent, so that the count below is of this row
    // alone.
    phone.net.asked.clear();
    // The row's text has to be valid JSON, since the result of reading it is dereferenced without
    // a check.
    phone.wait_for(phone->api.ask(it.route, *Record::read(it.asked)));
    // Must be an ASSERT: the next line takes the first element, which exists only if this holds.
    ASSERT_EQ(phone.net.asked.size(), 1u) << it.address;
    const Request& request = phone.net.asked[0];
    // Cuts off the server's address by its length, leaving the path and query. "POST /auth/logout"
    // is thus compared as method, space and path.
    EXPECT_EQ(request.method + " " + request.url.substr(std::string(SERVER).size()), it.address);
    // Where no body is expected the raw text is compared, not its plain form. A body of "{}" has
    // no keys, so plain would turn it into an empty string and hide that something was sent.
    EXPECT_EQ(*it.body ? plain(request.body) : request.body, *it.body ? plain(it.body) : "") << it.address;
    asked.insert(it.route);
  }
  // A set counts a route once however many rows it has. The 31 rows and the three seeded routes
  // make 34, which has to equal ROUTES, so a newly added route fails here until it gets a row.
  EXPECT_EQ(asked.size(), size_t(ROUTES));
}

// Goes through the room's enter instead of the api, so it also covers how a wish is tidied up and
// how the player's identity and equipment are filled in.
TEST(Language, of_who_wishes_for_a_room) {
  Phone phone;
  phone.sign_in();
  // The part common to all three bodies. It is a fragment without the opening brace and ends in a
  // comma, so something must follow it. The email carries the account number after a #, and the
  // battle items and secondary vehicle are repeated inside avatar_loadout.
  const std::string identity = R"("device_id": "7_ana@x.com", "email": "ana@x.com#7", "display_name": "Ana",
      "nickname": "Ana", "player_level": 1, "selected_character": "toy_soldier", "selected_vehicle": "toy_soldier",
      "secondary_vehicle_id": "energy_monk", "battle_items": ["dual", "dual_plus", "teleport", "energy_kit"],
      "avatar_loadout": {"gender": "male", "head": "head_default", "body": "body_default", "face": "face_none",
          "back": "back_none", "secondary_vehicle_id": "energy_monk", "secondary_character": "energy_monk",
          "battle_items": ["dual", "dual_plus", "teleport", "energy_kit"]},
      "map_id": "mapa_01", )";
  // The battle items once more under another key, expected when a room is created or joined by
  // number but not in matchmaking. It ends in a comma like the fragment before it.
  const std::string deck = R"("equipped_battle_items": ["dual", "dual_plus", "teleport", "energy_kit"], )";
  // The wishes are untidy on purpose. The name " Nossa " has to go out trimmed, team size 7 is
  // limited to 4 and so gives mode "4v4", and the target " #007" becomes the text "007" and the
  // number 7. An empty wish means matchmaking with team size 1, "1v1" and SCORE. The pin is sent
  // as pin and password for a new room, which it also makes private, but only as password when
  // joining.
  const struct {
    RoomWish wish;
    const char* path;
    // Whatever follows the common part; it closes the brace that the comparison below opens.
    std::string rest;
  } CASES[] = {
      {{}, "/rooms/matchmake", R"("team_size": 1, "mode": "1v1", "rule_mode": "SCORE"})"},
      {{.kind = RoomWish::NEW_ROOM,
        .name = " Nossa ",
        .pin = "4711",
        .team_size = 7,
        .rules = MatchRuleMode::TAG},
       "/rooms/create",
       deck + R"("team_size": 4, "mode": "4v4", "rule_mode": "TAG", "name": "Nossa", "room_name": "Nossa",
           "is_private": true, "pin": "4711", "password": "4711", "auth_token": "secret"})"},
      {{.kind = RoomWish::BY_NUMBER, .target = " #007", .pin = "4711"},
       "/rooms/join",
       deck + R"("room_target": "007", "room_id": "007", "room_number": 7, "password": "4711",
           "auth_token": "secret"})"},
  };
  for (const auto& it : CASES) {
    // The same phone enters three times in a row. Each case has its own path, so requests of
    // earlier cases don't disturb the count that follows.
    phone.wait_for(phone->room->enter(it.wish));
    ASSERT_EQ(phone.asked(it.path).size(), 1u);
    // Brace, identity and rest together form one JSON object. A slip in a fragment shows as "not
    // JSON" in the failure.
    EXPECT_EQ(plain(phone.asked(it.path)[0].body), plain("{" + identity + it.rest));
  }
}

// One thing the game says in a room, and the frame that must reach the server for it.
struct Saying {
  RoomEvent event;
  // The payload as the game gives it, and the complete frame. The outer room_id and timestamp_ms
  // are left out of the frame's text, as the test blanks both before comparing.
  const char *said, *frame;
};
const Saying SAYINGS[] = {
    {RoomEvent::SWITCH_TEAM,
     "{}",
     R"({"event": "switch_team", "payload": {"room_id": "room_7", "device_id": "7_ana@x.com"}})"},
    {RoomEvent::CHAT_MESSAGE,
     R"({"sender_name": "Ana", "text": "oi", "channel": "TODOS", "is_team_a": true})",
     R"({"event": "chat_message", "payload": {"sender_name": "Ana", "sender": "Ana", "sender_id": "7_ana@x.com",
         "device_id": "7_ana@x.com", "text": "oi", "message": "oi", "channel": "TODOS", "is_team_a": true}})"},
    {RoomEvent::KICK_PLAYER,
     R"({"target_player_id": "8", "reason": ""})",
     R"({"event": "kick_player", "payload": {"target_player_id": "8", "target_device_id": "8", "reason": "",
         "device_id": "7_ana@x.com"}})"},
    {RoomEvent::RETURN_TO_LOBBY,
     "{}",
     R"({"event": "return_to_lobby", "payload": {"room_id": "room_7", "device_id": "7"}})"},
    {RoomEvent::MATCH_OVER,
     R"({"winner_team": "Aliados"})",
     R"({"event": "match_over", "payload": {"room_id": "room_7", "device_id": "7_ana@x.com", "alt_device_id": "7",
         "player_id": "phone", "winner_team": "Aliados"}})"},
    {RoomEvent::LOADOUT_UPDATE,
     R"({"slot_idx": 5, "is_ready": false, "kicked_by_host": true, "avatar_loadout": {"is_connected": false}})",
     R"({"event": "loadout_update", "payload": {"slot_idx": 5, "device_id": "7", "is_ready": false, "ready": false,
         "kicked_by_host": true, "avatar_loadout": {"is_connected": false, "is_ready": false, "ready": false,
         "kicked_by_host": true, "device_id": "7"}}})"},
    {RoomEvent::START_MATCH,
     R"({"slot_idx": 0, "map_id": "mapa_02", "team_size": 1, "rule_mode": "SOLO", "match_seed": 5,
         "secondary_vehicle_id": "energy_monk", "battle_items": [], "spawn_x_list": [300, 2000]})",
     R"({"event": "start_match", "payload": {"device_id": "7", "slot_idx": 0, "map_id": "mapa_02", "team_size": 1,
         "rule_mode": "SOLO", "match_seed": 5, "wind_seed": 5, "secondary_vehicle_id": "energy_monk",
         "battle_items": [], "spawn_x_list": [300, 2000]}})"},
    {RoomEvent::AIM_UPDATE,
     R"({"slot_idx": 0, "angle_deg": 41.5, "power_ratio": 0.25, "weapon_type": 2, "is_charging": true})",
     R"({"event": "aim_update", "payload": {"slot_idx": 0, "angle_deg": 41.5, "power_ratio": 0.25,
         "weapon_type": 2, "weapon_id": 2, "is_charging": true}})"},
    {RoomEvent::MOVE_UPDATE,
     R"({"slot_idx": 0, "x": 1.5, "instant_item_id": "wind_change", "wind_x": 13, "wind_y": -5.2,
         "wind_scale": "tq26"})",
     R"({"event": "move_update", "payload": {"slot_idx": 0, "x": 1.5, "instant_item_id": "wind_change",
         "wind_x": 13, "new_wind_x": 13, "wind_y": -5.2, "new_wind_y": -5.2, "wind_scale": "tq26"}})"},
    {RoomEvent::ITEM_USED,
     R"({"slot_idx": 0, "item_id": "energy_kit", "delay": 100, "wind_x": 50})",
     R"({"event": "item_used", "payload": {"slot_idx": 0, "item_id": "energy_kit", "total_delay": 100, "delay": 100,
         "wind_x": 50, "turn_number": 0, "player_id": "7"}})"},
    {RoomEvent::TAG_SWAP,
     R"({"slot_idx": 0, "is_emergency": false, "vehicle_id": "energy_monk", "tag_secondary_alive": true})",
     R"({"event": "tag_swap", "payload": {"slot_idx": 0, "is_emergency": false, "vehicle_id": "energy_monk",
         "active_vehicle_id": "energy_monk", "tag_secondary_alive": true, "secondary_alive": true,
         "turn_number": 0, "player_id": "7"}})"},
    {RoomEvent::SHOT_FIRED,
     R"({"slot_idx": 0, "shot_seed": 9, "x": 500, "y": 90, "hp": 800, "delay": 250})",
     R"({"event": "shot_fired", "payload": {"slot_idx": 0, "shooter_slot": 0, "shot_seed": 9, "x": 500,
         "tank_x": 500, "y": 90, "tank_y": 90, "hp": 800, "shooter_hp": 800, "delay": 250, "total_delay": 250,
         "turn_number": 0, "player_id": "7"}})"},
    {RoomEvent::SHOT_RESOLUTION,
     R"({"shooter_slot": 0, "craters": [[1, 2, 3]]})",
     R"({"event": "shot_resolution", "payload": {"shooter_slot": 0, "craters": [[1, 2, 3]], "turn_number": 0,
         "player_id": "7"}})"},
    {RoomEvent::TURN_END,
     R"({"slot_idx": 0, "turn_index": 3, "next_slot_idx": 4})",
     R"({"event": "turn_end", "payload": {"slot_idx": 0, "turn_index": 3, "next_slot_idx": 4}})"},
};

// Brings one phone into a room over a scripted connection, then sends every row over that same
// line. The steps depend on each other: the room's answer must be in place before entering, and
// the line must be open before anything can be heard on it.
TEST(Language, of_each_event) {
  Phone phone;
  phone.sign_in();
  phone.server_says("/rooms/", R"({"room": {"room_id": "room_7", "status": "WAITING"}})");
  // Started with an empty callback, since the test watches the connection and not the answer.
  phone->room->enter({}).start([](RoomAnswer) {});
  // Time has to pass for the request to be answered and the connection to be made; only then is
  // there a last peer to take.
  phone.play(0.1);
  ScriptedNet::Peer& line = *phone.net.peers.back();
  // The room id comes from the server's answer above, so this also shows that the answer was used.
  // The token isn't in the address but in the header checked next.
  EXPECT_EQ(
      line.request.url,
      "ws://localhost:1/ws/room/room_7?app_version=" + std::string(GAME_VERSION) + "&platform=test");
  // The decltype builds the expected value in the same container type as the request's headers, so
  // that the two can be compared whole: exactly one header and no other.
  EXPECT_EQ(line.request.headers, (decltype(line.request.headers){{"Authorization", "Bearer secret"}}));
  line.open();
  phone.play(0.1);
  // Takes the last frame heard, checks the two fields that all frames share and forgets the rest.
  // If nothing was sent, an empty Record stands in and fails both checks instead of reading from
  // an empty list.
  const auto heard = [&] {
    Record frame = line.heard.empty() ? Record() : *Record::read(line.heard.back());
    EXPECT_GT(frame.number("timestamp_ms", 0, 0, 1e15), 0);
    EXPECT_EQ(frame.text("room_id"), "room_7");
    // Without this a row that sends nothing would be compared with the frame of the row before.
    line.heard.clear();
    // The time differs from run to run, so it is set to a fixed value after being checked. The
    // expected side gets the same two settings, which puts both keys in each text.
    return plain(frame.set("timestamp_ms", 0).set("room_id", ""));
  };
  line.say(R"({"event": "match_started", "payload": {"keeps_row": true}})");
  // The text is dropped, but the checks inside still run, and the line is emptied for the first
  // row.
  heard();
  // The rows include leaving for the lobby and the end of the match well before the shots, and
  // later rows must still go out for room_7, so sending such an event alone must not close the
  // room.
  for (const Saying& it : SAYINGS) {
    phone->room->send(it.event, *Record::read(it.said));
    EXPECT_EQ(heard(), plain(Record::read(it.frame)->set("timestamp_ms", 0).set("room_id", "")));
  }
  // Comes last because it gives up the match. Its frame is the exception in shape: device_id,
  // slot_idx and penalty_applied_client stand both beside the payload and in it. Only the outer
  // room_id is blanked, so the one in the payload must still be "room_7".
  phone->room->abandon();
  EXPECT_EQ(heard(), plain(R"({"event": "abandon_match", "room_id": "", "timestamp_ms": 0,
      "device_id": "7_ana@x.com", "slot_idx": 0, "penalty_applied_client": true, "payload": {"room_id": "room_7",
      "device_id": "7_ana@x.com", "alt_device_id": "7", "slot_idx": 0, "reason": "voluntary_abandon",
      "penalty_applied_client": true}})"));
}

// As others say it, and what is then known behind the table.
struct Reading {
  RoomEvent event;
  // Every name here has to be read as the event above.
  std::vector<const char*> names;
  // The payload must begin with its brace, because the test cuts off that first character to build
  // flat frames. The known part lists only the fields to be checked, under the game's names.
  const char *payload, *known;
};
// The rows also settle which value wins. A reason of " " counts as missing and gives way to the
// message "full", yet an outer text of "" stays although the nested chat says "oi". An outer
// wind_x of 8 beats the 7 in battle_state. Direction depends on the event: next_slot_idx becomes
// active_slot_idx in MATCH_STARTED, and the reverse holds in TURN_CHANGED. A snapshot is unwrapped
// from state, its tanks become players, and wind.x becomes wind_x.
const Reading READINGS[] = {
    {RoomEvent::ROOM_JOINED, {"room_joined", "global_lobby_connected"}, "{}", "{}"},
    {RoomEvent::ROOM_UPDATED, {"room_updated", "room_state"}, "{}", "{}"},
    {RoomEvent::TEAM_SWITCHED, {"team_switched", "switch_team_ok"}, "{}", "{}"},
    {RoomEvent::ROOM_RETURNED_TO_LOBBY,
     {"room_returned_to_lobby", "return_to_lobby", "rematch_ready", "room_rematch_ready"},
     "{}",
     "{}"},
    {RoomEvent::TEAM_SWITCH_DENIED,
     {"team_switch_denied", "switch_team_denied"},
     R"({"message": "full", "reason": " "})",
     R"({"reason": "full"})"},
    {RoomEvent::MATCH_START_REJECTED, {"match_start_rejected"}, R"({"message": "a"})", R"({"reason": "a"})"},
    {RoomEvent::ERROR, {"error"}, R"({"message": "a"})", R"({"reason": "a"})"},
    {RoomEvent::CHAT_MESSAGE,
     {"chat_message", "chat_received"},
     R"({"sender": "Ana", "device_id": "7", "message": "oi"})",
     R"({"sender_name": "Ana", "sender_id": "7", "text": "oi"})"},
    {RoomEvent::CHAT_MESSAGE,
     {"chat_message"},
     R"({"chat": {"sender": "Ana", "sender_id": "7", "message": "oi", "channel": "EQUIPE"}, "text": ""})",
     R"({"sender_name": "Ana", "sender_id": "7", "text": "", "channel": "EQUIPE"})"},
    {RoomEvent::LOADOUT_UPDATE,
     {"loadout_update", "loadout_updated"},
     R"({"avatar_loadout": {"ready": true, "team_size": 2, "secondary_character": "sky_diver"}})",
     R"({"is_ready": true, "team_size": 2, "avatar_loadout": {"ready": true, "team_size": 2,
         "secondary_character": "sky_diver", "secondary_vehicle_id": "sky_diver"}})"},
    {RoomEvent::PLAYER_KICKED,
     {"player_kicked", "kicked_from_room"},
     R"({"target_device_id": "7"})",
     R"({"target_player_id": "7"})"},
    {RoomEvent::PLAYER_DISCONNECTED,
     {"player_disconnected"},
     R"({"display_name": "Bia", "room": {"host_slot_idx": 4}})",
     R"({"nickname": "Bia", "new_host_slot_idx": 4})"},
    {RoomEvent::PARTICIPANT_LEFT,
     {"participant_left"},
     R"({"player_id": "8", "room": {"last_left_slot_idx": 6}})",
     R"({"device_id": "8", "slot_idx": 6})"},
    {RoomEvent::SESSION_KICKED_OTHER_DEVICE,
     {"session_kicked_other_device", "account_security_locked"},
     R"({"lock_token": "a", "new_device_id": "b"})",
     R"({"security_lock_token": "a", "kicking_device_id": "b"})"},
    {RoomEvent::FORCE_UPDATE_REQUIRED,
     {"force_update_required"},
     R"({"latest_version": "2.0.0", "update_message": "a", "store_url": "https://x"})",
     R"({"min_required_version": "2.0.0", "message": "a", "play_store_url": "https://x",
         "app_store_url": "https://x"})"},
    {RoomEvent::MATCH_STARTED,
     {"match_started"},
     R"({"wind_seed": 5, "battle_state": {"next_slot_idx": 4, "moon_phase": 2, "wind_x": 7}, "wind_x": 8})",
     R"({"match_seed": 5, "active_slot_idx": 4, "lunar_phase": 2, "wind_x": 8})"},
    {RoomEvent::AIM_UPDATE,
     {"aim_update", "remote_aim_updated"},
     R"({"weapon_id": 2})",
     R"({"weapon_type": 2})"},
    {RoomEvent::MOVE_UPDATE,
     {"move_update", "remote_player_moved", "player_moved"},
     R"({"new_wind_x": 1, "new_wind_y": 2})",
     R"({"wind_x": 1, "wind_y": 2})"},
    {RoomEvent::ITEM_USED,
     {"item_used", "remote_item_used"},
     R"({"player_slot": 4, "instant_item_id": "dual", "delay": 9, "new_wind_x": 1, "instant_item_msg": "a"})",
     R"({"slot_idx": 4, "item_id": "dual", "delay": 9, "wind_x": 1, "message": "a"})"},
    {RoomEvent::TAG_SWAP,
     {"tag_swap", "remote_tag_swap"},
     R"({"active_vehicle_id": "sky_diver", "secondary_vehicle_id": ""})",
     R"({"vehicle_id": "sky_diver", "tag_secondary_vehicle_id": ""})"},
    {RoomEvent::SHOT_FIRED,
     {"shot_fired", "remote_shot_fired"},
     R"({"shooter_slot": 4, "total_delay": 9, "moon_phase": 1})",
     R"({"slot_idx": 4, "delay": 9, "lunar_phase": 1})"},
    {RoomEvent::SHOT_RESOLUTION, {"shot_resolution", "remote_shot_resolution"}, "{}", "{}"},
    {RoomEvent::TURN_CHANGED,
     {"turn_changed", "turn_end", "remote_turn_ended"},
     R"({"active_slot_idx": 4})",
     R"({"next_slot_idx": 4})"},
    {RoomEvent::MATCH_SNAPSHOT,
     {"match_snapshot", "battle_snapshot", "state_snapshot"},
     R"({"state": {"tanks": [{"slot": 4, "active_vehicle_id": "sky_diver", "health": 5, "max_health": 9}],
         "lives_a": 1, "lives_b": 2, "wind": {"x": 3, "wind_y": 4}, "turn_owner_slot": 4}})",
     R"({"players": [{"slot": 4, "slot_idx": 4, "active_vehicle_id": "sky_diver", "vehicle_id": "sky_diver",
         "health": 5, "hp": 5, "max_health": 9, "max_hp": 9}], "team_a_score_lives": 1, "team_b_score_lives": 2,
         "wind_x": 3, "wind_y": 4, "active_turn_slot": 4})"},
    {RoomEvent::MATCH_OVER,
     {"match_over", "match_ended", "match_finished"},
     R"({"winning_team": "A"})",
     R"({"winner_team": "A"})"},
    {RoomEvent::PONG, {"pong", "heartbeat_ack"}, "{}", "{}"},
};

// Compares in one direction only: further keys in the record are ignored, as the names it came
// with may remain. Known fields of "{}" therefore check nothing.
void expect_known(const Record& record, const std::string& known, const std::string& where) {
  const Record expected = *Record::read(known);
  // Nested values are compared as whole text, so a known list or object must also name the
  // original spellings kept within it, such as slot beside slot_idx.
  for (const std::string& key : expected.keys())
    EXPECT_EQ(record.value(key.c_str()).written(), expected.value(key.c_str()).written())
        << where << " " << key;
}

TEST(Language, is_understood_as_others_speak_it) {
  // Each name is tried in three shapes: the fields inside payload; the fields flat beside a
  // "type"; and flat beside a payload that is no object but the number 7. All three must give the
  // same record.
  for (const Reading& it : READINGS)
    for (const std::string name : it.names)
      for (const std::string& frame :
           {R"({"event": ")" + name + R"(", "payload": )" + it.payload + "}",
            R"({"type": ")" + name + R"(", )" + (it.payload + 1),
            R"({"event": ")" + name + R"(", "payload": 7, )" + (it.payload + 1)}) {
        // A payload of "{}" without its first brace leaves only "}", so a flat frame would end in
        // a stray comma: {"type": "pong", } becomes {"type": "pong"} by dropping three characters
        // and putting the brace back.
        const std::string json = frame.ends_with(", }") ? frame.substr(0, frame.size() - 3) + "}" : frame;
        // The direction matters, since the names accepted from the server aren't the same as those
        // the game may send.
        const auto news = read_news(json, TO_GAME);
        // An ASSERT, because the lines below dereference the result.
        ASSERT_TRUE(news) << json;
        EXPECT_EQ(news->event, it.event) << json;
        expect_known(news->record, it.known, name);
      }
  // What must be refused: an empty event, even with a good type beside it; start_match, which the
  // game sends but doesn't accept; JSON that is no object; and text that breaks off.
  for (const char* frame :
       {R"({"event": "", "type": "chat_message"})", R"({"event": "start_match"})", R"(["pong"])", "{"})
    EXPECT_FALSE(read_news(frame, TO_GAME)) << frame;
}

// The same for answers to requests, where the kind of message is already known and only the fields
// need translating.
TEST(Language, of_answers_is_understood_as_others_speak_it) {
  const struct {
    Message message;
    // New names are added beside the old ones in list entries, so cur 2 stays and player_count 2
    // joins it. A blank auth_token of " " gives way to access_token, a nested room is unwrapped
    // with status becoming room_status, and items becomes rooms. For a room's name, room_name "a"
    // is taken and not short_name "b".
    const char *said, *known;
  } CASES[] = {
      {Message::SESSION, R"({"auth_token": " ", "access_token": "abc"})", R"({"auth_token": "abc"})"},
      {Message::VERDICT,
       R"({"gems": 5, "gems_credited": 4, "coins_credited": 3, "error": "a"})",
       R"({"new_gem_balance": 5, "gems_added": 4, "gold_added": 3, "reason": "a"})"},
      {Message::GRANTED_ROOM,
       R"({"room": {"room_id": "a", "status": "b"}})",
       R"({"room_id": "a", "room_status": "b"})"},
      {Message::ROOM_LIST,
       R"({"items": [{"short_name": "b", "room_name": "a", "cur": 2, "max": 4, "rule": "TAG", "private": true,
           "game_mode": "2v2", "host": "Bia", "map": "m"}]})",
       R"({"rooms": [{"short_name": "b", "room_name": "a", "name": "a", "cur": 2, "player_count": 2, "max": 4,
           "max_players": 4, "rule": "TAG", "rule_mode": "TAG", "private": true, "is_private": true,
           "game_mode": "2v2", "mode": "2v2", "host": "Bia", "host_nickname": "Bia", "map": "m",
           "map_id": "m"}]})"},
      {Message::GAME_CONFIG, R"({"app_version_policy": {}})", R"({"version_policy": {}})"},
      {Message::BLOCK_LIST,
       R"({"blocked_users": [{"blocked_nickname": "a", "blocked_device_id": "b"}]})",
       R"({"blocks": [{"blocked_nickname": "a", "nickname": "a", "blocked_device_id": "b", "device_id": "b"}]})"},
      {Message::RANKING,
       R"({"leaderboard": [{"display_name": "a", "level": 2, "selected_vehicle": "b", "gp": 3}]})",
       R"({"leaderboard": [{"display_name": "a", "nickname": "a", "level": 2, "player_level": 2,
           "selected_vehicle": "b", "selected_character": "b", "gp": 3, "rating_points": 3}]})"},
      {Message::BAN_LIST,
       R"({"bans": [{"nick": "a", "type": "b", "perm": true, "date": "c", "sys": "d"}]})",
       R"({"bans": [{"nick": "a", "nickname": "a", "type": "b", "ban_type": "b", "perm": true, "is_permanent": true,
           "date": "c", "banned_at_formatted": "c", "sys": "d", "system_source": "d"}]})"},
      {Message::REPORT,  // of the server's older questions
       R"({"target_nickname": "a", "target_user_id": "b", "details": "c"})",
       R"({"reported_nickname": "a", "reported_device_id": "b", "message_excerpt": "c"})"},
      {Message::BLOCK,
       R"({"target_nickname": "a", "target_user_id": "b"})",
       R"({"blocked_nickname": "a", "blocked_device_id": "b"})"},
  };
  // The text that was read doubles as the label in a failure, as the cases have no names.
  for (const auto& it : CASES) expect_known(inwards(it.message, *Record::read(it.said)), it.known, it.said);
}

// Otherwise a long message would be copied for each of them, and everybody would wait for that.
TEST(Names, cost_little_however_many_are_translated) {
  // Measures processor time and not time on the clock, so waiting for other programs hardly
  // counts. The figure is only meaningful next to another one from the same run.
  const auto cost = [](const char* names) {
    Record message = *Record::read(names);
    // A hundred thousand numbers make any copy of the message far dearer than handling a few short
    // names, so extra copies stand out.
    message.set("it", std::vector<double>(100'000));
    const std::clock_t begin = std::clock();
    // Ten rounds lift the figure above the clock's coarse steps.
    for (int time = 0; time < 10; ++time) inwards(Message::LOADOUT, message);
    return std::clock() - begin;
  };
  // The yardstick: a single name to translate. Whatever one call costs regardless of names is in
  // both figures and cancels out.
  const std::clock_t of_one = cost(R"({"ready": true})");
  // Up to seven fields to handle instead of one. With a copy for each, the cost would come near
  // seven times the yardstick; the limit of three leaves room for uneven timing.
  EXPECT_LT(
      cost(R"({"ready": true, "avatar_loadout": {"team_size": 1, "map_id": "x", "rule_mode": "x",
               "device_id": "x", "nickname": "x", "kicked_by_host": false}})"),
      3 * of_one);
}

TEST(Names, join_a_players_ids_once) {
  EXPECT_EQ(player_ids("phone", "", "").in_rooms, "phone");
  EXPECT_EQ(player_ids("phone", "7_ana@x.com", "ana@x.com").in_rooms, "7_ana@x.com");
}

// A path matches with or without /api/v1, but only with the right method. The fixed path
// reconnect-check must win over reading it as a room's id, and an id may be neither empty nor
// contain a slash.
TEST(Routes, are_found_by_their_path) {
  const struct {
    const char *method, *path;
    std::optional<Route> route;
    // Rows that give no room expect an empty id, including those where no route is found.
    const char* room = "";
  } CASES[] = {
      {"POST", "/api/v1/auth/logout", Route::SIGN_OUT},
      {"POST", "/auth/logout", Route::SIGN_OUT},
      {"GET", "/rooms/reconnect-check", Route::LAST_ROOM},
      {"GET", "/rooms/room_7", Route::ROOM, "room_7"},
      {"POST", "/rooms/room_7/kick", Route::KICK_PLAYER, "room_7"},
      {"POST", "/rooms/a/b/kick", {}},
      {"POST", "/rooms//kick", {}},
      {"GET", "/auth/logout", {}},
  };
  for (const auto& it : CASES) {
    const FoundRoute found = find_route(it.method, it.path);
    // A missing row is turned into an empty optional, so refused paths are compared in the same
    // way as found ones and nothing null is dereferenced.
    EXPECT_EQ(found.row ? std::optional(found.row->route) : std::nullopt, it.route) << it.path;
    EXPECT_EQ(found.room_id, it.room) << it.path;
  }
}

// Whatever an entry lacks or gets wrong must still leave something fit to show in the list.
TEST(ListedRoom, has_no_holes) {
  // The second argument is the place in the list, counted from 0. It supplies the number when the
  // entry has none: 4 gives "SALA #005", one higher and padded to three digits.
  const ListedRoom bare = read_listed_room(Record(), 4);
  EXPECT_EQ(bare.room_label, "SALA #005");
  EXPECT_EQ(bare.mode, "1v1");
  EXPECT_EQ(bare.host_nickname, "Piloto");
  const Record odd =
      *Record::read(R"({"team_size": 9, "status": "privada", "host_nickname": " Bia ", "num": "7"})");
  // Team size 9 is limited to 4, which gives "4v4" and 2 * 4 = 8 players. The num "7" isn't taken
  // over; place 0 gives "#001". The status "privada" alone makes the room private, and the host's
  // name is trimmed.
  const ListedRoom full = read_listed_room(odd, 0);
  EXPECT_EQ(full.mode, "4v4");
  EXPECT_EQ(full.max_players, 8);
  EXPECT_EQ(full.num, "#001");
  EXPECT_TRUE(full.is_private);
  EXPECT_EQ(full.host_nickname, "Bia");
}

}  // namespace
