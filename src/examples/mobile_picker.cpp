/*
 * Shows a window over the whole screen in which the player leafs through the models and equips
 * one. picture() puts together the header, attributes, stage and weapons, which read the current
 * entry through model(). Taps on a number and the random roll go through jump(), which sets _at,
 * _way and _came_at together; stage() reads these to slide the new mobile in. The window doesn't
 * close or equip by itself, but calls closed and equipped.
 */
#include "examples/mobile_picker.h"

#include "engine/controls.h"

namespace {

constexpr Seconds SLIDE = 0.16;
constexpr float FINGER_STEP = 38, MOUSE_STEP = 42;  // how far a drag goes for one mobile

// The lambdas in the table capture nothing, so they turn into these plain function pointers, which
// also fix the type of their auto parameter.
struct Attribute {
  const char* title;
  Colour colour;
  double (*part)(const MobileModel&);
  std::string (*text)(const MobileModel&);
};
// A bar's length is a share of 1 with a floor, so that a weak mobile still shows some colour:
// health 600 gives 0.5, while 60 gives 0.05 and is raised to 0.12. ATAQUE reads shots[2], so a
// model needs three shots.
const Attribute ATTRIBUTES[] = {
    {"❤️ VIDA",
     0x4ade80,
     [](auto& it) { return std::clamp(it.health / 1200.0, 0.12, 1.0); },
     [](auto& it) { return format_text("{} HP", it.health); }},
    {"⚔️ ATAQUE",
     0xfbbf24,
     [](auto& it) { return std::clamp(it.shots[2].damage / 650.0, 0.2, 1.0); },
     [](auto& it) {
       // Exactly 575 already counts as ALTO.
       return format_text("{} SS ({})", it.shots[2].damage, it.shots[2].damage < 575 ? "MÉDIO" : "ALTO");
     }},
    {"🛡️ DEFESA",
     0x38bdf8,
     [](auto& it) { return it.shield         ? 0.88
                           : it.regeneration ? 0.78
                                             : 0.84; },
     [](auto& it) {
       // Tests in the same order as the bar above, so that length and words agree: a shield hides
       // any regeneration, and the fixed text stands for neither.
       return it.shield         ? format_text("{} ESCUDO", it.shield)
              : it.regeneration ? format_text("+{} HP/TURNO", it.regeneration)
                                : "BLINDADO -15%";
     }},
    {"🏃 MOBILIDADE",
     0xc084fc,
     [](auto& it) { return std::clamp(it.fuel / 130.0, 0.15, 1.0); },
     [](auto& it) { return format_text("{} COMBUST.", it.fuel); }}};

struct Podium {
  Picture mobile;
  void paint(Painter p) const {
    constexpr Vec MOBILE = {460, 340};  // not larger than it's drawn
    const Vec foot = p.size() * Vec{0.5, 0.85};
    p.disc(foot, {190, 30}, {0xfde047, 0xb45309});
    // Centred on the foot, with the lower edge 26 below the disc's middle, so that the mobile
    // stands on the disc. With the foot at y 400 the picture spans 86 to 426.
    p.draw(mobile, {foot.x - MOBILE.x / 2, foot.y + 26 - MOBILE.y, MOBILE.x, MOBILE.y});
  }
};

}  // namespace

// There must be at least one model, since model() divides by their count, and first must be a
// valid index, as it's taken unchecked.
MobilePicker::MobilePicker(std::vector<MobileModel> models, int first, std::string title, Random& random)
    : _models(std::move(models)), _title(std::move(title)), _random(random), _at(first) {}

// The window keeps its size and shrinks as a whole on a small glass.
Part MobilePicker::picture() {
  const Edges notch = safe();
  const Vec free = size() - Vec{notch.left + notch.right + 52, notch.top + notch.bottom + 40};
  // The layout gets at least 1020 x 596, and what doesn't fit is left to the scale. With 748 x 440
  // free, the scale is the smaller of 0.733 and 0.738; with 1228 x 680 free, the window is 1228 x
  // 656 and the scale stays 1.
  const Vec wanted = {std::clamp(free.x, 1020.f, 1436.f), std::clamp(free.y, 596.f, 656.f)};
  return part(
      {.layer = 100},
      part(Box{.fill = {0x050a16, 0.62}}, {}, on_tap([this] { closed(); })),
      part(
          Box{.fill = 0x0a1628, .corners = 18, .border = 4, .border_colour = 0xfacc15},
          {.least = wanted,
           .across = CENTRE,
           .down = CENTRE,
           .lay = COLUMN,
           .gap = 10,
           .inside = 16,
           .solid = true,
           .scale = std::min({1.f, free.x / wanted.x, free.y / wanted.y})},
          header(),
          part({.share = 1, .lay = ROW, .gap = 14}, attributes(), stage(), weapons())));
}

// The empty part with a share takes the room left over and so pushes both buttons to the right
// end. _at counts from 0, hence the + 1 for the reader.
Part MobilePicker::header() {
  return part(
      {.least = {0, 50}, .lay = ROW, .gap = 10},
      caption(_title, 21),
      part(Slab{NAVY}, {.least = {90, 40}}, caption(format_text("{} / {}", _at + 1, _models.size()), 16)),
      part({.share = 1}),
      button(GOLD, "🎲  ALEATÓRIO", [this] { roll(); }),
      button(RUBY, "✕  FECHAR", [this] { closed(); }));
}

