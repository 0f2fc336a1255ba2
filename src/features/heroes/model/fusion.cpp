/*
 * Reads prices and possible results of fusions from the game's tables, and counts how far a stock
 * of cards goes when results are fused again.
 */
#include "features/heroes/model/fusion.h"

#include "data/base/rows.h"
#include "data/heroes/rows.h"

int64_t fusion::Fee(int32_t quality, int32_t cards, bool isNamed)
{
    const auto row = Rows<Base_fuse>().First([quality](const Base_fuse& each) { return each.quality == quality; });
    if (!row)
        return 0;
    // Five cards have no price, so they can't be fused.
    switch (cards) {
    case 2: return isNamed ? 0 : row->two;
    case 3: return isNamed ? 0 : row->three;
    case 4: return row->four;
    case 6: return isNamed ? row->sixapo : row->sixran;
    default: return 0;
    }
}

int32_t fusion::QualityAfter(int32_t quality, int32_t cards) { return cards == 6 ? std::min(best, quality + 1) : quality; }

std::vector<Ptr<Base_pet>> fusion::Candidates(int32_t quality, const std::vector<int32_t>& without)
{
    std::vector<Ptr<Base_pet>> found;
    for (const auto& row : Rows<Base_pet>().All()) {
        if (row->isShow == 1 && row->quality == quality && !row->IsRole() && row->fuse == 1 && std::ranges::count(without, row->id) == 0)
            found.push_back(row);
    }
    return found;
}

int32_t fusion::Fusions(Pool pool, int32_t quality)
{
    if (quality >= best)
        return 0;
    int32_t made = 0;
    // With 13 cards of quality 1 and 4 of quality 2, the first round makes 2 and the second (4 +
    // 2) / 6 = 1. Remainders are lost to the next round.
    for (int32_t each = 1; each <= quality; ++each)
        made = (pool[each] + made) / 6;
    return made;
}
