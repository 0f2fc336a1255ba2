#include "data/dungeons/challengerows.h"

#include "core/above/notices.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/base/derive.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/base/table.h"
#include "data/fights/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using namespace tables;

TABLE("base_exercise", Base_exercise, id, name, sort, week, starttime, endtime, info, info2, show, url, jump, sign_red)

namespace {

/// Returns the date and time by the server's clock.
DateTime Now() { return Func::GetTime(Singleton::Instance()->curServerTime()); }

}

const std::vector<Ptr<Base_exercise>>& Base_exercise::baseList() { return Rows<Base_exercise, "sort">().All(); }

bool Base_exercise::isOpen(bool isTip) const
{
    const auto& rules = OpenFunc::baseList();
    const auto rule = std::ranges::find_if(rules, [&](const auto& each) { return !jump.empty() && each->viewName == jump; });
    if (rule != rules.end() && (*rule)->beforState == 2 && !OpenFunc::IsOpen((*rule)->typeID)) { // 2: greyed until it is unlocked
        if ((*rule)->openType != Base_openFunc::ByLevel)
            return DataPort::user->IsMissionOpenFun((*rule)->openType, (*rule)->mid, isTip);
        if (isTip)
            above::notices->Say(M::Language::DebugGet(67, { int64_t((*rule)->lv) })); // "Opens at level {0}."
        return false;
    }
    const bool isNow = !jump.empty() && isOpenTime() && isOpenWeek();
    if (isTip && !isNow)
        above::notices->Say(M::Language::DebugGet(397, { info })); // `info` contains the opening hours
    return isNow;
}

bool Base_exercise::isOpenTime() const
{
    if (show != 1)
        return false;
    // The columns contain times such as "13.30". The current time is converted in the same way, so that equal times give equal floats.
    const DateTime time = Now();
    const float now = values::ParseFloat(fmt::format("{}.{:02}", time.hour, time.minute));
    const std::vector<float> starts = Decimals(starttime), ends = Decimals(endtime);
    bool isOpen = false;
    for (size_t i = 0; i < starts.size(); ++i) {
        const float start = starts[i], end = ends.at(i);
        // equal times mean the whole day, and an earlier end is on the next day
        isOpen |= start == end || (start < end ? start <= now && now <= end : now >= start || now <= end);
    }
    return isOpen;
}

bool Base_exercise::isOpenWeek() const { return show == 1 && week.find(std::to_string(weekDay(Now().DayOfWeek()))) != week.npos; }

TABLE("base_experience_dig", Base_experience_dig, id, name, need, open_lv, gem_num, monster_num, boss_num, gem_award, monster_award,
    boss_award, shovel, dig_cost, monster_cost, boss_cost, info, outAward)

TABLE("base_chest", Base_chest, id, name, appear, small, middle, monster, integral, saward, maward, monsterAward, fight)

TABLE("base_chest_per", Base_chest_per, id, time)

TABLE("base_flourish", Base_flourish, id, name, conditionInfo, battleData, enemyData, passTime, needAction, awards, settlement, eid)

const Ptr<Base_enemy>& Base_flourish::enemy() const
{
    return enemy_([this] { return getEnemyBuyID(values::ParseInt(eid)); });
}
Ptr<Base_enemy> Base_flourish::getEnemyBuyID(int32_t id) { return DBH().GetBaseData<Base_enemy>(id); }

TABLE("base_flourish_fight", Base_flourish_fight, id, lv, fight, battleLv, battleDataSetting, up)

TABLE("base_flourish_mask", Base_flourish_mask, id, name, type, weight, property, cost)

const Property& Base_flourish_mask::GetProp() const
{
    return property_([this] { return Property::Read(property); });
}
int32_t Base_flourish_mask::money() const { return values::ParseInt(values::Split(cost, ':').at(1)); }

TABLE("base_rewardorder", Base_rewardorder, type, val, info)

TABLE("base_rewardorder_enemy", Base_rewardorder_enemy, id, type, eid, quality, num, award, awardRange, rate, enemyData)

json::array Base_rewardorder_enemy::enemyDataJson() const
{
    return enemyData.empty() ? json::array() : json::array { json::parse(enemyData) };
}
std::string Base_rewardorder_enemy::enemyDataJsonStr() const
{
    return enemyData.empty() ? std::string() : json::serialize(enemyDataJson());
}

TABLE("base_rewardorder_fight", Base_rewardorder_fight, id, lv, quality, fight, name, conditionInfo, fightFloat, battleLv,
    battleDataSetting, battleData, passTime)

std::string Base_rewardorder_fight::RandomBattleData() const
{
    const std::vector<std::string> all = values::Split(battleData);
    return all.empty() ? std::string() : all[TheWorld().random.Below(all.size())];
}

TABLE("base_tower", Base_tower, id, name, price, pro)

TABLE("base_tower_ranking", Base_towerRanking, id, minRank, maxRank, box, award, show, boxPic)

TABLE("base_teamboss", Base_teamboss, id, bossid, type, name, openlv, fightAdvice, awardShow, award1, award2, award3, award4, extra_award2,
    extra_award3, extra_award4, mvp_award, info, urlPic, scene, buffs, passTime, dropMode, holdDown, num, battleData, battleLv, enemyData,
    battleDataSetting, killTip, rankType, rankTip)

TABLE("base_teamboss_robot", Base_teamboss_robot, id, name, openlv, award, num, info, scene, urlindex)

RECORD(Base_worldboss)
{
    REQUIRED(ParsedInt, id, type);
    REQUIRED(TextForm, name);
    KEYS(TextForm, conditionInfo);
    REQUIRED(TextForm, award, award2, awardShow);
    KEYS(ParsedInt, passTime);
    REQUIRED(ParsedInt, times, invite);
    REQUIRED(TextForm, battleData, buffs, info);
    KEYS(TextForm, pet);
}

RECORD(Base_worldboss_award)
{
    REQUIRED(ParsedInt, id, start, end);
    REQUIRED(TextForm, award);
    REQUIRED(ParsedInt, type);
}
ROWS("base_worldboss_award", Base_worldboss_award)
