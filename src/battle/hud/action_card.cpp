/*
 * Paints a card in the look of its state and builds a touchable part around it, with a picture, a
 * tip and a tap reaction. The plate and the captions come from the paint method; the builder lays
 * the picture over them and fades it by the same state.
 */
#include "battle/hud/action_card.h"

#include "kit/captions.h"

void ActionCard::paint(Painter p) const {
  const Vec size = p.size();
  // USED counts as dim as well, so it shares the dark body of OFF and differs by its greyer rim
  // and ink.
  const bool is_gone = state == USED, is_lit = state == CHOSEN, is_dim = state == OFF || is_gone;
  const Colour rim = is_gone ? Colour(0x3e526c) : is_dim ? accent.mixed(0x3e526c, 0.6) : accent;
  p.draw(Plate{
      .rim = rim,
      .body = is_dim ? Colour(0x101a30) : accent.mixed(0x0a1630, is_lit ? 0.62 : 0.82),
      .border = rim.mixed(BLACK, 0.35),
      .radius = 11,
      .glow = is_lit ? Colour(0xfff3b0) : CLEAR});
  const Colour ink = is_gone ? Colour(0x8898ae) : is_lit ? Colour(0xfff3b0) : Colour(0xe6f2ff);
  if (aside.empty()) {
    p.draw(caption(above, 13, ink), {2, 5, size.x - 4, 15});
  } else {
    p.draw(caption_from_left(above, 13, is_gone ? Colour(0x64748b) : Colour(0xffe470)), {7, 5, 20, 14});
    Text tag = caption(aside, 13, is_lit ? Colour(0xfde047) : Colour(0x8ae4ff));
    tag.across = END;
    p.draw(tag, {size.x - 45, 5, 38, 14});
  }
  p.draw(caption(below, 13, ink), {2, size.y - 21, size.x - 4, 15});
}

Part action_card(
    Rect room,
    const ActionCard& card,
    Part sign,
    Rect sign_room,
    std::string its_tip,
    Reaction<> touched,
    Key its_key) {
  // Touch doesn't follow from the state: an OFF card that is given a reaction is still enabled.
  const double alpha = card.state == ActionCard::USED ? 0.32 : card.state == ActionCard::OFF ? 0.45 : 1;
  const bool may = bool(touched);
  return part(
      card,
      at(room, {.enabled = may, .solid = true}),
      on_tap(touched),
      key(its_key),
      tip(std::move(its_tip)),
      part(at(sign_room, {.alpha = alpha}), std::move(sign)));
}