Part MobilePicker::attributes() const {
  return part(
      {.least = {304, 0}, .lay = COLUMN, .gap = 8},
      caption("📊 ATRIBUTOS & CLASSE", 15),
      caption(model().badge, 14, model().colour),
      Text{.text = model().passive, .size = 12, .lines = 3},
      each(ATTRIBUTES, [this](const Attribute& it) {
        // Both functions of a row are asked about the current model, so another attribute needs no
        // more than another entry in ATTRIBUTES.
        return part(
            {.lay = ROW, .gap = 8},
            part(caption(it.title, 12), {.least = {100, 18}}),
            part(Bar{it.part(model()), it.colour, NAVY.top}, {.share = 1}),
            caption(it.text(model()), 12));
      }));
}

Part MobilePicker::stage() {
  // Runs from 0 at the jump to 1 after 0.16 s and keeps growing, so the easing functions also get
  // values far above 1. The mobile starts 28 to the side that _way names, slightly smaller, and
  // settles in the middle.
  const double slide = (now() - _came_at) / SLIDE;
  return part(
      {.share = 1, .lay = COLUMN, .gap = 8},
      part(
          Slot{0x1c5cd0, 0x7cc8f8, 0xc4ecff, 18},
          {.share = 1},
          on_wheel([this](int clicks) { step(-clicks); }),
          on_press([this](Hold hold) { leaf(hold); }),
          part(
              Podium{model().picture},
              {.at = {28 * _way * (1 - cubic_out(slide)), 0}, .scale = mix(0.93, 1, back_out(slide))}),
          part(
              {.down = BEGIN, .lay = COLUMN},
              caption(upper_case(model().name), 20),
              yielding(
                  caption(format_text("{}  •  {}", model().badge, model().epithet), 13, model().colour))),
          arrow(-1),
          arrow(1),
          part(
              {.down = END, .lay = ROW, .gap = 4, .pack = CENTRE},
              each(
                  int(_models.size()),
                  [this](int i) {
                    // The reaction runs long after this lambda has returned, so i is captured by
                    // value. The direction only compares positions: from the last number to the
                    // first, the mobile comes from the left.
                    return part(
                        Slab{_at == i ? GOLD : NAVY, 9, 3},
                        {.least = {42, 34}, .inside = {0, 0, 0, 4}},
                        on_tap([this, i] { jump(i, i > _at ? 1 : -1); }),
                        caption(std::to_string(i + 1), 14));
                  }))),
      button(GREEN, "✅  EQUIPAR MOBILE", [this] { equipped(model().id); }));
}

// Names the neighbour that the arrow leads to. model() wraps around, so at the last mobile the
// right arrow shows the first one's name.
Part MobilePicker::arrow(int way) {
  return part(
      {.across = way < 0 ? BEGIN : END, .down = CENTRE, .lay = COLUMN},
      button(GOLD, way < 0 ? "◀" : "▶", [this, way] { step(way); }),
      caption(model(way).short_name, 12));
}

Part MobilePicker::weapons() const {
  struct Card {
    const char* title;
    Surface surface;
    // Refers into _models, so no shot is copied for its card.
    const MobileModel::Shot& shot;
  };
  const auto& shots = model().shots;
  const Card cards[] = {
      {"TIRO 1", GOLD, shots[0]}, {"TIRO 2", BLUE, shots[1]}, {"⭐ SUPER SS", RUBY, shots[2]}};
  return part(
      {.least = {304, 0}, .lay = COLUMN, .gap = 8}, each(cards, [&](const Card& it) {
        return part(
            Plate{.rim = it.surface.top, .radius = 14},
            {.least = {0, 150}, .share = 1, .lay = COLUMN, .gap = 4, .inside = 10},
            caption(it.title, 11),
            yielding(caption(upper_case(it.shot.name), 15)),
            part(Text{.text = it.shot.text, .size = 13, .lines = 3}, {.share = 1}),
            yielding(caption(
                format_text("💥 {}   ⏳ {}   {}", it.shot.damage, it.shot.delay, it.shot.element), 12)));
      }));
}

// Adding count before the remainder keeps the index from going negative: with 5 mobiles at 0,
// further = -1 gives (0 - 1 + 5) % 5 = 4. This holds for steps back of up to count.
const MobileModel& MobilePicker::model(int further) const {
  const int count = int(_models.size());
  return _models[(_at + further + count) % count];
}

// The target may lie up to one round below 0 or beyond the end, and is wrapped. Choosing the
// current mobile again returns early, so the slide doesn't start anew.
void MobilePicker::jump(int to, int way) {
  const int count = int(_models.size());
  if (to == _at) return;
  _at = (to + count) % count;
  _way = way;
  _came_at = now();
}

void MobilePicker::roll() {
  // Adds 1 to the picked number so as to leave the current mobile out. If pick(4) gives 0 to 3,
  // then with 5 mobiles at 3 the targets are 4, 0, 1 and 2.
  const int to = (_at + 1 + _random.pick(int(_models.size()) - 1)) % int(_models.size());
  jump(to, to > _at ? 1 : -1);
}

// A long drag leafs once for each stretch; to the right comes the mobile before.
Task MobilePicker::leaf(Hold hold) {
  const float stretch = hold.by() == MOUSE ? MOUSE_STEP : FINGER_STEP;
  // Where the drag stood when it last leafed; only the way from there counts, and only sideways.
  float from = 0;
  while (hold.on()) {
    // Hands control back until the next frame; without it the loop would spin while the finger
    // lies still.
    co_await next_frame();
    const float moved = hold.moved().x - from;
    if (std::abs(moved) < stretch) continue;
    // Takes over the whole way and not just one stretch: a finger that moves 100 within one frame
    // leafs once, and the next leaf needs another 38 from there.
    from += moved;
    step(moved > 0 ? -1 : 1);
  }
}
