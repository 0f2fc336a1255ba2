#include "features/heroes/model/fusion.h"

#include "data/base/rows.h"
#include "data/tables/heroes.h"

/// Returns the price of a fusion, or 0 if it isn't possible. `quality` is the lowest quality of the cards. With `isNamed`, the player
/// chooses the new hero, which needs at least four cards.
int64_t fusion::Fee(int32_t quality, int32_t cards, bool isNamed)
{
    const auto row = Rows<Base_fuse>().First([quality](const Base_fuse& each) { return each.quality == quality; });
    if (!row)
        return 0;
    switch (cards) {
    case 2: return isNamed ? 0 : row->two;
    case 3: return isNamed ? 0 : row->three;
    case 4: return row->four;
    case 6: return isNamed ? row->sixapo : row->sixran;
    default: return 0;
    }
}

/// Returns the quality of the new card. Six cards give a card of the next quality, fewer give one of the same quality.
int32_t fusion::QualityAfter(int32_t quality, int32_t cards) { return cards == 6 ? std::min(best, quality + 1) : quality; }

/// Returns the heroes that a fusion can result in: all of this quality except those in `without`, whose cards are used.
std::vector<Ptr<Base_pet>> fusion::Candidates(int32_t quality, const std::vector<int32_t>& without)
{
    std::vector<Ptr<Base_pet>> found;
    for (const auto& row : Rows<Base_pet>().All()) {
        if (row->isShow == 1 && row->quality == quality && !row->IsRole() && row->fuse == 1 && std::ranges::count(without, row->id) == 0)
            found.push_back(row);
    }
    return found;
}

/// Returns how many cards of the next quality can be made from all cards up to `quality`. Six cards make one.
int32_t fusion::Fusions(Pool pool, int32_t quality)
{
    if (quality >= best)
        return 0;
    int32_t made = 0;
    for (int32_t each = 1; each <= quality; ++each)
        made = (pool[each] + made) / 6;
    return made;
}
