#include "data/heroes/rolelooks.h"

#include "data/heroes/records.h"
#include "platform/ui/templates.h"

using Role = RoleLooks::Role;
using Enemy = RoleLooks::Enemy;
using Costume = RoleLooks::Costume;
using Face = RoleLooks::Face;
using Phase = RoleLooks::Phase;
DESCRIBE(RoleLooks, roles, enemies, costumes, phases, faces)
DESCRIBE(RoleLooks::Role, id, look)
DESCRIBE(RoleLooks::Enemy, name, look)
DESCRIBE(RoleLooks::Costume, name, look)
DESCRIBE(RoleLooks::Phase, phase, look)
DESCRIBE(RoleLooks::Face, feature, pack, name, look)

namespace {

/// Returns a space and the look of the list's entry with this key, or an empty text if there is none.
template <class Entry, class Key>
std::string Also(const std::vector<Ptr<Entry>>& list, Key Entry::* key, const Key& wanted)
{
    const auto found = std::ranges::find(list, wanted, [=](const auto& each) { return (*each).*key; });
    return found == list.end() ? "" : " " + (*found)->look;
}

}

std::string RoleLooks::Of(int32_t hero, int32_t phase)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    const auto role = std::ranges::find(all->roles, hero, [](const auto& each) { return each->id; });
    return (role == all->roles.end() ? all->roles.front() : *role)->look + Also(all->phases, &Phase::phase, phase);
}

std::string RoleLooks::Of(const User_pet& hero) { return Dressed(Of(hero.pid, hero.curPhase()), DressTable::Of(hero)); }

std::string RoleLooks::Dressed(std::string look, const DressTable& dresses)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    // The order matters, because later attributes replace earlier ones: clothes come first, since some include a hat.
    for (const std::string& name :
        { dresses[DressTable::Body], dresses[DressTable::Head], dresses[DressTable::Back], dresses.held, dresses[DressTable::Weapon] })
        look += Also(all->costumes, &Costume::name, name);
    return look;
}

std::string RoleLooks::OfEnemy(std::string_view urlSwf)
{
    const auto all = templates.Data<RoleLooks>("RoleLooks");
    const auto found = std::ranges::find(all->enemies, urlSwf, [](const auto& each) -> std::string_view { return each->name; });
    return (found == all->enemies.end() ? all->enemies.front() : *found)->look;
}
