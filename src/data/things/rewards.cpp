// What the class Func tells of rewards. It is here because that needs the rows of all things, and the player's main role.

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "game/func.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

std::vector<AwardItem> Func::GetAwardItems(std::string_view awards)
{
    std::vector<AwardItem> items;
    for (const Award& award : ReadAwards(awards)) {
        AwardItem item { award.isCurrency ? "i" : award.code, award.isCurrency ? getItemIdByuType(award.code) : award.id, award.count };
        item.row = getDataOnce(item.type, item.id);
        items.push_back(std::move(item));
    }
    return items;
}

Any Func::getDataOnce(std::string_view type, int32_t id)
{
    if (type == "i")
        return DBH().GetBaseData<Base_item>(id);
    if (type == "e")
        return DBH().GetBaseData<Base_equip>(id);
    if (type == "p" || type == "pp")
        return DBH().GetBaseData<Base_pet>(id);
    return {};
}

int32_t Func::getItemIdByuType(std::string_view type) { return type == "gold" ? 1 : type == "spar" ? 2 : type == "action" ? 5 : 0; }

std::string Func::GetURL_Ico(std::string_view type, int32_t id)
{
    const std::string_view folder = type == "i" ? "item"
        : type == "e"                           ? "equip"
        : type == "p" || type == "pp"           ? "roleHead"
        : type == "t"                           ? "title"
                                                : "";
    return folder.empty() ? "" : fmt::format("icon/{}/{}", folder, id);
}

std::string Func::MoneyItemToIcon(std::string_view money, int32_t size, std::string_view mid, bool isChangeNum)
{
    const auto parts = values::SplitAll(money, ':');
    std::string text = fmt::format("<size={}><sprite name={}></size>{}", size, parts[0], mid);
    if (parts.size() > 1)
        text += isChangeNum ? NumAddUintComm(double(values::ParseLong(parts[1]))) : parts[1];
    return text;
}

std::vector<std::string> Func::GetAwardSubEquipList(std::string_view award)
{
    const Ptr<User_pet> mainRole = DataPort::pet->GetRoleMain();
    const Ptr<Base_pet> role = mainRole ? mainRole->BasePet() : nullptr;
    std::vector<std::string> entries;
    for (const std::string& entry : values::Split(award)) {
        const size_t dash = entry.find('-');
        if (entry.find("n_") != entry.npos)
            continue; // entries with "n_" are only for the server
        if (dash == entry.npos || (role && values::ParseInt(entry.substr(dash + 1)) == role->career))
            entries.push_back(entry.substr(0, dash));
    }
    return entries;
}

std::string Func::GetAwardSubEquipString(std::string_view award) { return values::Join(GetAwardSubEquipList(award)); }
