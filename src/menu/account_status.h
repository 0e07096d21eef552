#pragma once

#include "kit/notices.h"

// What has become of what the player asked for. It keeps room for two lines, so nothing moves when it comes,
// and cuts what a server writes without end.
Part account_status(Tone, const std::string& text);
