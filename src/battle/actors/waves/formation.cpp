/*
 * Reads formation entries, names fighters, and works out patrol paths and guide areas. Entries
 * keep their defaults for whatever the JSON lacks, while the path and the area test use the
 * guides' transforms at the time of the call.
 */
#include "battle/actors/waves/formation.h"

#include "battle/fighter/character.h"
#include "data/fights/fightrolevo.h"
#include "data/texts/language.h"

DESCRIBE(Tidewell::FormationData, mId, mAmount, mIndex, mName, mRank, message, siegeNum, finalTarget, aiTree)
DESCRIBE(Tidewell::TidewellScriptableFormation, name, FormationAiTemplet, DataList)
DESCRIBE(Tidewell::TidewellPointCheck, pointIndex, createFollowPoint)
DESCRIBE(Tidewell::TidewellGuide, index, size)

namespace Tidewell {

text::Records<TidewellScriptableFormation> formations("formation");

FormationData::FormationData(const json::value& from)
{
    const json::object* entry = from.if_object();
    if (!entry)
        return;
    const auto read = [entry](std::string_view key, int32_t& to) {
        // A missing key leaves the default, so an entry with nothing but an id means one fighter
        // at point 0.
        if (const json::value* value = entry->if_contains(key))
            to = values::ParsedInt(*value);
    };
    read("id", mId);
    read("amount", mAmount);
    read("index", mIndex);
    read("hp", externalHp);
}

void FormationData::Name(M::Battle::Character& fighter) const
{
    if (!fighter.characterInfo)
        return;
    if (!mName.empty()) {
        fighter.characterInfo->characterName = M::Language::DebugGet(mName);
        if (const Ptr<FightRoleVo> own = fighter.fightRoleVo())
            own->nameInfo = fighter.characterInfo->characterName;
    }
    if (!mRank.empty())
        fighter.characterInfo->militaryRank = mRank;
}

std::vector<glm::vec3> TidewellPointCheck::GetGuidePos()
{
    std::vector<Ref<TidewellGuide>> guides = object->FindAll<TidewellGuide>(Look::Everywhere);
    // Guides with equal indexes keep the order in which they were found.
    std::ranges::stable_sort(guides, {}, [](const Ref<TidewellGuide>& guide) { return guide->index; });
    std::vector<glm::vec3> way;
    for (const Ref<TidewellGuide>& guide : guides)
        way.push_back(guide->transform->WorldPosition());
    return way;
}

bool TidewellGuide::Inside(const glm::vec3& position) const
{
    const glm::vec3 local(glm::inverse(transform->Matrix()) * glm::vec4(position, 1));
    // size.y is the depth along z, and height is ignored. With the default size of 4 by 4, a local
    // x of 1.9 is inside and 2 is outside.
    return std::abs(local.x) < size.x / 2 && std::abs(local.z) < size.y / 2;
}

}
