/*
 * Translates rule modes to and from text, names the usual second mobile and labels a seat for
 * display.
 */
#include "profile/next_match.h"

// In the order of MatchRuleMode, since both functions below cast between place and value: "tag" is
// found at 2, which is TAG.
constexpr const char* RULE_MODES[] = {"SCORE", "SOLO", "TAG"};

std::optional<MatchRuleMode> find_rule_mode(const std::string& text) {
  const auto it = std::ranges::find(RULE_MODES, upper_case(trimmed(text)));
  return it != std::end(RULE_MODES) ? std::optional(MatchRuleMode(it - RULE_MODES)) : std::nullopt;
}
const char* name_of(MatchRuleMode mode) {
  return RULE_MODES[int(mode)];
}

MobileId usual_second_mobile(MobileId first) {
  return first == "energy_monk" ? MobileId("toy_soldier") : MobileId("energy_monk");
}

std::string NextMatch::label(Seat seat) const {
  const bool is_target = is_tutorial_match && seat == first_seat(Team::B);  // the second of two
  return format_text("{}P • {}", is_target ? 2 : number_of(seat), seats[seat].nickname);
}
