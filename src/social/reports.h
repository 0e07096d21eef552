#pragma once

#include "network/api.h"

struct ReportReason {
  const char *code, *label;
};
inline constexpr ReportReason REPORT_REASONS[] = {
    {"harassment", "Ofensa / Assédio"},
    {"hate_speech", "Discurso de Ódio"},
    {"spam", "Spam / Propaganda"},
    {"cheating_or_name", "Trapaça / Nome Impróprio"}};

enum class ModerationContext : uint8_t { GLOBAL_CHAT, ROOM_CHAT, COMBAT_CHAT };

struct PlayerReport {
  std::string nickname;
  std::string device_id = {};        // empty: only the name is known
  std::string message_excerpt = {};  // what that player said last
  ReportReason reason = REPORT_REASONS[0];
  ModerationContext context = ModerationContext::GLOBAL_CHAT;
};

// Reports other players to the game's team. A report is sent even if the window that made it has been closed.
class Reports : public Living {
 public:
  Reports(Schedule& schedule, Api& api) : Living(schedule), _api(api) {}

  inside::Later<std::string> report_player(PlayerReport);  // gives why it wasn't received; empty: it was

 private:
  using Answering = std::function<void(std::string)>;
  Task send(PlayerReport, Answering);

  Api& _api;
};
