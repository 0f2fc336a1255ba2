#include "data/player/rows.h"

#include "data/base/dbhandle.h"
#include "data/base/table.h"
#include "platform/values/lists.h"

TABLE("base_exp", Base_exp, id, lv, exp, exp2, pexp, pexp2, addAction, maxAction, addExp, cost)

const std::map<int32_t, std::string>& Base_exp::Cost() const
{
    return cost_([this] {
        std::map<int32_t, std::string> costs;
        for (std::string& each : values::Split(cost, '|'))
            costs.emplace(int32_t(costs.size()), std::move(each));
        return costs;
    });
}

TABLE("base_vip", Base_vip, id, lv, needspar, goldenTotal, buyPhyT, addRingT, resetEliteT, generalstore_times, shopTimes, guildTimes,
    raidsMaxNum, friendLimit, signNum, flowerNum, flowerNum9, skillTimes, wh_restTimes, tower_hpnum, tower_revivalnum, melting_num,
    ladder_num, team_num, wanted_num, compete_num, headoff, highLv, conNum, touch, buyHeadOff, pigClean, chestTime, skillMaxTime, crapsNum,
    manitoNum, raidsMonster, soulSP, soulMax, thumbs, goldBoxOpen, openlimit, dramaMisNum)
ROWS("base_lv_limit", Base_vip)

TABLE("base_vip_power", Base_vip_power, id, lv, info, award, award2, gift, origprice, price)

TABLE("base_cost_get", Base_cost_get, id, type, num, cost, get, getpercent)

Ptr<Base_cost_get> Base_cost_get::GetBase(int32_t type, int32_t currResetNum)
{
    return DBH().SelectFirstDB<Base_cost_get>("base_cost_get", "type=? and num<=?", "num DESC, rowid DESC", { type, currResetNum + 1 });
}

TABLE("base_plot", Base_plot, id, name)

TABLE("base_game_data", Base_game_data, id, name, keyValue, data, dataFormat, info)

TABLE("base_property_info", Base_property_info, id, key, shortName, longName, isPercent)

DESCRIBE(Base_count, count)

TABLE("base_corner", base_corner, id, name, prizes, ratio, max)

TABLE("base_farm", Base_farm, id, openLv, money)
