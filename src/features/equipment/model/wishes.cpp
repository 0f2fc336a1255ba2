#include "features/equipment/model/wishes.h"

#include "data/base/rows.h"
#include "data/equipment/artifactrecords.h"
#include "data/equipment/artifactrows.h"
#include "data/texts/language.h"

float WishFactor(int32_t artifact, int32_t grade, int32_t points, int32_t soulLevel)
{
    const auto row = Rows<Base_artifact>().Find(artifact);
    if (!row)
        return 1;
    // Two numbers of active points, and by how many percent each of them raises the awards.
    const auto [few, fewPercent, many, manyPercent] = row->ListAward();
    const int32_t percent = (grade - 1) * manyPercent + (points >= many ? manyPercent : points >= few ? fewPercent : 0);
    const auto& souls = Rows<Base_artifact_soul>().All();
    const auto soul = std::ranges::find_if(souls, [&](const auto& each) { return each->aid == artifact && each->lv == soulLevel; });
    return (1 + static_cast<float>(percent) / 100) * (soul == souls.end() ? 1 : (*soul)->sp);
}

float WishFactor(const User_artifact& artifact)
{
    // `spec` contains "2" for each active point.
    return WishFactor(artifact.aid, artifact.lv, static_cast<int32_t>(std::ranges::count(artifact.spec, "2")), artifact.slv);
}

std::string WishBonusText(const User_artifact& artifact)
{
    const int64_t percent = std::lround(100 * (WishFactor(artifact) - 1));
    return percent > 0 ? M::Language::DebugGet("equipment/wishbonus", { percent }) : M::Language::DebugGet("equipment/wishpoints");
}
