#pragma once

#include "catalogue/bots.h"

// All that bots say in a chat. NPCSocialAI picks from it, and avoids repetitions.

// What a player's line is about, in the order in which it's looked for.
enum class ChatIntent : uint8_t {
  DESAFIO_X1,
  PROVOCACAO,
  ELOGIO_AVATAR,
  PEDIDO_AJUDA,
  CLIMA_VENTO,
  RECLAMACAO_DESCULPA,
  TATICO,
  COMEMORACAO,
  ELOGIO_GG,
  CUMPRIMENTO,
  SAUDACAO,
  GERAL,
};

// After a BUNGEE_KILL, one line more fits than after another KILL.
enum class MatchEventType : uint8_t { BIG_HIT, MISSED_SHOT, SELF_HIT, KILL, BUNGEE_KILL, TIMEOUT, OTHER };

struct BotSpeaker {
  BotPersonality personality;
  bool is_ally;  // of the player who wrote, or who has done it
  bool is_lobby = false;
};

namespace BotLines {

using Pool = std::vector<std::string>;  // never empty

Pool denials();  // for players who speak of bots, whatever else they say
Pool answers(ChatIntent, const BotSpeaker&, const std::string& player_text);  // which is in plain letters
Pool greetings(BotPersonality);                                               // from a seat just taken
Pool remarks(MatchEventType, const BotSpeaker&, const std::string& victim = "");

}  // namespace BotLines
