#include "data/dungeons/challengerecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

RECORD(User_copyactivity_famous) { KEYS(ParsedInt, id, uid, cid, num, met); }

RECORD(User_copyactivity_famous_show) { REQUIRED(ParsedInt, id, zoneid, days, nowday, cid, st, et); }

RECORD(User_rewardorder)
{
    KEYS(ParsedInt, id, uid);
    KEYS(TextForm, formation);
    KEYS(ParsedInt, resetNum);
    KEYS(TextForm, fightData, comdatData, awardData, statusData);
}

RECORD(User_copyactivity_reward) { KEYS(ParsedInt, id, uid); }

RECORD(User_copyActivity_dig)
{
    REQUIRED(Int, uid, copyID);
    REQUIRED(Text, type, status, award, fight);
    REQUIRED(Int, num, isPass, isBox, isDouble, refresh);
    REQUIRED(Long, datetime);
}

RECORD(User_relics)
{
    REQUIRED(Int, id, uid);
    REQUIRED(FullList, relics);
    REQUIRED(Int, copy);
}

Ptr<Base_copyActivity_dig> User_copyActivity_dig::baseData() const { return Rows<Base_copyActivity_dig>().Find(copyID); }

Ptr<Base_rewardorder_fight> User_copyactivity_reward::battlefight() const
{
    return baseFightList.empty() ? nullptr : baseFightList.front();
}

std::string User_copyactivity_reward::battleDataSetting() const
{
    std::vector<std::string> settings;
    for (const auto& fight : baseFightList)
        settings.push_back(fmt::format("{}|{}", fight->battleDataSetting, settings.size() + 1));
    return values::Join(settings);
}

std::string User_copyactivity_reward::indexStr() const { return values::Join(indexList); }

const json::object& User_copyactivity_reward::enemyDataJson()
{
    if (!enemyDataJson_) {
        json::object all;
        for (const auto& enemy : baseEnemyList) {
            if (!enemy->enemyData.empty())
                all[std::to_string(all.size() + 1)] = json::array { json::parse(enemy->enemyData) };
        }
        enemyDataJson_ = std::move(all);
    }
    return *enemyDataJson_;
}
