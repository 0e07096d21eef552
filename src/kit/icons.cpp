/*
 * Draws small signs from a table of shapes. A row holds the character a sign stands for, a colour
 * of its own and the marks that make it up; paint takes the row by the icon's kind, tells the
 * painter the character and leaves the drawing to draw(). A caller's colour takes the place of the
 * row's own, while marks that bring an opaque colour keep it. The table is constant, so painting
 * changes no state and needs no preparation.
 */
#include "kit/icons.h"

#include "kit/marks.h"

namespace {

using enum Icon::Kind;
using enum Mark::Ink;

// For marks that look the same whatever colour the icon is given. A mark's alpha is the share it
// takes when mixed into the icon's colour, and at 1 nothing of that colour is left.
constexpr Colour STEEL = 0xdbe7fa, WOOD = 0xc67a40, GLASS = 0xbfe9ff, SAND = 0xfde047;
// Shades of the icon's colour rather than see-through layers. In SHIELD, DARKER gives one half 22
// parts of black to 78 of the icon's colour and LIGHTER gives the other half equal parts of white
// and that colour, so both follow when the icon gets another colour.
constexpr Colour DARKER = {BLACK, 0.22}, LIGHTER = {WHITE, 0.5}, GLINT = {WHITE, 0.8};

// A new sign needs a kind in the enum and a row at the same position, because rows are found by
// counting and not by searching.
struct Drawing {
  // Compared with the row's position while compiling; paint doesn't read it.
  Icon::Kind of;
  const char* character;  // that it stands for, and by which tests press it
  // Used where the caller gives none. In LOCK it colours the body, whose mark is CLEAR, while the
  // shackle is STEEL and the keyhole INK.
  Colour colour;
  // Painted in this order, later ones over earlier ones, so eyes and glints come last. The y of a
  // path grows downwards: UP has its tip at 0 -84. The list only points to its elements, which
  // last because the table is a constant at namespace scope; a row built inside a function and
  // returned would lose them.
  Marks marks;
};

// clang-format off
constexpr Drawing DRAWINGS[] = {
  {CHECK, "✓", WHITE, {{"M-74 8 L-22 58 L78 -56", 38}}},
  {CROSS, "✕", WHITE, {{"M-62 -62 L62 62", 38}, {"M62 -62 L-62 62", 38}}},
  {PLUS, "+", WHITE, {{"M-76 0 L76 0", 40}, {"M0 -76 L0 76", 40}}},
  {LEFT, "◀", WHITE, {{"M64 -88 L-84 0 L64 88"}}},
  {RIGHT, "▶", WHITE, {{"M-64 -88 L84 0 L-64 88"}}},
  {UP, "▲", WHITE, {{"M-88 64 L0 -84 L88 64"}}},
  {DOWN, "▼", WHITE, {{"M-88 -64 L0 84 L88 -64"}}},
  {SKIP, "⏭", WHITE, {{"M-96 -64 L-14 0 L-96 64"}, {"M-18 -64 L64 0 L-18 64"}, {"M82 -56 L82 56", 28}}},
  {PAUSE, "⏸", WHITE, {{"M-40 -64 L-40 64", 44}, {"M40 -64 L40 64", 44}}},
  {AGAIN, "↺", WHITE, {{"O0 8 64 10 290", 32}, {"M46 -98 L84 -34 L6 -18"}}},
  {SEARCH, "🔍", WHITE, {
    {"M34 34 L78 78", 36}, {"O-20 -20 56 0 360", 26}, {"O-20 -20 43 0 360", 0, {0x38bdf8, 0.75}, NONE}}},
  {EYE, "👁", WHITE, {
    {"M-98 0 Q0 -104 98 0 Q0 104 -98 0"}, {"O0 0 38 0 360", 0, 0x1f78ee, NONE},
    {"O0 0 18 0 360", 0, INK, NONE}, {"O-12 -14 9 0 360", 0, WHITE, NONE}}},

  {LOCK, "🔒", 0xfbbf24, {
    {"M-40 0 L-40 -36 C-40 -94 40 -94 40 -36 L40 0", 26, STEEL},
    {"M-72 -16 L72 -16 L72 90 L-72 90", 0, CLEAR, AROUND_IT}, {"O0 28 15 0 360", 0, INK, NONE},
    {"M0 30 L0 58", 15, INK, NONE}}},
  {HOURGLASS, "⏳", 0xf59e0b, {
    {"M-50 -72 L50 -72 Q54 -26 14 0 Q54 26 50 72 L-50 72 Q-54 26 -14 0 Q-54 -26 -50 -72", 0, GLASS},
    {"M-40 -40 L40 -40 Q26 -14 0 4 Q-26 -14 -40 -40", 0, SAND, NONE},
    {"M0 26 Q36 36 42 68 L-42 68 Q-36 36 0 26", 0, SAND, NONE}, {"M-60 -82 L60 -82", 28, CLEAR, AROUND_IT},
    {"M-60 82 L60 82", 28, CLEAR, AROUND_IT}}},
  {CLOCK, "⏱", 0x2dd4bf, {
    {"M0 -92 L0 -70", 30, 0xfde047}, {"O0 14 80 0 360"}, {"O0 14 56 0 360", 0, 0xf0f9ff, NONE},
    {"M0 14 L0 -20", 17, INK, NONE}, {"M0 14 L24 28", 17, 0xdc2626, NONE}}},
  {CALENDAR, "📅", 0xf87171, {
    {"M-80 -66 L80 -66 L80 84 L-80 84", 0, 0xf0f9ff}, {"M-80 -66 L80 -66 L80 -18 L-80 -18", 0, CLEAR, NONE},
    {"M-40 -88 L-40 -48", 20, STEEL, AROUND_IT}, {"M40 -88 L40 -48", 20, STEEL, AROUND_IT},
    {"M-46 16 L46 16", 22, 0x94a3b8, NONE}, {"M-46 54 L6 54", 22, 0x94a3b8, NONE}}},
  {CHAT, "💬", 0x38bdf8, {
    {"M-94 -44 Q-94 -76 0 -76 Q94 -76 94 -14 Q94 48 0 48 L-50 92 L-44 46 Q-94 44 -94 -14"},
    {"O-46 -14 15 0 360", 0, WHITE, NONE}, {"O0 -14 15 0 360", 0, WHITE, NONE},
    {"O46 -14 15 0 360", 0, WHITE, NONE}}},
  {SPEAKER, "🔊", WHITE, {
    {"M-94 -34 L-58 -34 L-8 -78 L-8 78 L-58 34 L-94 34"}, {"O-18 0 56 -40 40", 22},
    {"O-18 0 100 -40 40", 22}}},
  {USERS, "👥", 0x5cc0ff, {
    {"O46 -44 32 0 360", 0, DARKER}, {"M0 76 Q0 2 46 2 Q94 2 96 76", 0, DARKER},
    {"O-28 -36 42 0 360", 0, CLEAR, AROUND_IT},
    {"M-96 88 Q-94 16 -28 16 Q38 16 40 88", 0, CLEAR, AROUND_IT}}},
  {RADAR, "📡", 0x4ade80, {{"O0 66 24 0 360"}, {"O0 66 66 -138 -42", 26}, {"O0 66 122 -138 -42", 26}}},
  {GEAR, "⚙", 0xa9b8d9, {
    {"M-84 0 L84 0", 36}, {"M0 -84 L0 84", 36}, {"M-60 -60 L60 60", 36}, {"M60 -60 L-60 60", 36},
    {"O0 0 48 0 360", 40}, {"O0 0 28 0 360", 0, INK, NONE}}},
  {ROCKET, "🚀", 0xf87171, {
    {"M-30 40 Q-26 86 0 104 Q26 86 30 40", 0, 0xfde047}, {"M-34 -20 Q-96 14 -88 72 L-28 44"},
    {"M34 -20 Q96 14 88 72 L28 44"},
    {"M0 -104 Q66 -54 50 46 L-50 46 Q-66 -54 0 -104", 0, 0xf0f9ff, AROUND_IT},
    {"M0 -104 Q36 -78 46 -46 L-46 -46 Q-36 -78 0 -104", 0, CLEAR, NONE},
    {"O0 -8 22 0 360", 0, 0x1f78ee, NONE}}},
  {FUEL, "⛽", 0xf97316, {
    {"M22 -26 L54 -26 L54 44 Q54 74 72 74 Q90 74 90 44 L90 -30 L62 -62", 18, STEEL},
    {"M-84 94 L-84 -72 Q-84 -94 -62 -94 L10 -94 Q32 -94 32 -72 L32 94", 0, CLEAR, AROUND_IT},
    {"M-58 -68 L6 -68 L6 -22 L-58 -22", 0, 0xf0f9ff, NONE},
    {"M-26 0 Q8 40 -2 58 Q-10 70 -26 70 Q-42 70 -50 58 Q-60 40 -26 0", 0, 0xfef08a, NONE}}},
  {LEAF, "🌿", 0x4ade80, {
    {"M-88 92 L-56 52", 24}, {"M-64 70 C-116 -30 -26 -92 92 -90 C102 20 40 104 -64 70"},
    {"M-60 58 Q-16 -8 46 -46", 15, {0x065f46, 0.8}, NONE}}},

  {STAR, "★", 0xfacc15, {{"S0 8 104 5 48"}}},
  {CROWN, "👑", 0xfacc15, {
    {"M-92 -46 L-44 -6 L0 -76 L44 -6 L92 -46 L72 72 L-72 72"}, {"O-90 -50 14 0 360"}, {"O0 -80 16 0 360"},
    {"O90 -50 14 0 360"}, {"M-75 46 L75 46 L72 72 L-72 72", 0, 0xd97706, NONE},
    {"M0 -22 L20 10 L0 36 L-20 10", 0, 0xe11d48, NONE}}},
  {FLAME, "🔥", 0xf97316, {
    {"M10 -100 C18 -52 78 -28 78 30 C78 74 42 96 0 96 C-42 96 -78 74 -78 30 C-78 -4 -54 -24 -46 "
     "-54 C-28 -44 -18 -26 -16 -10 C6 -36 14 -66 10 -100"},
    {"M6 -10 C10 14 40 26 40 54 C40 78 22 90 0 90 C-22 90 -40 78 -40 54 C-40 30 -12 22 6 -10", 0,
     0xfde047, NONE}}},
  {SEAL, "🚫", 0xef4444, {{"O0 0 76 0 360", 0, 0xfff1f2}, {"M-50 -50 L50 50", 32}, {"O0 0 74 0 360", 34}}},
  {DOT, "🟢", 0x4ade80, {{"O0 0 62 0 360"}, {"O-18 -20 15 0 360", 0, GLINT, NONE}}},

  {SWORD, "⚔", 0xfbbf24, {
    {"M-40 40 L-80 80", 28, WOOD}, {"M94 -94 L84 -42 L-16 58 L-58 16 L42 -84", 0, STEEL},
    {"M94 -94 L42 -84 L-58 16 L-37 37", 0, WHITE, NONE}, {"M-76 0 L0 76", 28, CLEAR, AROUND_IT}}},
  {SHIELD, "🛡", 0x38bdf8, {
    {"M0 -96 Q44 -72 88 -70 Q92 44 0 98 Q-92 44 -88 -70 Q-44 -72 0 -96"},
    {"M0 -74 Q32 -56 66 -52 Q66 34 0 74", 0, DARKER, NONE},
    {"M0 -74 Q-32 -56 -66 -52 Q-66 34 0 74", 0, LIGHTER, NONE}}},
  {HEART, "❤", 0xf87171, {
    {"M0 94 C-58 46 -98 16 -98 -30 C-98 -70 -70 -88 -46 -88 C-22 -88 -6 -74 0 -56 C6 -74 22 -88 46 "
     "-88 C70 -88 98 -70 98 -30 C98 16 58 46 0 94"}, {"O-48 -40 18 0 360", 0, GLINT, NONE}}},
  {BOLT, "⚡", 0xc084fc, {{"M30 -100 L-70 14 L-10 14 L-30 100 L70 -22 L10 -22"}}},
  {SHOVEL, "⛏", 0xe08c3a, {
    {"M-72 -72 L10 10", 24}, {"M-94 -48 L-48 -94", 28},
    {"M-32 40 L40 -32 L92 24 Q112 112 24 92", 0, STEEL, AROUND_IT}}},

  {DIAMOND, "◆", 0xff6b6b, {{"M0 -98 L80 0 L0 98 L-80 0"}, {"M0 -62 L50 0 L-50 0", 0, LIGHTER, NONE}}},
  {TARGET, "🎯", 0xfacc15, {
    {"O0 0 62 0 360", 26}, {"M-98 0 L-62 0", 22}, {"M62 0 L98 0", 22}, {"M0 -98 L0 -62", 22},
    {"M0 62 L0 98", 22}, {"O0 0 22 0 360", 0, 0xef4444}}},
  {BURST, "💥", 0xf97316, {
    {"S0 0 106 8 62"}, {"S0 0 70 8 40", 0, 0xfde047, NONE}, {"O0 0 24 0 360", 0, WHITE, NONE}}},
  {SKULL, "💀", 0xf1f5f9, {
    {"M-38 52 Q-88 40 -88 -14 C-88 -68 -48 -94 0 -94 C48 -94 88 -68 88 -14 Q88 40 38 52 L38 92 L-38 92"},
    {"O-36 -8 23 0 360", 0, INK, NONE}, {"O36 -8 23 0 360", 0, INK, NONE},
    {"M0 16 L12 38 L-12 38", 0, INK, NONE}, {"M-13 66 L-13 92", 9, INK, NONE},
    {"M13 66 L13 92", 9, INK, NONE}}},
  {GAUGE, "🎚", 0x2dd4bf, {
    {"O0 44 78 180 305", 38}, {"O0 44 78 305 360", 38, 0xf87171}, {"M0 46 L36 -30", 22, WHITE, AROUND_IT},
    {"O0 46 24 0 360", 0, 0xfde047, AROUND_IT}}},
  {ABOVE, "🛫", 0x38bdf8, {
    {"M-86 78 L86 78", 28, 0x84cc16}, {"M-78 36 Q-10 -130 58 -16", 24},
    {"O66 6 26 0 360", 0, 0xfde047, AROUND_IT}}},
  {BELOW, "🕳", 0xf59e0b, {
    {"M-86 -78 L86 -78", 28, 0x84cc16}, {"M-78 -36 Q-10 130 58 16", 24},
    {"O66 -6 26 0 360", 0, 0xfde047, AROUND_IT}}},
  {SWAP, "⇄", 0xc084fc, {
    {"M-84 -40 L30 -40", 30}, {"M30 -84 L96 -40 L30 4"}, {"M84 44 L-30 44", 30}, {"M-30 0 L-96 44 L-30 88"}}},
};
// clang-format on
static_assert(has_all(DRAWINGS, COUNT));

}  // namespace

void Icon::paint(Painter p) const {
  // The kind itself is the index, so COUNT must not be painted. PLAY has the value of RIGHT and
  // shares its row.
  const Drawing& its = DRAWINGS[kind];
  p.say(its.character);
  // An alpha of 0 means that no colour was given, so an icon can't be hidden by a clear one. When
  // HOURGLASS is painted in 0xc084fc, as in BONUS_ICONS, only the bars at its two ends change:
  // their marks are CLEAR, while glass and sand bring opaque colours.
  draw(p, its.marks, colour.a > 0 ? colour : its.colour);
}
