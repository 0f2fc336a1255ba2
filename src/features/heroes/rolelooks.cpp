/*
 * Joins a hero's look and its costume's into one text.
 */
#include "rolelooks.h"

#include "platform/describe.h"

using Role = RoleLooks::Role;
using Costume = RoleLooks::Costume;
DESCRIBE(RoleLooks, roles, costumes)
DESCRIBE(RoleLooks::Role, id, look)
DESCRIBE(RoleLooks::Costume, suit, look)

std::string RoleLooks::Of(int32_t hero, int32_t suit) const
{
    const auto role = std::ranges::find(roles, hero, [](const auto& each) { return each->id; });
    const auto costume = std::ranges::find(costumes, suit, [](const auto& each) { return each->suit; });
    // An unknown hero gets the first role's look, so `roles` mustn't be empty; an unknown suit
    // adds nothing, not even the space.
    return (role == roles.end() ? roles.front() : *role)->look + (costume == costumes.end() ? "" : " " + (*costume)->look);
}
