/*
 * Checks the network log: which values it masks in a record, what it tells of a text that can't be
 * parsed, and how many lines it keeps.
 */
#include "network/log.h"

#include <gtest/gtest.h>

namespace {

TEST(NetworkLog, keeps_secrets_to_itself_however_deep_they_lie) {
  const Record payload = *Record::read(R"({"auth_token": "abcdefg", "TOKEN": "short", "pin": 1234567,
      "access_token": 1234567, "list": [{"confirm_password": "çççççççççç", "name": "Ana"}, 7],
      "purchase_token": {"a": [1, 2, 3]}, "recovery_code": "123456", "password_hash_local": "seen",
      "push_token": "çéçéçéçé"})");
  // A token shows its first three and last two characters from seven on: "abcdefg" becomes
  // "abc***fg". Letters count, not bytes, and numbers and objects are masked as their written
  // text. Passwords and pins show nothing, however long.
  const Record expected = *Record::read(R"({"auth_token": "abc***fg", "TOKEN": "***", "pin": "***",
      "access_token": "123***67", "list": [{"confirm_password": "***", "name": "Ana"}, 7],
      "purchase_token": "{\"a***]}", "recovery_code": "***", "password_hash_local": "seen",
      "push_token": "çéç***çé"})");
  EXPECT_EQ(NetworkLog::masked(payload).written(), expected.written());
}

TEST(NetworkLog, tells_what_is_wrong_with_a_text_and_nothing_that_stands_in_it) {
  EXPECT_EQ(
      NetworkLog::fault_in(R"({"auth_token": secret})"),
      "syntax error while parsing value - invalid literal");
}

TEST(NetworkLog, keeps_the_last_hundred_lines) {
  ScriptedDevice device;
  NetworkLog log(device);
  // From 0 to 100 these are 101 failures, so the first falls out and the oldest line left ends
  // with "1".
  for (int i = 0; i <= 100; ++i) log.failure("/rooms", Record().set("pin", "1234"), std::to_string(i), 500);
  ASSERT_EQ(log.recent().size(), 100u);
  EXPECT_EQ(
      log.recent().front().line,
      "[OrvalisNetwork] Falha ao conectar na API no endpoint /rooms, payload {\"pin\":\"***\"} (HTTP 500): "
      "1");
}

}  // namespace
