/*
 * Draws names and characters for bots. All chance comes from the caller's Random, so the order and
 * number of draws matter wherever results must be repeatable.
 */
#include "catalogue/bots.h"

namespace Bots {

constexpr const char* NICKNAME_POOL[] = {
    "Zequinha_HighAngle",
    "Tarko_Sniper",
    "Tobi_BackShot",
    "Malu_Tornado",
    "Nando_Dual",
    "Tonho_Artilheiro",
    "Duda_Raposa",
    "Ziza_X1",
    "Marilda_NoScope",
    "Tico_SS",
    "Belinha_Vento",
    "Juca_PRO",
    "Pipoca_BR",
    "Dora_Estrela",
    "Betinho_Bala",
    "Nina_Calibrada",
    "Nico_RJ",
    "Chiquinho_MG",
    "Lia_Relampago",
    "Zezao_77",
    "Pacoca_OV",
    "Teca_OV",
    "xXTrovoadaXx",
    "MiraTorta",
    "CanhaoDeMel",
    "Tuca_PE",
    "Tavinho_42",
    "CrateraFunda",
};
constexpr int POOL = std::size(NICKNAME_POOL);

std::vector<std::string> pick_unique_nicknames(
    int count, const std::vector<std::string>& exclude, Random& random) {
  std::vector<std::string> taken;  // in lower case
  for (const std::string& name : exclude) taken.push_back(lower_case(trimmed(name)));
  const auto is_free = [&](const std::string& name) { return !std::ranges::count(taken, lower_case(name)); };

  std::vector<std::string> names;
  for (const char* name : NICKNAME_POOL)
    if (is_free(name)) names.push_back(name);
  // Shuffles the whole list before it is cut, so that each free name has a chance. Each round
  // settles the last open place with one of the names up to it.
  for (int left = int(names.size()); left > 1; --left) std::swap(names[left - 1], names[random.pick(left)]);
  if (int(names.size()) > count) names.resize(std::max(count, 0));
  // Once the pool runs out, numbers make new names: Tarko_Sniper_1 comes first, and 28 wraps round
  // to Zequinha_HighAngle_28. The number keeps them apart, and excluded ones are skipped.
  for (int number = 1; int(names.size()) < count; ++number) {
    const std::string name = format_text("{}_{}", NICKNAME_POOL[number % POOL], number);
    if (is_free(name)) names.push_back(name);
  }
  return names;
}

BotPersonality pick_random_personality(Random& random) {
  // The 3 must match the number of values in BotPersonality.
  return BotPersonality(random.pick(3));
}

}  // namespace Bots
