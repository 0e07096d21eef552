/*
 * Gathers where the server is and how the game may reach it, for the constructor at the end to
 * fill in once. Sources puts the files into one table under long upper-case keys and asks the
 * device before that table. Each server address then passes trusted(), which turns one it won't
 * accept into an empty string. The API's address must be settled before the socket's, which may be
 * derived from it.
 */
#include "network/settings.h"

#include <charconv>

#include "network/config_file.h"

namespace {

constexpr std::pair<const char*, const char*> SHORT_KEYS[] = {
    {"api_base_url", "ORVALIS_API_BASE_URL"},
    {"ws_base_url", "ORVALIS_WS_BASE_URL"},
    {"enable_cloud_sync", "ORVALIS_ENABLE_CLOUD_SYNC"},
    {"timeout_sec", "ORVALIS_TIMEOUT_SEC"},
    {"package_name", "ORVALIS_PACKAGE_NAME"}};

class Sources {
 public:
  Sources(const Device& device, const Files& resources, const Files& player_files) : _device(device) {
    std::string text;
    // This file is read first, and merge() leaves keys that are already there, so its values win
    // over both env files.
    if (resources.read("config/network_public.cfg", text) == READ)
      for (const auto& [key, value] : read_section(text, "network")) _read[long_key(key)] = value;
    if (resources.read("config/network.env", text) == READ) _read.merge(read_lines(text));
    if (player_files.read(".env", text) == READ) _read.merge(read_lines(text));
  }

  std::string get(const char* key, const std::string& otherwise = "") const {
    // A setting of only blanks counts as not set, and the files are asked instead.
    if (const std::string value = trimmed(_device.setting(key)); !value.empty()) return value;
    const auto it = _read.find(key);
    return it != _read.end() ? it->second : otherwise;
  }

 private:
  static std::string long_key(const std::string& key) {
    for (const auto& [written, meant] : SHORT_KEYS)
      if (key == written) return meant;
    return upper_case(key);
  }

  const Device& _device;
  Settings _read;
};

// What isn't encrypted is for a server in the same house. On the way to any other, everybody could read it.
std::string trusted(std::string address, const std::string& scheme) {
  // One slash at the end goes, so that "/api/" and "/api" give the same address.
  if (address.ends_with('/')) address.pop_back();
  const std::string plain = scheme + "://";
  const size_t host = plain.size();
  if (address.starts_with(scheme + "s://")) return address;
  if (address.starts_with(plain) &&
      is_in_house(address.substr(host, address.find_first_of(":/", host) - host)))
    return address;
  if (!address.empty()) log_line("Este endereço não é seguro, e fica de fora: " + address);
  return "";
}

std::string socket_of(const std::string& api) {
  if (api.empty()) return "";
  const size_t path = api.find('/', api.find("://") + 3);
  return "ws" + api.substr(4, path - 4) + "/ws";  // after "http"
}

std::string secure_page(const std::string& named, const std::string& otherwise) {
  return named.starts_with("https://") ? named : otherwise;
}

Seconds read_patience(const std::string& text) {
  constexpr Seconds USUAL = 8, LEAST = 1, MOST = 30;
  // from_chars() takes no plus sign, so one is skipped here.
  const char *begin = text.data() + text.starts_with('+'), *end = text.data() + text.size();
  double time = 0;
  const auto [stopped, failed] = std::from_chars(begin, end, time);
  // The whole text must be a finite number: "100" becomes 30 and "0.2" becomes 1, but "8s", "inf"
  // and an empty text give the usual 8.
  return failed == std::errc() && stopped == end && std::isfinite(time) ? std::clamp(time, LEAST, MOST)
                                                                        : USUAL;
}

}  // namespace

bool is_in_house(const std::string& host) {
  int a = 0, b = 0, c = 0, d = 0, length = 0;
  if (host == "localhost") return true;
  // %n tells how far the text was read, so "10.0.0.1.example" fails on its length though four
  // numbers were found. Names other than localhost aren't looked up.
  const int numbers = std::sscanf(host.c_str(), "%3d.%3d.%3d.%3d%n", &a, &b, &c, &d, &length);
  if (numbers != 4 || size_t(length) != host.size()) return false;
  return a == 127 || a == 10 || (a == 192 && b == 168) || (a == 172 && b >= 16 && b < 32);
}

NetworkSettings::NetworkSettings(
    const Device& device, const Files& resources, const Files& player_files, bool has_display)
    : has_display(has_display) {
  const Sources from(device, resources, player_files);
  // An address that overrides is looked for everywhere before a usual one is.
  api = trusted(from.get("ORVALIS_API_URL", from.get("ORVALIS_API_BASE_URL")), "http");
  socket = trusted(from.get("ORVALIS_WS_URL", from.get("ORVALIS_WS_BASE_URL", socket_of(api))), "ws");
  const std::string wish = lower_case(from.get("ORVALIS_ENABLE_CLOUD_SYNC", "true"));
  // Any other word switches online play off; only a missing setting leaves it on.
  is_switched_on = wish == "true" || wish == "1" || wish == "yes" || wish == "on";
  patience = read_patience(from.get("ORVALIS_TIMEOUT_SEC"));

  const std::string site = "https://www.orvalis.example";
  privacy_url = secure_page(from.get("ORVALIS_PRIVACY_URL"), site + "/privacidade");
  terms_url = secure_page(from.get("ORVALIS_TERMS_URL"), site + "/termos");
  delete_account_url = secure_page(from.get("ORVALIS_DELETE_ACCOUNT_URL"), site + "/excluir-conta");
  support_email = from.get("ORVALIS_SUPPORT_EMAIL", "suporte@orvalis.example");
  package_name = from.get("ORVALIS_PACKAGE_NAME", "com.orvalis");
  old_save_key = from.get("ORVALIS_LOCAL_SAVE_KEY");
}
