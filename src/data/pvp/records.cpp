#include "data/pvp/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/opponent.h"

RECORD(User_ladder) { KEYS(Int, rank, count, addCountPrice, addCount, buyCount, oldMaxRank); }

RECORD(User_ladder_high)
{
    REQUIRED(ParsedInt, challengesNumber, uid, lv, vip);
    REQUIRED(TextForm, name);
    REQUIRED(ParsedInt, highCount, gametimes, winReward_num, gameReward_num);
    KEYS(ParsedInt, seasonReward_num);
    REQUIRED(TextForm, winReward, battlelog, gameReward);
    REQUIRED(ParsedInt, highLv, wintimes, allWins, battleBreak);
    REQUIRED(TextForm, seasonReward);
    REQUIRED(ParsedInt, zoneid, zoneid2);
}

RECORD(User_ladder_high_rank)
{
    KEYS(ParsedInt, ranking, roleId);
    REQUIRED(ParsedInt, uid);
    REQUIRED(TextForm, name);
    REQUIRED(ParsedInt, lv);
    REQUIRED(ParsedDouble, fight);
    REQUIRED(ParsedInt, highLv);
    REQUIRED(ParsedDouble, highCount);
}

RECORD(User_matching)
{
    KEYS(Int, uid, zoneid, consVictory, history_victory);
    KEY("victoryTime", Int, victoryTimes);
    KEYS(TextForm, seasonReward, seasonWinReward);
    KEYS(Int, showScore, matchLv, battleBreak, seasonReset, seasontime, IsProtect);
    KEYS(ParsedInt, numL);
}

void User_ladder::Update(const json::object& row)
{
    Fill(row);
    if (const json::value* players = row.if_contains("players"))
        handlerLadderPlayer(*players);
}

void User_ladder::handlerLadderPlayer(const json::value& players)
{
    std::vector<Ptr<LadderPlayerChallengeVo>> list;
    for (const json::value& player : players.as_array()) {
        if (player.is_null())
            continue;
        list.push_back(New<LadderPlayerChallengeVo>());
        list.back()->SetData(player, isLowPowerPlayer(static_cast<int32_t>(&player - players.as_array().data())));
    }
    listLadderPlayerInfoVo = std::move(list);
}

bool User_ladder::isLowPowerPlayer(int32_t index) const
{
    return index == MAX_PLAYER - 1 && DataPort::user->data && DataPort::user->data->vip > 0;
}

bool User_ladder::hasEnteranceLadder()
{
    static bool entered = false; // stays set until the program ends, even if another account logs in
    return std::exchange(entered, true);
}
