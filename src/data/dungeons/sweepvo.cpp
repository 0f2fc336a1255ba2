#include "data/dungeons/sweepvo.h"

#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"

RaidsV2VO::RaidsV2VO(Type openType, const Any& record, std::string awardNeed)
    : openType(openType)
    , awardNeed(std::move(awardNeed))
{
    const auto take = [&](const auto& row) {
        cid = row->id;
        name = row->name;
        exp = int32_t(row->expTeam);
        gold = row->gold;
        award = row->awardShow;
    };
    if (const auto stage = record.Record<User_copy>())
        take(stage->baseData());
    if (const auto stage = record.Record<User_copyactivity_outcast>()) {
        dataType = 1;
        take(stage->baseData());
    }
}
