/*
 * Draws the shop where the pilot is dressed and runs its taps. The outfit on the stage is worked
 * out anew from the equipped one plus at most one tried item, `_tried`, so the two can't drift
 * apart. A tapped card only sets `_tried`; a tapped key equips an owned item, or leads through the
 * question and the purchase to the reveal. Ownership, the equipped outfit and the sets are kept by
 * the game service. The room is drawn only after `load` has finished.
 */
#include "shop/avatar_shop_modal.h"

#include "avatar/occlusion_rules.h"
#include "kit/backdrops.h"
#include "kit/gender_key.h"
#include "kit/safe_area.h"
#include "shop/outfit_comparison.h"

namespace {

const Picture TITLE = {"src/assets/ui/skin_shop_hd/banner_loja_de_skins.png"},
              FITTING_ROOM = {"src/assets/ui/skin_shop_hd/banner_provador_ao_vivo.png"};

// Looks at the whole outfit, not at the item just tapped. So the note in the toasts can also come
// with a back item, when the head worn with it hides the face.
bool hides_face(const AvatarLoadout& outfit) {
  return OcclusionRules::is_face_visually_occluded_by_head(outfit.head, outfit.face);
}

Part column(Part content) {
  return part(Panel{.head = 0, .surface = NAVY}, {.inside = {13, 12, 13, 16}}, std::move(content));
}

}  // namespace

// The stage gets a function instead of an outfit: it asks `shown` itself, and no method here has
// to tell it about a change.
AvatarShopModal::AvatarShopModal(const ShopServices& services, std::string music)
    : _services(services),
      _music(std::move(music)),
      _balances(services.game, [this](Currency currency) { open(_store, _services, currency); }),
      _stage(services, [this] { return shown(); }),
      _items(services) {
  listen(_items->card_tapped, [this](AvatarItemId item) { try_on(item); });
  listen(_items->key_tapped, [this](AvatarItemId item) { wear_or_ask(item); });
  // A purchase goes on when the store window is closed, so its end may come while only this window
  // is there to report it.
  listen(services.billing.credited, [this](CurrencyPackId pack, int amount) {
    if (_store) return;  // that window says it
    _toast->say(
        Tone::DONE,
        format_text("🎉 +{} {} adicionados ao seu saldo!", with_dots(amount), unit_of(pack->currency)));
  });
}

void AvatarShopModal::entered() {
  Modal::entered();
  _services.sound.play_menu_bgm("avatar_shop");
  _services.billing.refresh();
  // Nothing waits for this here: the window opens at once on its sky, and the room follows.
  load();
}

// All pictures are awaited together, so the room appears complete and not piece by piece. The four
// slot names become paths: "head" gives icon_tab_head.png.
Task AvatarShopModal::load() {
  std::vector<std::string> pictures = {Sky::CLOUD, TITLE.path, FITTING_ROOM.path, COIN.path, GEM.path};
  for (const char* slot : {"head", "body", "face", "back"})
    pictures.push_back(format_text("src/assets/ui/skin_shop_hd/icon_tab_{}.png", slot));
  pictures.push_back("src/shaders/avatar_item_physics.glsl");
  co_await _services.load(pictures);
  _is_ready = true;
}

// Every way of closing from here must pass through this method, or the music that `entered`
// started wouldn't give way to the caller's.
void AvatarShopModal::leave() {
  _services.sound.play_menu_bgm(_music);
  closed();
}

// Works on a copy, so trying on never touches the equipped outfit. A tried head replaces the worn
// head and leaves the other slots as they are. If the tried item is already worn, the result
// equals `worn()` and `is_trying` is false.
AvatarLoadout AvatarShopModal::shown() const {
  AvatarLoadout outfit = worn();
  if (_tried) outfit.wear(*_tried);
  return outfit;
}

void AvatarShopModal::try_on(AvatarItemId item) {
  // A second tap on the same card says nothing again.
  if (_tried == item) return;
  // Must come before the toast, because `is_trying` and `shown` both read it. It also replaces an
  // item tried in another slot: after a head and then a back item, only the back item is still on
  // trial.
  _tried = item;
  _toast->say(
      is_trying() ? Tone::MIND_THIS : Tone::DONE,
      format_text(
          "{}: {}{}",
          is_trying() ? "Experimentando" : "Equipado",
          item->name,
          hides_face(shown()) ? " (Sob a Viseira • Bônus 100% Ativos)" : ""));
}

void AvatarShopModal::restore() {
  // This is the whole way back, since the game was never told of the trial.
  _tried.reset();
  _toast->say(Tone::UNDER_WAY, "↺ Visual restaurado para seu traje equipado!");
}

