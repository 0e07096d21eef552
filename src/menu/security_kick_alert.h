#pragma once

#include "kit/modals.h"
#include "kit/notices.h"
#include "social/services.h"

// Somebody has opened the player's account on another phone, and this one was signed out. If it wasn't he,
// he locks the account. Only a lock that worked ends the notice: it holds the one token that can lock.
class SecurityKickAlert : public Modal {
 public:
  explicit SecurityKickAlert(const OnlineServices& services) : _services(services) {}

  Signal<> answered;

 private:
  Task lock();
  void leave();
  Part picture() override;

  const OnlineServices _services;
  Tone _tone = Tone::MIND_THIS;
  std::string _status =
      "Se não foi você quem entrou no outro aparelho, bloqueie imediatamente para derrubar o invasor.";
  Task _locking;
};
