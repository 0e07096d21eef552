#pragma once

#include "engine/net.h"
#include "network/log.h"
#include "network/routes.h"
#include "network/session.h"

inline constexpr const char* NO_CONNECTION =  // what a player reads when no answer came
    "Sem conexão com o servidor Orvalis. Verifique sua internet e tente novamente.";
inline constexpr const char* NOT_SIGNED_IN = "Entre na sua conta para continuar.";

struct Answer {
  bool ok = false;
  int status = 0;                   // 0: no answer came
  bool may_have_arrived = false;    // the question, though nobody answered
  Record data = {};                 // what was answered, also with a refusal
  std::string server_message = {};  // of a refusal: why, in words for the player

  // What a player reads: the first of the server's reasons that says something.
  std::string reason(const std::string& otherwise) const;
};

// The one way to ask the game's server something, and to open a room's socket. It puts on each question what
// the server wants to see: who asks, from which version, and by what right.
class Api {
 public:
  Api(Net&, const Device&, const NetworkSettings&, const Session&, NetworkLog&, std::string device_id);

  // The question is put together at once, with the token that holds now, and sent when it's waited for. A
  // `room_id` in its record goes into the address; for a GET, so does the rest of the record.
  inside::Later<Answer> ask(Route, const Record& = {});
  std::unique_ptr<Socket> open_room(const std::string& room_id);

  PlayerIds ids() const;
  Signal<Record> update_required;  // this version is too old. Told before the answer that said so

 private:
  std::string address_of(const RouteRow&, const Record&) const;
  Record complete(const RouteRow&, const Record&) const;
  std::vector<std::pair<std::string, std::string>> headers(int wanted, const std::string& token) const;
  Answer read(const RouteRow&, const std::string& address, const Record& question, const Reply&);

  Net& _net;
  const Device& _device;
  const NetworkSettings& _settings;
  const Session& _session;
  NetworkLog& _log;
  const std::string _device_id;
};