// Needs no question for an owned item. The toast reads `worn()` after equipping, so its bonuses
// already count the new item.
void AvatarShopModal::wear_or_ask(AvatarItemId item) {
  if (!_services.game.is_avatar_item_owned(item)) return ask_to_buy(item);
  _services.game.equip_avatar_item(item);
  // Ends the trial of any item, not just this one: with a back item tried on and a head's key
  // tapped, the stage returns to the worn outfit with the new head.
  _tried.reset();
  _toast->say(
      Tone::DONE,
      format_text(
          "✅ Equipado: {} ({}{})",
          item->name,
          Cosmetics::calculate_loadout_stats(worn()).summary_text(),
          hides_face(worn()) ? " • Sob a Viseira (Bônus 100% Ativos)" : ""));
}

void AvatarShopModal::ask_to_buy(AvatarItemId item) {
  // The item is shown on the stage behind the question and stays on trial if the player doesn't
  // confirm.
  _tried = item;
  _toast->hide();
  // The question closes before the purchase, so that neither the reveal nor a failure's toast has
  // to share the screen with it.
  listen(open(_question, _services, item).confirmed, [this, item] { close(_question), buy(item); });
}

// A failed purchase leaves `_tried` alone, so the player still sees the item while he reads why.
// The currency matters only for that text.
void AvatarShopModal::buy(AvatarItemId item) {
  const bool for_gems = item->currency() == Currency::GEMS;
  if (!_services.game.buy_avatar_item(item)) {
    return _toast->say(
        Tone::FAILED,
        for_gems ? format_text(
                       "⚠️ Gemas insuficientes para '{}' ({} 💎). Clique em '💎 + GEMAS' no topo!",
                       item->name,
                       item->price)
                 : format_text(
                       "⚠️ Gold insuficiente para '{}' ({} 🪙). Conquiste mais Gold em Batalhas PvP e Missões "
                       "Diárias!",
                       item->name,
                       item->price));
  }
  // After a purchase the stage shows what the game reports as worn, with no trial on top.
  _tried.reset();
  open(_reveal, _services, item);
}

void AvatarShopModal::choose(Gender gender) {
  _services.game.set_avatar_gender(gender);
  _toast->say(
      Tone::UNDER_WAY,
      format_text(
          "✨ {} selecionado! Provador ao vivo atualizado.",
          gender == Gender::MALE ? "👦 Piloto Masculino" : "👧 Piloto Feminino"));
}

// A set that was never saved holds what a new player wears. Whoever taps it to save there mustn't lose the
// outfit that he has just put together.
void AvatarShopModal::put_on_set(int number) {
  // Changes even when nothing is loaded below: the tapped set is then the one that "Salvar"
  // writes.
  _set = number;
  const auto& sets = _services.game.profile().avatar_presets;
  // Compares the worn outfit, without a tried item, with all sets. If one of them holds it,
  // loading another loses nothing.
  const bool is_saved = std::ranges::any_of(sets, [&](const Outfit& it) { return it.loadout == worn(); });
  // Example: the worn outfit is in no set and the third key is tapped, whose set is still the
  // default. The key lights up, the outfit stays on, and "Salvar" stores it there. A set saved
  // with exactly the default outfit is treated the same way.
  if (!is_saved && sets[size_t(number)].loadout == AvatarLoadout{}) return;
  _tried.reset();
  _services.game.load_avatar_preset(number);
  _toast->say(Tone::UNDER_WAY, format_text("👕 Preset 'Set {}' carregado e equipado!", number + 1));
}

// Only the set's number is passed on. An item that is merely tried on isn't saved, because the
// game doesn't know about it.
void AvatarShopModal::save_set() {
  _services.game.save_avatar_preset(_set);
  _services.sound.play_sfx("powerup");
  _services.sound.trigger_haptic(35);
  _toast->say(Tone::DONE, format_text("💾 Roupa atual salva no 'Set {}' com sucesso!", _set + 1));
}

// The safe margins apply to the inner part alone, so the sky also fills the strips outside them.
Part AvatarShopModal::picture() {
  return covered(
      part(
          Sky{},
          {.solid = true, .alpha = opacity()},
          part(
              SafeAreaHelper::apply_safe_margins_to_container({}, size(), safe(), 0),
              _is_ready ? room() : Part())),
      _question,
      _reveal,
      _store);
}

