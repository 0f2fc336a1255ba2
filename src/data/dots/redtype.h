#pragma once

#include <cstdint>

namespace RedMessage {

/// The entries of `User::reds`, the server's list of red dots.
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

/// The types of news that the server announces with messages of their own.
enum class RedNodeType : int32_t {
    Mail = 1,
    Social = 2,
    Chat = 4,
    NewAct = 5,
    NewAct_Sign = 6,
    NewAct_Rank = 7,
    NewAct_Bank = 8,
    Plan = 9,
    Guild = 11,
    Guid_Info = 12,
    Guild_Info_Sign = 13,
    Guild_Info_Box = 14,
    Guild_Act = 15,
    Guild_Act_Enemy = 17,
    Strength = 40,
    Strength_Ladder = 41,
    Guild_Info_Duty = 44
};

}
