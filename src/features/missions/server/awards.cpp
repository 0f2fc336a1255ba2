#include "features/missions/server/awards.h"

#include "core/awards.h"
#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"
#include "servers/game.h"

namespace server::missions {

std::string ForCareer(Player& player, std::string_view awards, size_t group)
{
    const auto role = Rows<Base_pet>().Find(int32_t(player.Has("roleId")));
    std::string own;
    for (Award award : ReadAwards(values::Entry(awards, group, '|'), "the award of a mission")) {
        if (award.career != 0 && role && award.career != role->career)
            continue;
        award.career = 0;
        Append(own, award.Write());
    }
    return own;
}

std::string Pay(Player& player, std::string_view awards, size_t group) { return player.Give(ForCareer(player, awards, group)); }

bool IsOneOf(std::string_view deeds, std::string_view deed)
{
    return std::ranges::any_of(values::Split(deeds, '|'), [deed](const std::string& each) { return each == deed; });
}

bool IsRequest(std::string_view deed) { return deed.find('.') != deed.npos; }

bool IsPossible(std::string_view deeds)
{
    return std::ranges::any_of(values::Split(deeds, '|'), [](const std::string& each) { return !IsRequest(each) || IsAnswered(each); });
}

void Append(std::string& list, std::string_view more)
{
    if (!list.empty() && !more.empty())
        list += ',';
    list += more;
}

}
