/*
 * Works out marks for gems and skills from what the ports hold at the moment, and keeps no state
 * of its own. For a gem's place it first looks for something better than the gem that is set, and
 * then for a type that the hero doesn't have yet.
 */
#include "features/heroes/model/heronews.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/skills/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "platform/values/lists.h"

bool RedMessage::CheckForHeroGemRedMessage(std::string_view godGemStr, int32_t godGemIndex)
{
    constexpr int32_t locked = -1, empty = 0;
    const std::vector<int32_t> places = values::Numbers(godGemStr);
    const auto held = Where(DataPort::gem->GetAllUserGem(), [](const User_gem& gem) { return gem.num > 0; });
    if (godGemIndex < 0 || godGemIndex >= std::ssize(places) || places[godGemIndex] == locked)
        return false;
    // Null for an empty place, which leads straight to the check of types. A gem without a next
    // stone is the best of its kind, so nothing can improve the place.
    if (const auto set = places[godGemIndex] != empty ? DataPort::gem->ListBaseGem.Find(places[godGemIndex]) : nullptr) {
        if (set->nextStoneID == 0)
            return false;
        const auto same = DataPort::gem->GetUserGemByGid(set->id);
        // two equal gems can be combined into a better one
        if ((same && same->num > 1) || AnyOf(held, [&](const User_gem& gem) { return gem.BaseGem()->lv > set->lv; }))
            return true;
    }
    std::set<int32_t> types; // a hero can have only one gem of each type
    for (const int32_t gem : places)
        if (const auto row = DataPort::gem->ListBaseGem.Find(gem))
            types.insert(row->type);
    return AnyOf(held, [&](const User_gem& gem) { return !types.contains(gem.BaseGem()->type); });
}

bool RedMessage::CheckHeroSkillRedMessage(const User_pet& hero)
{
    constexpr int32_t highest = 60; // skill level
    // BaseInit is tested before its limit is read, so this order must stay.
    if (!OpenFunc::IsOpen(z主角技能) || hero.position <= 0 || !DataPort::BaseInit
        || DataPort::user->data->skillCount < DataPort::BaseInit->maxHeroSkill)
        return false;
    // A hero of level 45 can raise skills up to 45, one of level 80 only up to 60. Skills of level
    // 0 don't count.
    return AnyOf(hero.Skills(), [&](const User_skill& skill) { return skill.lv > 0 && skill.lv < std::min(hero.lv, highest); });
}
