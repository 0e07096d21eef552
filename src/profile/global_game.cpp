#include "profile/global_game.h"
