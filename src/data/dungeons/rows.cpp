/*
 * Binds the dungeon tables to their row types and computes what the columns only hold as packed
 * text: star missions, prices and tips. A `starMission` text is cut at '#' into conditions, and
 * each condition at ':' into the id of its mission and its values. The id leads to a
 * Base_copy_mission row, whose text is then filled with these values, with names in place of
 * enemy, equipment and skill ids. Fights and hints are looked up by id in other tables when they
 * are asked for.
 */
#include "data/dungeons/rows.h"

#include "data/base/derive.h"
#include "data/base/keys.h"
#include "data/base/table.h"
#include "data/fights/rows.h"
#include "platform/values/convert.h"
#include "platform/values/format.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

using namespace tables;

Ptr<Base_fight> tables::FightOf(int32_t id) { return DBH().GetBaseData<Base_fight>(id); }

TABLE("base_copy", Base_copy, id, name, chapterName, conditionInfo, type, part, pass, nextPass, isBoss, cityID, openLv, fightAdvice,
    fightID, starMission, needAction, expTeam, expHero, gold, goldextra, num, awardShow, scene, battleData, battleLv, enemyData, frontData,
    battleDataSetting, warnTip, newEnemysTip, BGM, passTime, dropMode, info, eid, ename, fightEndTips, btnStatus, frenzy, story)

TABLE("base_copy_mission", Base_copy_mission, id, info)

namespace {

/// Returns the text to show for a value: for "enemy_1001" the enemy's name. If the table has no such row, the value itself is shown.
std::string ShownValue(const std::string& value)
{
    // Takes the part behind the underscore as the id: "enemy_1001" asks `base_enemy` for the row
    // 1001. The position of `name` is searched in the answer's columns because its rows hold
    // values by position only.
    const auto named = [&](std::string_view table) {
        const sql::Answer row = DBH().SelectDB(table, "id=?", {}, { values::Entry(value, 1, '_') });
        const auto name = std::ranges::find(row.columns, "name") - row.columns.begin();
        return row.rows.empty() ? value : values::TextForm(row.rows[0].at(name));
    };
    // The word may stand anywhere in the value, and the first match in this order decides the
    // table. A plain value such as "20" matches none and is returned unchanged.
    for (const auto& [word, table] : { std::pair("enemy_", "base_enemy"), { "equip_", "base_equip" }, { "skill_", "base_skill" } }) {
        if (value.find(word) != value.npos)
            return named(table);
    }
    return value;
}

}

std::string Base_copy_mission::GetInfo(std::string_view extra) const
{
    // "3:enemy_1001,20" splits into "3" and "enemy_1001,20". A mission without values, such as
    // "1", has one part and gets the text as it stands. More than two parts give an empty text.
    const std::vector<std::string> parts = values::Split(extra, ':');
    if (parts.size() != 2)
        return parts.size() == 1 ? info : std::string();
    std::vector<std::string> shown = values::Split(parts[1]);
    // Replaces each value in place, so the order in which the text expects them is kept: for
    // "enemy_1001,20" the enemy's name comes first, then "20".
    std::ranges::transform(shown, shown.begin(), ShownValue);
    return values::Format(info, std::vector<values::Argument>(shown.begin(), shown.end()));
}

CopyMission_Vo::CopyMission_Vo(std::string_view text)
{
    // `::values` is the namespace; `values` alone is the member, which is filled below.
    const std::vector<std::string> parts = ::values::Split(text, ':');
    baseVo = DBH().GetBaseData<Base_copy_mission>(parts.at(0));
    if (parts.size() > 1)
        values = ::values::Split(parts[1]);
    // GetInfo gets the whole text, id included, because it does its own split at ':'. If the table
    // has no such mission, `info` stays empty, but `values` is filled nevertheless.
    if (baseVo)
        info = baseVo->GetInfo(text);
}

std::vector<Ptr<CopyMission_Vo>> CopyMission_Vo::ListOf(std::string_view starMission)
{
    std::vector<Ptr<CopyMission_Vo>> missions;
    // "1#3:enemy_1001,20" gives two missions in this order: mission 1 without values, and mission
    // 3 with "enemy_1001" and "20".
    for (const std::string& each : ::values::Split(starMission, '#'))
        missions.push_back(New<CopyMission_Vo>(each));
    return missions;
}

