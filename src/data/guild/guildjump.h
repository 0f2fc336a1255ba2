#pragma once

#include "platform/any.h"
#include "platform/data.h"

#include <string>

/// An invitation to a room of the guild war.
struct GuildFightInvite_VO {
    explicit GuildFightInvite_VO(const json::object& invitation);

    int32_t uid = 0, city = 0, invite_uid = 0;
    std::string name, room_id;
};

/// The tabs of the guild's home, the screen "GuildMember". The screen's argument may be one of them.
struct GuildTab {
    enum Tab : int32_t { Information, Members, Activities, Additions, Applications };
};

/// The argument that opens the map of the guild war together with a screen inside it: that screen's name and argument.
struct GuildFightJumpVO {
    std::string viewName;
    Any data;
};

/// The argument that opens the guild's home together with another screen: that screen's name and argument.
struct GuildJumpVo {
    std::string viewName;
    Any data;
};

/// The page that the screen of the guild's fields of research ("sciences") shows first.
enum class GuildScienceOpenType : int32_t { Guild, Personal };

/// The current guild boss and the prizes for it, as configured by the server.
class GuildBossPrizeData {
public:
    void SetData(const json::value& config);

    int32_t id = 0, fid = 0, count = 0;
    std::string award, cost, info;
};

/// The latest rankings of damage to the guild bosses. Places are texts, because the server may send a word instead of a number.
struct GuildBossRanks {
    std::string memberRank, guildRank, guildHurt;
};
