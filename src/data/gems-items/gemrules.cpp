#include "data/gems-items/gemrules.h"

#include "data/base/search.h"

Ptr<Base_gem> gemrules::NextOf(const Rows& rows, int32_t gid)
{
    return First(rows, [gid](const Base_gem& row) { return row.prevStoneID == gid; });
}

Ptr<Base_gem> gemrules::FindGem(const Rows& rows, int32_t type, int32_t lv)
{
    return First(rows, [=](const Base_gem& row) { return row.type == type && row.lv == lv; });
}

Ptr<Base_gem_compose> gemrules::KindOf(const Kinds& kinds, int32_t type)
{
    return First(kinds, [type](const Base_gem_compose& kind) { return kind.type == type; });
}

gemrules::Fusion gemrules::Fuse(const Rows& rows, const Kinds& kinds, const Base_gem& first, const Base_gem& second)
{
    const auto one = KindOf(kinds, first.type), other = KindOf(kinds, second.type);
    if (!one || !other || one->composable != 1 || other->composable != 1 || first.lv != second.lv || first.id == second.id)
        return {};
    const auto partner = one->GemComposeData().find(second.type);
    if (partner == one->GemComposeData().end())
        return {};
    const int32_t type = one->glv == other->glv ? partner->second.get : one->glv < other->glv ? first.type : second.type;
    return { FindGem(rows, type, first.lv + 1), first.lv };
}
