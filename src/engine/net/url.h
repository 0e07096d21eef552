#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {
struct Request;
}
namespace engine::inside {

struct Url {
  bool encrypted = false;  // https or wss
  std::string host, port;
  std::string target;  // path and query, as they're sent
};

// `scheme` is http or ws; both also with an s. Whatever is unusual is refused, not guessed at: user names,
// fragments, letters that should have been encoded. What passes can't smuggle a line into a request.
std::optional<Url> read_url(std::string_view text, std::string_view scheme);
bool is_method(std::string_view);
bool is_header(std::string_view name, std::string_view value);
std::optional<Url> checked_url(const Request&, std::string_view scheme);  // nothing: any part of it is wrong
bool is_ip_address(std::string_view host);

}  // namespace engine::inside
