#pragma once

// Said by a test that compares a long course of events, to the last bit, with a number written down earlier.
inline constexpr const char* IF_IT_WAS_MEANT =
    "\nThis no longer ends as it did when the number was written down."
    "\nIf you meant to change a rule, a value or a formula: write what hash is now into this test."
    "\nIf not, find out what changed it: phones that play together would see different battles.";
