#include "features/guild/model/research.h"

#include "data/base/dataport.h"
#include "data/fights/property.h"
#include "data/gems-items/port.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/researchport.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace Research {

Ptr<Base_science_person_lv> LevelRow(int32_t lv)
{
    return DataPort::sciencePerson->BaseSciencePersonLv.First([lv](const Base_science_person_lv& row) { return row.lv == lv; });
}

int32_t TopLevel() { return int32_t(DataPort::sciencePerson->BaseSciencePersonLv.All().size()) - 1; } // the table begins with level 0

Obstacles ObstaclesAt(int32_t lv)
{
    const auto next = LevelRow(lv + 1);
    if (!next)
        return { .isTop = true };
    Obstacles obstacles;
    if (const auto& guild = DataPort::guild->userGuild; !guild || guild->lv < next->guildLv)
        obstacles.guildLv = next->guildLv;
    for (const std::string& cost : values::Split(next->cost)) {
        const std::string kind(values::Entry(cost, 0, ':'));
        if (DataPort::item->GetUserHasNum(kind) >= values::ParseLong(values::Entry(cost, 1, ':')))
            continue;
        if (kind == "strength")
            obstacles.lacksStrength = true;
        else
            obstacles.lackedMoney = kind;
    }
    return obstacles;
}

static void Replace(std::string& text, std::string_view place, const std::string& by)
{
    for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + by.size()))
        text.replace(at, place.size(), by);
}

std::string Effect(std::string info, const std::string& amounts, const std::string& shares)
{
    Replace(info, "#pa#", amounts);
    Replace(info, "#pm#", shares);
    return info;
}

std::string Gains(const Base_science_person_lv& level, int32_t sort, bool isShare)
{
    const std::string text = level.propertyData(sort, isShare ? 1 : 0);
    if (text.empty())
        return "";
    Property property;
    property.InitValueFromJson(text, isShare ? "%" : "");
    std::string gains;
    for (const auto& [name, value] : property.ToDictionary(isShare))
        gains += "+" + value + (isShare ? "" : " ");
    return gains;
}

}
