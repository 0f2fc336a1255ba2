#pragma once

#include <cstdint>

namespace RedMessage {

/// The entries of `User::reds`, a list of news that the server keeps.
enum class RedType : int32_t {
    Mail,
    Ladder,
    WeekSign,
    MonthSign,
    Bank,
    MaidLog,
    FriendApply,
    FriendAction,
    FriendActionApply,
    Flower1,
    Flower99,
    Charge,
    Consumption,
    GuildJoine,
    GuildSign,
    GuildSignBox,
    GuildApply,
    GuildScience,
    GuildBoss,
    GuildGuess,
    GuildWorship,
    ActionGift,
    Plan,
    ActionGet,
    SevenAct,
    WorldBossInvite,
    WorldBossAccept,
    GuildFight
};

}
