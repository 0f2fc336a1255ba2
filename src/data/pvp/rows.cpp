#include "data/pvp/rows.h"

#include "data/base/table.h"
#include "platform/values/members.h"

TABLE("base_ladder", Base_ladder, id, passTime)

TABLE("base_ladder_awards", Base_ladder_awards, limitUp, limitDown, pk, count, day)

TABLE("base_ladder_high", Base_ladder_high, level, messagetime, title, CRange, WinRewardTerm, WinReward, GameRewardTerm, GameReward,
    SeasonReward, battleData, ScenePic, WinRewardPic, GameRewardPic)

TABLE("base_ladder_high_add", Base_ladder_high_add, id, fightTime, MaxChallengesNumber, BubbleTxt, SeasonReset, GameResetTime,
    SeasonResetTime, SeasonRewardTerm)

void Base_ladder_high_add::SetData(const json::object& reply)
{
    values::Read(reply, "MaxChallengesNumber", MaxChallengesNumber);
    values::Read(reply, "SeasonReset", SeasonReset);
    values::Read(reply, "SeasonRewardTerm", SeasonRewardTerm);
    values::Read(reply, "BubbleTxt", BubbleTxt);
}

TABLE("base_matching", Base_matching, LvName, Lv, showCount, winReward, lossReward, IsProtect, winGetCount, lossCutCount, winTimesReward,
    seasonReward, realCount, lvId, iconURL)

TABLE("base_matching_add", Base_matching_add, winCount, fightTime, seasonReset, seasonResetTime)

TABLE("base_matching_consvitory", Base_matching_consVitory, cons, addCount)

TABLE("base_pk_match_exp", Base_pk_match_exp, lv, exp, pic)

TABLE("Base_compete_room", Base_compete_room, id, type, name, scene, preview_img, map_img, sort, price, open_lv, conditions, expTeam,
    expHero, gold)

TABLE("base_newrank_award", Base_newrank_award, id, type, index, awards)
