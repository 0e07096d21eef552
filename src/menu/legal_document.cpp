/*
 * Shows one legal text in a window, scrolling above a mail link and a key to the web page, and
 * builds the pair of keys that choose a text. The constructor has legal_text() put the document
 * together once, and picture() then only lays out its title, text, contact line and page.
 */
#include "menu/legal_document.h"

#include "kit/buttons.h"

LegalDocument::LegalDocument(
    const OnlineServices& services, LegalText::Kind kind, LegalText::Place opened_from)
    : _services(services),
      _document(legal_text(kind, opened_from, services.network)),
      _text(services.device, _document.text) {
  // The toast lies on a layer above the scrolling text, so the answer to a copy shows wherever the
  // reader has scrolled to.
  listen(_text->copied, [this] { _toast->say(Tone::DONE, "Copiado!"); });
}

Part LegalDocument::picture() {
  return window(
      {.title = _document.title, .least = {900, 580}, .most = {1000, 640}},
      part(
          {.lay = COLUMN, .gap = 10},
          part(
              Slot{},
              {.share = 1, .inside = {16, 8, 8, 8}},
              part({.lay = COLUMN, .inside = {0, 4, 16, 4}}, scrolls(DOWN), _text),
              part({.at = {0, -8}, .across = CENTRE, .down = END, .layer = 1}, _toast)),
          part(
              {.least = {0, 48}},
              on_tap([this] { _services.device.open_link("mailto:" + _services.network.support_email); }),
              Shrinking{caption(_document.contact, 14, 0x67e8f9)}),
          part(
              {.lay = ROW, .gap = 14},
              part(
                  {.share = 1.6},
                  button(
                      BLUE,
                      "🌐 Abrir Página Oficial no Navegador",
                      [this] { _services.device.open_link(_document.page); })),
              part({.share = 1}, back_button("FECHAR", [this] { closed(); })))));
}

Part legal_links(std::function<void(LegalText::Kind)> open) {
  constexpr struct {
    const char* text;
    LegalText::Kind kind;
  } LINKS[] = {
      {"📜 Termos de Uso (EULA)", LegalText::TERMS}, {"🔒 Política de Privacidade", LegalText::PRIVACY}};
  // Each key keeps its own copy of open and of its kind, because it's tapped after this function
  // has returned and the parameter is gone.
  return part({.lay = ROW, .gap = 12, .pack = CENTRE}, each(LINKS, [&open](const auto& it) {
                return part(
                    {.least = {264, 0}}, choice(BLUE, it.text, true, [open, kind = it.kind] { open(kind); }));
              }));
}
