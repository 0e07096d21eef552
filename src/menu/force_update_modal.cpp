/*
 * Builds the window that holds the player until he updates, and works out the texts and the link
 * it needs. picture() cleans what the policy says and falls back to a usual message; the button
 * picks the store page only when it's pressed.
 */
#include "menu/force_update_modal.h"

#include "kit/buttons.h"
#include "social/word_filter.h"

constexpr const char *APP_STORE = "https://apps.apple.com/", *PLAY_STORE = "https://play.google.com/store/";

// Trims again once the letter is gone, so "v 1.2" gives "1.2". Only one letter goes: "vv1" gives
// "v1".
std::string normalize_version_label(const std::string& version) {
  const std::string label = trimmed(version);
  return trimmed(label.starts_with('v') || label.starts_with('V') ? label.substr(1) : label);
}

// A named page that doesn't fit the system is replaced, never reported: by a search in the App
// Store on iOS, by the package's own page in the Play Store elsewhere. An empty name ends there
// too.
std::string select_store_url(
    const std::string& named, const std::string& system_name, const std::string& package_name) {
  const std::string url = trimmed(named);
  const bool is_safe = url.starts_with("https://"), is_app_store = url.starts_with(APP_STORE);
  // Case and outer blanks don't count here, so " iOS" matches.
  if (lower_case(trimmed(system_name)) == "ios")
    return is_app_store ? url : std::string(APP_STORE) + "br/search?term=Orvalis";
  return is_safe && !is_app_store ? url : std::string(PLAY_STORE) + "apps/details?id=" + package_name;
}

ForceUpdateModal::ForceUpdateModal(const OnlineServices& services, VersionPolicy policy)
    : _services(services), _policy(std::move(policy)) {}

Part ForceUpdateModal::picture() {
  constexpr const char* USUAL =
      "Uma nova atualização obrigatória do Orvalis está disponível! Atualize agora na loja oficial para "
      "continuar jogando.";
  const std::string own = normalize_version_label(GAME_VERSION),
                    required = normalize_version_label(in_one_line(_policy.required_version)),
                    said = trimmed(in_one_line(_policy.message));
  // The required version is named only if this one is older by comparison; otherwise the line
  // shows just the player's own.
  const std::string versions = is_version_outdated(own, required)
                                   ? format_text("Sua versão: v{}  →  Necessária: v{}", own, required)
                                   : format_text("Sua versão: v{}", own);
  // A message of nothing but blanks counts as none, because it was trimmed before.
  Text message = yielding(caption(said.empty() ? USUAL : said, 18));
  message.lines = 5;
  return window(
      {.title = "ATUALIZAÇÃO OBRIGATÓRIA DISPONÍVEL",
       .least = {680, 380},
       .panel = {.surface = GOLD},
       .firm = true},
      part(
          {.lay = COLUMN, .gap = 16},
          key(KEY_BACK),  // leads nowhere
          caption("🛡️ ORVALIS • ATUALIZAÇÃO OFICIAL", 15, 0xfde047),
          part(
              Slot{.border = 0x22d3ee, .radius = 22},
              {.least = {0, 44}, .inside = {20, 2, 20, 2}},
              Shrinking{caption(versions, 17, 0x67e8f9)}),
          part(std::move(message), {.share = 1}),
          action(GREEN, "ATUALIZAR NA LOJA AGORA", [this] {
            _services.device.open_link(select_store_url(
                _policy.store_url, _services.device.system_name(), _services.network.package_name));
          })));
}
