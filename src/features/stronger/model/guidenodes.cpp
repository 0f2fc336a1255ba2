#include "features/stronger/model/guidenodes.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/stronger/port.h"
#include "data/unlocks/openfunc.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"

#include <cmath>

GuideNodes GuideNodes::Open()
{
    Rows rows;
    for (const auto& row : ::Rows<Base_guide_node>().All()) {
        if (row->isShow == 1 && (row->orderNum == Progress || OpenFunc::IsOpen(row->openid)))
            rows.push_back(row);
    }
    return GuideNodes(std::move(rows));
}

/// Returns the rows of a type below the row whose `orderNum` is `parent`. Areas have no parent.
GuideNodes::Rows GuideNodes::Of(Type type, int32_t parent) const
{
    Rows found;
    std::ranges::copy_if(
        rows_, std::back_inserter(found), [&](const auto& row) { return row->type == type && (type == Area || row->parent == parent); });
    return found;
}

GuideNodes::Rows GuideNodes::PartsOf(const Base_guide_node& area) const
{
    Rows parts = Of(Part, area.orderNum);
    std::ranges::stable_sort(parts, {}, [](const auto& part) { return part->sort; });
    return parts;
}

GuideNodes::Rows GuideNodes::AdviceOf(const Base_guide_node& node) const
{
    Rows advice = Of(Advice, node.orderNum);
    if (node.orderNum == Progress)
        std::ranges::stable_sort(advice, {}, [](const auto& row) { return GuideRatio(*row); });
    return advice;
}

std::string GuideAspect(const Base_guide_node& row) { return values::Text(json::parse(row.param).at("key")); }

float GuideRatio(const Base_guide_node& row)
{
    const std::string aspect = GuideAspect(row);
    const float recommended = DataPort::guideStrengthen->GetRecommendGradePower(aspect);
    const float power = DataPort::guideStrengthen->GetPower(aspect);
    if (recommended <= 0)
        return power > 0 ? std::numeric_limits<float>::infinity() : 0;
    const float ratio = power / recommended;
    return std::isnan(ratio) ? 0 : values::ParseFloat(values::Fixed(ratio, 2)); // Without heroes, their average is not a number.
}
