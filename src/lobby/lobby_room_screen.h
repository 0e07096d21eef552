#pragma once

#include "kit/modals.h"
#include "lobby/battle_items_modal.h"
#include "lobby/map_view.h"
#include "lobby/mobile_picker.h"
#include "lobby/seat_card.h"
#include "shop/avatar_shop_modal.h"
#include "social/bot_chatter.h"
#include "social/moderation_dialog.h"
#include "social/tactical_chat_panel.h"

// The last minute before a battle: both teams face to face, the map between them, and all that one can still
// change. It only shows the room and hands on what is pressed.
class LobbyRoomScreen : public Opener {
 public:
  LobbyRoomScreen(const ShopServices&, MapLoader&);

  // What it shows at once. The others come as they're ready.
  static std::vector<std::string> pictures(const GlobalGame&, MapLoader&);
  static std::vector<PilotAvatarComposer::Seat> pilots(const GlobalGame&);

 private:
  void hear_command(const std::string&);
  void choose_mobile(MobilePicker::Purpose);
  void change_map();

  void entered() override;
  Part picture() override;
  Part screen();
  Part header();
  Part team(Team) const;
  Part centre();
  Part map(), bonuses() const, keys(), start_key();

  const ShopServices _services;
  Own<LobbyRoom> _room;
  std::vector<Own<SeatCard>> _cards;  // by Seat
  Own<MapView> _map;
  Own<TacticalChatPanel> _chat;
  Own<BotChatter> _chatter;
  Maybe<MobilePicker> _picker;
  Maybe<BattleItemsModal> _items;
  Maybe<ModerationDialog> _moderation;
  Maybe<AvatarShopModal> _shop;
};
