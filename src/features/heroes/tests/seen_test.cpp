#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "testing/ports.h"

/// A line-up has the same power for an opponent as for its own player.
TEST_F(PortsTest, BothSidesSeeTheSamePower)
{
    Enter("known");
    json::object card = client.game.Find("known").Card();
    for (json::value& hero : card.at("pets").as_array())
        hero.as_object()["uid"] = 5;
    int32_t seen = 0;
    for (const Ptr<User_pet>& other : FightPlayerVO(card).listUserPets) {
        const auto own = DataPort::pet->GetUserPetPID(other->pid);
        if (!own->IsRole() && !own->IsFormation())
            continue;
        EXPECT_EQ(other->FightPower(), own->FightPower()) << other->pid;
        ++seen;
    }
    EXPECT_GE(seen, 3);
}
