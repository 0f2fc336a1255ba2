/*
 * Binds the equipment structs to their tables and turns text columns into usable values. The TABLE
 * lists name the columns; the Kept members stay out of them, because they are derived from those
 * columns when a getter first needs them. Lists of skill ids become rows, and texts such as "1/6"
 * become pairs of numbers.
 */
#include "data/equipment/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

using namespace tables;

TABLE("base_equip", Base_equip, id, name, quality, star, strength, maxlv, evo_id, career, showType, type, property, propertyUp, info,
    urlPic, isBox, compose, grade, exp, evoType, skillid, urlswf, cost, isshow, same_eid, need, sell, price)

const std::vector<Ptr<Base_skill>>& Base_equip::ListSkillID() const
{
    // Ids without a row are left out, so the list can be shorter than the text, or empty. Callers
    // must check before they take the first skill.
    return skills_([this] {
        std::vector<Ptr<Base_skill>> skills;
        for (const std::string& id : values::Split(skillid)) {
            if (const auto skill = DBH().GetBaseData<Base_skill>(id))
                skills.push_back(skill);
        }
        return skills;
    });
}

namespace {

/// Reads a text such as "3/5". Missing numbers are 0.
Base_equip::Pair PairOf(std::string_view text)
{
    const std::vector<int32_t> parts = values::Numbers(text, '/');
    return { parts.empty() ? 0 : parts[0], parts.size() < 2 ? 0 : parts[1] };
}

}

const Base_equip::Pair& Base_equip::getStarBigSort() const
{
    // The big pair comes from star, the small one from strength; "1/6" gives 1 and 6.
    return big_([this] { return PairOf(star); });
}
const Base_equip::Pair& Base_equip::getStarSmallSort() const
{
    return small_([this] { return PairOf(strength); });
}

DESCRIBE(Base_equipChip, id, eid)

const Ptr<Base_equip>& Base_equipChip::BaseEquip() const
{
    // Set eid before the first call, since the row found then is kept. An unknown eid gives null.
    return equip_([this] { return DBH().GetBaseData<Base_equip>(eid); });
}

TABLE("base_equip_evo", Base_equip_evo, type, lv, maxlv, cost)

TABLE("base_equip_exp", Base_equip_exp, lv, star, strength, exp, exp2, gold, addexp)

TABLE("base_equip_lv", Base_equip_lv, id, quality, coin, stone, coe, levelDown, levelMax, slot, grow)

TABLE("base_equip_master", Base_equip_master, id, type, career, quality, property, level, minLevel, maxLevel, prevId, phase)

const json::object& Base_equip_master::propertyData() const
{
    return data_([this] { return ObjectOf(property); });
}

TABLE("base_equip_pgrow", Base_equip_pgrow, ptype, ratio, minnum, maxnum, grow)

TABLE("base_equip_refine", Base_equip_refine, id, quality, rank, exp, exp2, coe, prob, coin)

TABLE("base_equip_suit", Base_equip_suit, id, name, eids, property, needMoney, moneyType, isShowSpar)
