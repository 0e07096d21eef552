#pragma once

#include <cstdint>

// Opens random samples, three at a time, and presses, drags, types, resizes and closes at random, to make
// something crash. It finds most in a build with the address checker: build/checked/gallery --shake 300
void shake(double seconds, uint64_t seed);
