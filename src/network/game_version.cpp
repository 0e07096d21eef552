/*
 * Defines GAME_VERSION once, from the macro ORVALIS_VERSION.
 */
#include "network/settings.h"

const char* const GAME_VERSION = ORVALIS_VERSION;
