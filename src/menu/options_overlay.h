#pragma once

#include "menu/delete_account_modal.h"
#include "menu/legal_document.h"

// Sound, phone and account, over the whole menu. It keeps no settings: each change holds at once.
class OptionsOverlay : public Modal {
 public:
  explicit OptionsOverlay(const OnlineServices&);

  static std::vector<std::string> pictures();

  Signal<> wants_lesson, wants_account;
  Signal<std::string> deleted;  // his account, in words for him

 private:
  void set_music(double percent), set_effects(double percent);
  void mute_or_restore();
  void play_map_music();
  void turn_haptics();
  void delete_account();

  Part picture() override;
  Part header(), sound_column(), account_column();
  Part lesson_key(), holder(), system_keys();

  const OnlineServices _services;
  double _music, _effects;  // 0 to 1, where the fingers have left them
  Maybe<LegalDocument> _legal_document;
  Maybe<DeleteAccountModal> _deletion;
};
