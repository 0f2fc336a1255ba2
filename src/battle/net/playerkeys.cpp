#include "battle/net/playerkeys.h"

#include "data/records/pet.h"
#include "data/tables/heroes.h"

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
    room::Keys keys { { "np1", uid }, { "np2", name }, { "np3", names }, { "np4", isRobot }, { "np5", camp }, { "np6", models },
        { "np7", costumes }, { "np19", station }, { "np20", ids }, { "np27", 20 }, { "np30", false } };
    for (const char* flag : { "np17", "np18", "np22", "np23", "np24", "np28", "np29" })
        keys[flag] = isRobot;
    return keys;
}

}
