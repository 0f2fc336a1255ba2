/*
 * Builds the text of a figure's look by joining entries of the `RoleLooks` template: the hero's
 * own look first, then the additions for phase and costume. Enemies have a single look, found by
 * name. Unknown heroes and enemies fall back on the first entry, so neither list may be empty.
 */
#include "features/heroes/model/rolelooks.h"

#include "platform/ui/templates.h"

using Role = RoleLooks::Role;
using Enemy = RoleLooks::Enemy;
using Costume = RoleLooks::Costume;
using Face = RoleLooks::Face;
using Phase = RoleLooks::Phase;
DESCRIBE(RoleLooks, roles, enemies, costumes, phases, faces)
DESCRIBE(RoleLooks::Role, id, look)
DESCRIBE(RoleLooks::Enemy, name, look)
DESCRIBE(RoleLooks::Costume, suit, look)
DESCRIBE(RoleLooks::Phase, phase, look)
DESCRIBE(RoleLooks::Face, feature, pack, name, look)

namespace {

/// What the entry of that number says, with a space before it; nothing without one.
template <class Entry>
std::string Also(const std::vector<Ptr<Entry>>& list, int32_t Entry::* number, int32_t wanted)
{
    const auto found = std::ranges::find(list, wanted, [=](const auto& each) { return (*each).*number; });
    return found == list.end() ? "" : " " + (*found)->look;
}

}

std::string RoleLooks::Of(int32_t hero, int32_t suit, int32_t phase)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    const auto role = std::ranges::find(all->roles, hero, [](const auto& each) { return each->id; });
    // With "a" for the hero, "b" for the phase and "c" for the suit this gives "a b c"; without an
    // entry for the phase, "a c".
    return (role == all->roles.end() ? all->roles.front() : *role)->look + Also(all->phases, &Phase::phase, phase)
        + Also(all->costumes, &Costume::suit, suit);
}

std::string RoleLooks::OfEnemy(std::string_view urlSwf)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    // The explicit return type avoids copying each name.
    const auto found = std::ranges::find(all->enemies, urlSwf, [](const auto& each) -> std::string_view { return each->name; });
    return (found == all->enemies.end() ? all->enemies.front() : *found)->look;
}
