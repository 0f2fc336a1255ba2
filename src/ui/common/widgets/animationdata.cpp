#include "ui/common/widgets/animationdata.h"

#include "core/theworld.h"

namespace M::Common {

namespace {

std::vector<Ptr<AnimationData>> unused;
const bool isFresh = OnFreshStart([] { unused.clear(); });

}

Ptr<AnimationData> AnimationData::Allocate()
{
    if (unused.empty())
        return New<AnimationData>();
    const auto record = unused.back();
    unused.pop_back();
    return record;
}

void AnimationData::Release(Ptr<AnimationData>& record)
{
    if (record && record.Weak().use_count() == 1) { // nobody else holds it
        *record = {};
        unused.push_back(record);
    }
    record = nullptr;
}

}
