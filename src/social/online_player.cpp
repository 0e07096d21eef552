/*
 * Builds the online game first, because Social is given the api, room and game that this base
 * holds.
 */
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
    : OnlineGame({schedule, player_files, resources, device, random, net, has_display, push}),
      social(Social::Surroundings{schedule, device, player_files, api, *room, *game}) {}
