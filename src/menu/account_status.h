#pragma once

#include "kit/notices.h"

// Tells the player how his sign-in goes, or another request about his account. It always takes the room of
// two lines, so nothing moves when a text comes, and a longer one is cut.
Part account_status(Tone, const std::string& text);
