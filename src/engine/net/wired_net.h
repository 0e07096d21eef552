#pragma once

#include "engine/net.h"

namespace engine {

// The real network. Certificates must be signed by an authority that the system knows, or by one of those
// given here as PEM text. Replies come by the same way as the work of other threads, so nobody needs to poll.
std::unique_ptr<Net> make_net(const std::string& more_authorities = "");

}  // namespace engine
