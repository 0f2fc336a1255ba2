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

/// The tabs of the guild's home, "GuildMember". Whoever opens it may name one.
struct GuildTab {
    enum Tab : int32_t { Information, Members, Activities, Additions, Applications };
};

/// An argument for the map of the guild war: a screen to open inside it, and that screen's own argument.
struct GuildFightJumpVO {
    std::string viewName;
    Any data;
};

/// The same for the guild's home.
struct GuildJumpVo {
    std::string viewName;
    Any data;
};

/// The page with which the guild's sciences open.
enum class GuildScienceOpenType : int32_t { Guild, Personal };

/// The configuration of the guild boss's prizes.
class GuildBossPrizeData {
public:
    void SetData(const json::value& config);

    int32_t id = 0, fid = 0, count = 0;
    std::string award, cost, info;
};

/// What the server last told about the rankings of damage to the guild bosses. Places are texts, since one may be a word.
struct GuildBossRanks {
    std::string memberRank, guildRank, guildHurt;
};
