#include "social/online_player.h"

OnlinePlayer::OnlinePlayer(
    Schedule& schedule,
    Files& player_files,
    const Files& resources,
    Device& device,
    Random& random,
    Net& net,
    bool has_display,
    const PushPlugin* push)
    : settings(device, resources, player_files, has_display),
      log(device),
      phone(get_or_create_identity(player_files, device, random)),
      session(settings, device, phone, player_files),
      api(net, device, settings, session, log, phone.device_id),
      profile_link(schedule, settings, session, api),
      live_settings(schedule, device, player_files, settings, api),
      game(GlobalGame::Surroundings{
          .schedule = schedule,
          .player_files = player_files,
          .device = device,
          .random = random,
          .server = &*profile_link,
          .live_config = &*live_settings,
          .old_save_key = settings.old_save_key,
          .phone = &phone,
          .nickname = session.nickname()}),
      account(Account::Surroundings{schedule, device, settings, session, api, *profile_link, *game, log}),
      installation(Installation::Surroundings{
          schedule, device, player_files, settings, session, api, *account, *game, push}),
      room(RoomLink::Surroundings{schedule, device, settings, api, *account, *game, log}),
      social(Social::Surroundings{schedule, device, player_files, api, *room, *game}) {}
