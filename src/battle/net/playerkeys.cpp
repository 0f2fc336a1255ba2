#include "battle/net/playerkeys.h"

#include "core/constutility.h"
#include "data/records/pet.h"
#include "data/tables/heroes.h"

using Const = ConstUtility;

namespace M::Network {

room::Keys PlayerKeys::ToKeys() const
{
    std::vector<std::string> names, models, costumes;
    std::vector<int32_t> ids;
    for (const Ptr<User_pet>& hero : heroes) {
        const Ptr<Base_pet> row = hero ? hero->BasePet() : nullptr;
        if (!row)
            continue;
        names.push_back(row->name);
        models.push_back(row->urlSwf);
        costumes.push_back(hero->currentDressStr());
        ids.push_back(row->id);
    }
    room::Keys keys { { Const::NETPLAYERUID, uid }, { Const::NETPLAYERNAME, name }, { Const::NETPLAYERHERONAME, names },
        { Const::NETPLAYERISCOMPUTER, isRobot }, { Const::NETPLAYERCAMP, camp }, { Const::NETPLAYERPLAYERS, models },
        { Const::NETPLAYERDRESS, costumes }, { Const::NETPLAYERPOSITION, station }, { Const::NETPLAYERHEROID, ids },
        { Const::NETPLAYERPING, 20 }, { Const::NETPLAYER_ATTACKROTATETOTARGET, false } };
    for (const char* flag :
        { Const::NETPLAYERISINITREADY, Const::NETPLAYERALLREADYLOAD, Const::NETPLAYERISINCOUNTDOWN, Const::NETPLAYERISEXITCOUNTDOWN,
            Const::NETPLAYERISPLAYERENDMOVE, Const::NETPLAYERGETNETALLINFO, Const::NETPLAYER_WAITSERVERINITPLAYER })
        keys[flag] = isRobot;
    return keys;
}

}
