/*
 * Reads the table of spring levels, where the row of level n + 1 holds the experience needed to
 * leave level n.
 */
#include "features/skills/model/spring.h"

#include "data/base/dataport.h"
#include "data/heroes/spiritport.h"

SpringCost CostOfPouring(int32_t lv, int32_t exp, int32_t times)
{
    SpringCost cost;
    auto next = DataPort::reiki->GetReikiBuyLv(lv + 1);
    for (int32_t i = 0; next && i < times; ++i) {
        cost.reiki += next->CostReiki();
        cost.gold += next->CostGold();
        exp += next->addExp;
        if (exp < next->exp)
            continue;
        // The surplus carries over: at 90 of 100, a pour of 30 leaves 20.
        exp -= next->exp;
        next = DataPort::reiki->GetReikiBuyLv(next->lv + 1);
    }
    return cost;
}

Property SpringProperty(int32_t lv)
{
    Property sum;
    for (const auto& row : DataPort::reiki->listBaseReiki.All())
        if (row->lv <= lv && row->GetProperty())
            sum += *row->GetProperty();
    return sum;
}

float WayOfWater(int32_t oldLv, int32_t oldExp, int32_t lv, int32_t exp)
{
    const auto share = [](int32_t of, int32_t level) {
        const auto row = DataPort::reiki->GetReikiBuyLv(level);
        return row && row->exp > 0 ? float(of) / float(row->exp) : 0;
    };
    if (lv == oldLv)
        return share(exp - oldExp, lv + 1);
    // From level 2 with 50 of 100 to level 4 with 20 of 80: 0.5 + 1 + 0.25 = 1.75.
    return std::max(0.f, 1 - share(oldExp, oldLv + 1)) + float(lv - oldLv - 1) + share(exp, lv + 1);
}
