/*
 * Takes addresses apart and checks what goes into a request. read_url cuts pieces off the front of
 * a view, first the scheme, then host and port, and gives up at the first that doesn't fit.
 * checked_url adds the method and headers. The character tests list what may pass, so spaces, line
 * breaks and control characters are refused in an address without being named.
 */
#include "engine/net/url.h"

#include "engine/net.h"

namespace engine {
namespace {

constexpr size_t LONGEST_URL = 8000, LONGEST_HOST = 253, LONGEST_HEADER = 8000;

bool is_digit(char c) {
  // Unlike std::isdigit, this depends on no locale and may be given a negative char.
  return c >= '0' && c <= '9';
}
bool is_letter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool is_hex(char c) {
  return is_digit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F');
}

// Only letters, digits and the marks given; at least one.
bool consists_of(std::string_view text, std::string_view marks) {
  return !text.empty() && std::ranges::all_of(text, [marks](char c) {
    return is_digit(c) || is_letter(c) || marks.find(c) != marks.npos;
  });
}

bool is_port(std::string_view text) {
  if (text.empty() || text.size() > 5 || !std::ranges::all_of(text, is_digit)) return false;
  // The length was checked first: five digits can't overflow, and an empty text would make stoi
  // throw.
  const int port = std::stoi(std::string(text));
  return port > 0 && port < 65536;
}

bool is_host(std::string_view text) {
  return text.size() <= LONGEST_HOST && consists_of(text, "-._") && !text.starts_with('.') &&
         text.find("..") == text.npos;
}

bool is_target(std::string_view text) {
  // Two hex digits must follow each percent sign: "/a%2" fails because the text ends too early.
  for (size_t at = text.find('%'); at != text.npos; at = text.find('%', at + 1))
    if (at + 2 >= text.size() || !is_hex(text[at + 1]) || !is_hex(text[at + 2])) return false;
  return consists_of(text, "/?%-._~!$&'()*+,;=:@");
}

bool take(std::string_view& text, std::string_view start) {
  // A text that doesn't fit stays untouched, so read_url can try optional pieces such as the "s".
  if (!text.starts_with(start)) return false;
  text.remove_prefix(start.size());
  return true;
}

}  // namespace

std::string in_url(std::string_view text) {
  std::string encoded;
  for (const char c : text) {
    if (consists_of({&c, 1}, "-._~")) {
      encoded += c;
      continue;
    }
    constexpr char DIGITS[] = "0123456789ABCDEF";
    // Without the cast, a negative char would give a negative index. The byte 0xC3 becomes "%C3".
    encoded += {'%', DIGITS[uint8_t(c) >> 4], DIGITS[c & 15]};
  }
  return encoded;
}

namespace inside {

std::optional<Url> read_url(std::string_view text, std::string_view scheme) {
  if (text.size() > LONGEST_URL || !take(text, scheme)) return {};
  Url url;
  url.encrypted = take(text, "s");
  if (!take(text, "://")) return {};

  const size_t path = std::min(text.find_first_of("/?"), text.size());
  std::string_view server = text.substr(0, path);
  url.target = text.substr(path);
  if (!url.target.starts_with('/')) url.target.insert(0, "/");

  size_t host_end = server.find(':');
  if (take(server, "[")) {  // an IPv6 address, which has colons of its own
    host_end = server.find(']');
    if (host_end == server.npos) return {};
    // The host is kept without brackets, and host_end steps past the closing one: "[::1]:8080"
    // gives "::1" and leaves ":8080".
    url.host = server.substr(0, host_end++);
    if (!std::ranges::all_of(url.host, [](char c) { return is_hex(c) || c == ':' || c == '.'; }) ||
        url.host.find(':') == url.host.npos)
      return {};
  } else {
    url.host = server.substr(0, host_end);
    if (!is_host(url.host)) return {};
  }
  // Without a colon host_end is npos, so the whole server is removed and the usual port stays.
  server.remove_prefix(std::min(host_end, server.size()));
  url.port = url.encrypted ? "443" : "80";
  // A colon with nothing after it leaves an empty port, which is_port refuses. Anything else
  // behind a bracket is refused below.
  if (take(server, ":"))
    url.port = server;
  else if (!server.empty())
    return {};
  if (!is_port(url.port) || !is_target(url.target)) return {};
  return url;
}

bool is_method(std::string_view text) {
  return text.size() < 20 && std::ranges::all_of(text, is_letter) && !text.empty();
}

bool is_header(std::string_view name, std::string_view value) {
  // The cast lets bytes from 128 up pass, as in UTF-8. A value may be empty, a name may not.
  return name.size() + value.size() < LONGEST_HEADER && consists_of(name, "!#$%&'*+-.^_`|~") &&
         std::ranges::all_of(value, [](char c) { return c == '\t' || (uint8_t(c) >= ' ' && c != 127); });
}

std::optional<Url> checked_url(const Request& request, std::string_view scheme) {
  const auto good = [](const auto& header) { return is_header(header.first, header.second); };
  if (!is_method(request.method) || !std::ranges::all_of(request.headers, good)) return {};
  return read_url(request.url, scheme);
}

bool is_ip_address(std::string_view host) {
  // Meant for a host from read_url, where only an address in brackets can contain a colon.
  return host.find(':') != host.npos ||
         std::ranges::all_of(host, [](char c) { return is_digit(c) || c == '.'; });
}

}  // namespace inside
}  // namespace engine
