#include "data/gems-items/rows.h"

#include "data/base/derive.h"
#include "data/base/keys.h"
#include "data/base/table.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using namespace tables;

TABLE("base_item", Base_item, id, career, name, type, quality, property, maxInBag, info, source, price, urlPic, reviveCost, use)

const json::object& Base_item::propertyData() const
{
    return data_([this] { return ObjectOf(property); });
}

TABLE("base_gem", Base_gem, id, name, quality, property, type, prevStoneID, nextStoneID, lv, info, urlPic, price)

const json::object& Base_gem::PropertyData() const
{
    return data_([this] { return ObjectOf(property); });
}

TABLE("base_gem_change", Base_gem_change, lv, award, cost)

TABLE("base_gem_compose", Base_gem_compose, type, gpoint, glv, composable)

const std::map<int32_t, Base_gem_compose::Step>& Base_gem_compose::GemComposeData() const
{
    return steps_([this] {
        std::map<int32_t, Step> steps;
        for (const std::string& entry : values::Split(gpoint)) {
            const std::vector<int32_t> parts = values::Numbers(entry, ':');
            if (!steps.try_emplace(parts.at(0), Step { parts[0], parts.at(1) }).second)
                throw std::invalid_argument(fmt::format("{} points come twice in '{}'", parts[0], gpoint));
        }
        return steps;
    });
}

TABLE("base_gem_punching", Base_gem_punching, id, pos, quality, rate, cost)

TABLE("base_rune", Base_rune, id, name, quality, lv, type, property, info, urlPic, isBox, compose, reviveCost, awardExp, price)

TABLE("base_rune_grade", Base_runeUpgrade, id, name, quality, grow, heroType, gradeRune, runeNum)

const std::vector<int32_t>& Base_runeUpgrade::runeIdList() const
{
    return ids_([this] {
        std::vector<int32_t> ids;
        for (const std::string& rune : values::Split(gradeRune))
            ids.push_back(values::ParseInt(values::Split(rune, '_').at(1)));
        return ids;
    });
}

const std::vector<int32_t>& Base_runeUpgrade::runeNumList() const
{
    return nums_([this] { return values::Numbers(runeNum); });
}

RECORD(Base_composite)
{
    REQUIRED(Int, id, type, need_q);
    REQUIRED(Text, generate_q);
    REQUIRED(Int, need_gold);
    REQUIRED(Text, need_item);
    REQUIRED(Int, materialNum, rate);
    REQUIRED(Text, randprize);
}
ROWS("base_composite", Base_composite)

std::vector<std::string> Base_composite::generate_q_List() const { return values::Split(generate_q); }

TABLE("base_relics", Base_relics, id, name, relicsId, property, copy, info, urlPic)
