#include "features/heroes/model/rolelooks.h"

#include "platform/ui/templates.h"

using Role = RoleLooks::Role;
using Costume = RoleLooks::Costume;
using Face = RoleLooks::Face;
DESCRIBE(RoleLooks, roles, costumes, faces)
DESCRIBE(RoleLooks::Role, id, look)
DESCRIBE(RoleLooks::Costume, suit, look)
DESCRIBE(RoleLooks::Face, feature, pack, name, look)

std::string RoleLooks::Of(int32_t hero, int32_t suit)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    const auto role = std::ranges::find(all->roles, hero, [](const auto& each) { return each->id; });
    const auto costume = std::ranges::find(all->costumes, suit, [](const auto& each) { return each->suit; });
    return (role == all->roles.end() ? all->roles.front() : *role)->look + (costume == all->costumes.end() ? "" : " " + (*costume)->look);
}
