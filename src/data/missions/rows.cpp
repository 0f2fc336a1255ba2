#include "data/missions/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"

using namespace tables;

TABLE("base_mission", Base_mission, id, name, isMain, type, pre_mission, open_mission, lv, c_id, c_num, property, isturnnpc, jump, open,
    npc, talk, talkM, talkA, npcEnd, talkEnd, talkEndM, talkEndA, info, award_gold, award_exp, award, isShow, plot1, plot2, plot3)

const json::object& Base_mission::idictProperty() const
{
    return data_([this] { return ObjectOf(property); });
}

int32_t Base_mission::C_Num() const { return values::IntIn(idictProperty(), "num", c_num); }

int32_t Base_mission::getInfo() const
{
    const char* key = c_id == ReachLevel ? "lv" : c_id == ReachRank ? "pk" : nullptr;
    const json::value* number = key ? idictProperty().if_contains(key) : nullptr;
    return number ? values::ParsedInt(*number) : C_Num();
}

TABLE("base_mission_daily", Base_mission_daily, id, sort, name, c_id, lv, num, jump, award, isShow, info)

TABLE("base_mission_drama", Base_mission_drama, id, name, type, premis, openmis, minlv, maxlv, claim, mtype, num, property, jump, npc, talk,
    talkM, talkA, npcEnd, talkEnd, talkEndM, talkEndA, info, award, subaward, ratio, isShow)

TABLE("base_mission_lively", Base_mission_lively, id, sort, lively, award)

TABLE("base_achieve", Base_achieve, id, lv, type, name, prizes, goal, url_pic)

std::string Base_achieve::nameRep() const { return Replaced(name, "#", std::to_string(goal)); }

TABLE("base_npc", Base_npc, id, name, scene, nid, talkBtnName, talkInfo, viewName, openType, openNeed, isshow, sound)

TABLE("base_newbie", Base_newbie, id, step, stepForLogin, api, reJson, parms)

TABLE("base_getway", Base_getway, id, name, type, viewname, data)

const json::object& Base_getway::Data() const
{
    return data_([this] { return ObjectOf(data); });
}

std::string Base_getway::GetData() const { return values::TextIn(Data(), "data"); }

TABLE("base_guide_grade", Base_guide_grade, lv, strengthen, roleStarUpgrade, equipStrengthen, equipRefine, roleSkill, heroLevelUpgrade,
    heroRune, heroStarUpgrade, heroSkill, heroGod, roleGem, heroGem, ride, maid)

TABLE("base_guide_node", Base_guide_node, id, name, orderNum, index, type, sort, parent, info, icon, openid, param, wayTo, isShow)

TABLE("base_entrance", Base_entrance, id, name, sys, icon, word, lvOpen, isTip, lvAppear, typeAppear, mainUI, isLead, leadSort, leadInfo,
    is_activity_sum)
