#pragma once

#include "kit/captions.h"

// As wide as its caption needs, or wider.
Part button(Surface surface, std::string text, std::function<void()> tapped);

// The way out of a screen, which the phone's back key presses too.
Part back_button(std::string text, std::function<void()> tapped);

// One of several, of which the active one is lit.
Part choice(Surface lit, std::string text, bool active, std::function<void()> tapped);

// A wide one with a picture before its caption, for what a screen is there for.
Part action(Surface surface, Picture picture, std::string text, std::function<void()> tapped);