TABLE("base_copyActivity", Base_copyActivity, id, name, chapterName, conditionInfo, type, part, pass, nextPass, isBoss, cityID, openLv,
    fightAdvice, fightID, starMission, needAction, expTeam, expHero, gold, num, awardShow, scene, info, param, story)

TABLE("base_copy_failurehints", Base_copy_failurehints, id, conn)

TABLE("base_area_starBox", Base_area_starBox, id, chapter, copyType, star, prizes)

TABLE("base_copyActivityDig", Base_copyActivity_dig, id, name, conditionInfo, openLv, fightAdvice, fightID, fightBossID, needAction,
    expTeam, expHero, gold, awardShow, award, award_Boss, award_Gem, award_Box, scene, info, param, costDig, costRefresh, costChange)

const Ptr<Base_fight>& Base_copyActivity_dig::fData() const
{
    // Works like StageRow::fData(), but is written out here because this type isn't a StageRow and
    // has a second fight, for the boss.
    return fight_([this] { return FightOf(fightID); });
}
const Ptr<Base_fight>& Base_copyActivity_dig::fBossData() const
{
    return boss_([this] { return FightOf(fightBossID); });
}

TABLE("base_copyActivity_tower", Base_copyActivityTower, id, name, conditionInfo, part, layer, isBoss, bossName, fightAdvice, first_award,
    awardShow, box, award, intervalAward, battleData, passTime, battleLv, enemyData, battleDataSetting, fightID, openRide, openLv, sweep,
    halfway, settlement, scene)

TABLE("base_copyactivity_campaign", Base_copyactivity_campaign, id, name, conditionInfo, chapter, pass, type, nextPass, isBoss, openLv,
    fightAdvice, fightID, starMission, passTime, need, action, num, awardShow, settlement, halfway, goldNum, goldDrop, scene, battleData,
    battleLv, battleDataSetting, warnTip, newEnemysTip, BGM, dropMode, info, eid, story)

TABLE("base_copyactivity_famous", Base_copyactivity_famous, id, pid, type, cost, num, awardshow, settlement, isshow, battleData)

RECORD(Base_copyactivity_num)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, type);
    KEYS(ParsedInt, num, buynum);
    KEYS(Text, cost, info);
}

namespace {

/// Returns currency and amount for the next purchase after `num` of them, from a text such as "spar:10,spar:20" with one price for each
/// purchase.
std::vector<std::string> PriceOf(std::string_view cost, int32_t num)
{
    const std::vector<std::string> prices = values::Split(cost);
    // With "spar:10,spar:20", `num` 0 gives "spar" and "10", and 1 or more gives "spar" and "20".
    // A negative `num` turns into a huge size_t and also ends at the last price. at() throws if
    // the list of prices is empty.
    return values::Split(prices.at(std::min<size_t>(num, prices.size() - 1)), ':');
}

}

std::string Base_copyactivity_num::moneyType(int32_t num) const { return PriceOf(cost, num).at(0); }
// The amount is the part behind ':', so each price needs both parts; at() throws for one without
// an amount. Ask moneyType() with the same `num`, as the currency may change from one price to the
// next.
int32_t Base_copyactivity_num::moneyNum(int32_t num) const { return values::ParseInt(PriceOf(cost, num).at(1)); }

TABLE("base_copyactivity_outcast", Base_copyactivity_outcast, id, name, chapterName, conditionInfo, chapter, stage, pid, pass, nextPass,
    isBoss, cityID, openLv, fightAdvice, fightID, starMission, needAction, expTeam, expHero, gold, goldextra, num, awardShow, btnStatus,
    scene, battleData, battleLv, battleDataSetting, warnTip, newEnemysTip, BGM, passTime, dropMode, eid, infostage, info, fightEndTips)

std::vector<std::string> Base_copyactivity_outcast::FightEndTipList() const
{
    // `fightEndTips` holds the ids of rows in `base_copy_failurehints`; the list takes their texts
    // in the order in which RowsOf returns the rows. Callers get a copy, unlike with
    // listStarMission().
    return tips_([this] {
        std::vector<std::string> tips;
        for (const auto& hint : RowsOf<Base_copy_failurehints>(values::Numbers(fightEndTips)))
            tips.push_back(hint->conn);
        return tips;
    });
}

TABLE("base_copyactivity_outcast_box", Base_copyactivity_outcast_box, id, chapter, stage, star, prize)
