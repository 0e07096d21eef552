/*
 * Checks a report, sends it to the server as one record and answers with a text for the player,
 * empty if all went well.
 */
#include "social/reports.h"

#include "network/characters.h"
#include "social/nicknames.h"

// Read by the number of the `ModerationContext`: both have to keep the same order.
constexpr const char* CONTEXTS[] = {"global_chat", "room_chat", "combat_chat"};
constexpr int LONGEST_EXCERPT = 280;

inside::Later<std::string> Reports::report_player(PlayerReport report) {
  return inside::Later<std::string>([this, report](Answering answer) { send(report, answer); });
}

Task Reports::send(PlayerReport report, Answering answer) {
  const std::string nickname = extract_clean_nickname(report.nickname);
  // Refused before anything is sent, however "Sistema" is capitalized.
  if (nickname.empty() || lower_case(nickname) == "sistema")
    co_return answer("Selecione ou informe um apelido válido para denunciar.");
  const Answer reply = co_await _api.ask(
      Route::REPORT,
      Record()
          .set("reported_nickname", nickname)
          .set("reported_device_id", trimmed(report.device_id))
          .set("context", CONTEXTS[int(report.context)])
          .set("reason", report.reason.code)
          .set("message_excerpt", first_characters(trimmed(report.message_excerpt), LONGEST_EXCERPT)));
  // A status of 0 is told as a missing connection, any other failure with the server's reason.
  answer(reply.ok ? "" : reply.status ? reply.reason("o servidor recusou") : "sem conexão com o servidor");
}
