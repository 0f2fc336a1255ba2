#include "battle/actors/waves/formation.h"

#include "battle/flow/fightrolevo.h"
#include "platform/gameobject.h"

DESCRIBE(Tidewell::TidewellPointCheck, pointIndex, createFollowPoint)
DESCRIBE(Tidewell::TidewellGuide, index, size)

namespace Tidewell {

FormationData::FormationData(const json::value& from)
{
    const json::object* entry = from.if_object();
    if (!entry)
        return;
    const auto read = [entry](std::string_view key, int32_t& to) {
        if (const json::value* value = entry->if_contains(key))
            to = values::ParsedInt(*value);
    };
    read("id", mId);
    read("amount", mAmount);
    read("index", mIndex);
    read("hp", externalHp);
}

std::vector<glm::vec3> TidewellPointCheck::GetGuidePos()
{
    std::vector<Ref<TidewellGuide>> guides = object->FindAll<TidewellGuide>(Look::Everywhere);
    std::ranges::stable_sort(guides, {}, [](const Ref<TidewellGuide>& guide) { return guide->index; });
    std::vector<glm::vec3> way;
    for (const Ref<TidewellGuide>& guide : guides)
        way.push_back(guide->transform->WorldPosition());
    return way;
}

bool TidewellGuide::Inside(const glm::vec3& position) const
{
    const glm::vec3 local(glm::inverse(transform->Matrix()) * glm::vec4(position, 1));
    return std::abs(local.x) < size.x / 2 && std::abs(local.z) < size.y / 2;
}

}
