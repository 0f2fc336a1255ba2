/*
 * Looks up and removes attribute changes in a map of modes within a map of roles, without creating
 * entries for unknown keys.
 */
#include "battle/flow/fightproperty.h"

#include "data/ports/dataport.h"

static const bool known = DataPort::fightProperty.Register();

Ptr<FightCommonPropertyData> FightProperty::Get(const std::string& role, FightStartTypeEnum type) const
{
    const auto modes = dictFightData.find(role);
    if (modes == dictFightData.end())
        return nullptr;
    const auto found = modes->second.find(type);
    return found == modes->second.end() ? nullptr : found->second;
}

// Drops the role's own map along with its last mode, so no empty one stays behind.
void FightProperty::Clear(const std::string& role, FightStartTypeEnum type)
{
    const auto modes = dictFightData.find(role);
    if (modes != dictFightData.end() && modes->second.erase(type) && modes->second.empty())
        dictFightData.erase(modes);
}
