/*
 * Builds the player's online game from the bottom up: each piece gets references to those built
 * before it, so all share one session, one set of settings and one log.
 */
#include "network/online_game.h"

// The order of the header's declarations decides what is built first, not this list: a member
// moved there could be used before it exists. Destruction runs backwards, so `room` goes while its
// account and game still stand.
OnlineGame::OnlineGame(const Surroundings& it)
    : settings(it.device, it.resources, it.player_files, it.has_display),
      log(it.device),
      phone(get_or_create_identity(it.player_files, it.device, it.random)),
      session(settings, it.device, phone, it.player_files),
      api(it.net, it.device, settings, session, log, phone.device_id),
      profile_link(it.schedule, settings, session, api),
      live_settings(it.schedule, it.device, it.player_files, settings, api),
      game(GlobalGame::Surroundings{
          .schedule = it.schedule,
          .player_files = it.player_files,
          .device = it.device,
          .random = it.random,
          .server = &*profile_link,
          .live_config = &*live_settings,
          .old_save_key = settings.old_save_key,
          .phone = &phone,
          .nickname = session.nickname()}),
      account(
          Account::Surroundings{it.schedule, it.device, settings, session, api, *profile_link, *game, log}),
      installation(Installation::Surroundings{
          it.schedule, it.device, it.player_files, settings, session, api, *account, *game, it.push}),
      room(RoomLink::Surroundings{it.schedule, it.device, settings, api, *account, *game, log}) {}
