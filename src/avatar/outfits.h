#pragma once

#include "catalogue/cosmetics.h"

// The pilot's face. It shows only where can_display_facial_expression allows it.
enum class PilotExpressionState : uint8_t { IDLE, BLINK, FURY_SS, HURT, VICTORY };
inline constexpr PilotExpressionState ALL_EXPRESSIONS[] = {
    PilotExpressionState::IDLE,
    PilotExpressionState::BLINK,
    PilotExpressionState::FURY_SS,
    PilotExpressionState::HURT,
    PilotExpressionState::VICTORY};