// Three cards in a row come first, and the fitting room gets the rest, unless that's too little.
Part AvatarShopModal::room() {
  constexpr double WIDEST = 1360, BETWEEN = 10, BESIDE_CARDS = 26, LEAST_FITTING_ROOM = 350;
  const double width = std::min<double>(WIDEST, size().x - safe().left - safe().right - 28);
  // On a screen 800 wide without insets, `width` is 772 and the cards get at most 772 - 10 - 350 =
  // 412. From 1388 on, `width` stays at 1360 and their limit is 1000, or their own width plus 26
  // if that's less.
  const double items = std::min(ItemGrid::WIDTH + BESIDE_CARDS, width - BETWEEN - LEAST_FITTING_ROOM);
  return part(
      {.least = {width, 0}, .across = CENTRE, .lay = COLUMN, .gap = 8},
      header(),
      part(
          {.share = 1, .lay = ROW, .gap = BETWEEN},
          part({.share = 1}, column(fitting_room())),
          part({.least = {items, 0}}, column(_items))));
}

Part AvatarShopModal::header() {
  return part(
      {.least = {0, 54}, .lay = ROW, .gap = 12},
      part(
          {.share = 1},  // the toast covers the title: nobody needs to read that twice
          part(TITLE, {.least = {396, 54}, .across = BEGIN}),
          part({.across = END, .down = CENTRE, .layer = 1}, _toast)),
      part({.down = CENTRE}, _balances),
      part({.down = CENTRE}, back_button({Icon::CROSS, "FECHAR"}, [this] { leave(); })));
}

// While something is tried on, a badge says so in the title's place: nothing may cover the outfit.
Part AvatarShopModal::fitting_room() {
  const Part title = is_trying() ? part(
                                       {.share = 1, .lay = ROW, .gap = 6, .pack = END},
                                       part({.down = CENTRE}, badge(GOLD, "👁️ EXPERIMENTANDO")),
                                       choice(BLUE, "↺ Restaurar", true, [this] { restore(); }))
                                 : part(FITTING_ROOM, {.least = {160, 40}, .share = 1});
  return part(
      {.lay = COLUMN, .gap = 8},
      part(
          {.least = {0, 48}, .lay = ROW, .gap = 8},
          gender_key(Gender::MALE),
          gender_key(Gender::FEMALE),
          title),
      part({.least = {0, 180}, .share = 1}, _stage),
      compared(shown(), worn()),
      worn_items(),
      sets());
}

// Which key is lit comes from the equipped outfit and not from a field here, so it needs no update
// when something else changes that outfit.
Part AvatarShopModal::gender_key(Gender gender) {
  const bool is_man = gender == Gender::MALE;
  return part(
      {.down = CENTRE},
      tip(is_man ? "Piloto Masculino" : "Piloto Feminino"),
      choice(
          is_man ? BLUE : PINK,
          Sign(is_man ? Icon::MALE : Icon::FEMALE),
          worn().gender == gender,
          [this, gender] { choose(gender); }));
}

Part AvatarShopModal::worn_items() {
  // Indexed by the slot's number, so the order must follow the slots' enum.
  constexpr const char* SIGNS[] = {"🎩 ", "👕 ", "🕶️ ", "🪽 "};
  // Shows what is worn, not what is tried on. The stars count from one: a rarity with the value 2
  // gets 1 + 2 = 3, all of them lit.
  return part({.lay = ROW, .gap = 8}, each(worn().items(), [this](AvatarItemId item) {
                return part(
                    Plate{.rim = colour_of(item->rarity), .radius = 12},
                    {.least = {58, 76}, .share = 1, .lay = COLUMN, .gap = -2, .inside = {4, 4, 4, 7}},
                    who(item->slot),
                    tip(std::string(SIGNS[size_t(item->slot)]) + item->name),
                    on_tap([this, item] { _items->open(item->slot); }),
                    part(_items->icon_of(item), {.least = 50, .share = 1}),
                    part(
                        {.across = CENTRE},
                        Stars{
                            .lit = 1 + int(item->rarity),
                            .all = 1 + int(item->rarity),
                            .colour = colour_of(item->rarity),
                            .size = 14}));
              }));
}

// Sets count from 0 in the code and from 1 on the keys: "Set 1" passes 0.
Part AvatarShopModal::sets() {
  return part(
      {.lay = ROW, .gap = 6},
      each(
          int(_services.game.profile().avatar_presets.size()),
          [this](int number) {
            // The lit key marks the set tapped last, which needn't be the outfit that's worn.
            return part(
                {.share = 1}, choice(GOLD, format_text("Set {}", number + 1), _set == number, [this, number] {
                  put_on_set(number);
                }));
          }),
      button(GREEN, "💾 Salvar", [this] { save_set(); }));
}
