/*
 * Feeds arbitrary bytes to the URL reader, the header check and the URL escaping, and aborts when
 * accepted input breaks the rule below.
 */
#include "engine/net.h"
#include "engine/net/url.h"

// Whatever gets through must fit into one line of a request, and name a server and nothing else.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  const auto plain = [](std::string_view part, std::string_view forbidden) {
    return std::ranges::none_of(
        part, [&](char c) { return c <= ' ' || c == 127 || forbidden.find(c) != forbidden.npos; });
  };
  for (const char* scheme : {"http", "ws"}) {
    const auto url = inside::read_url(text, scheme);
    if (!url) continue;
    if (url->host.empty() || !plain(url->host, "/@?#[]") || !plain(url->target, "#") || url->target[0] != '/')
      abort();
    if (const int port = std::stoi(url->port); port < 1 || port > 65535) abort();
  }
  const size_t half = size / 2;
  // The first half serves as the name and the rest as the value. The explicit length 3 keeps the
  // NUL among the characters searched for.
  if (inside::is_header(text.substr(0, half), text.substr(half)) &&
      (!plain(text.substr(0, half), ":") || text.find_first_of({"\r\n\0", 3}) != text.npos))
    abort();
  // Escaped text must always be readable; the cut at 2000 bounds its length.
  if (!inside::read_url("http://a/" + in_url(text.substr(0, 2000)), "http")) abort();
  return 0;
}
