#include "data/ports/copyswordsman.h"
#include "data/ports/equip.h"
#include "data/ports/maid.h"
#include "data/ports/seven.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/build.h"
#include "dataport.h"
#include "features/gems-items/itemport.h"
#include "features/heroes/petport.h"
#include "net/socketcontroller.h"
#include "testing/game.h"

/// A player of the local game server whose login reply is loaded.
class PortsTest : public GameTest {
protected:
    PortsTest() { tables::UseSource(); }

    void Enter(const std::string& account)
    {
        server::Player& player = client.game.Find(account);
        player.Record("user") = { { "uid", player.Uid() }, { "name", account }, { "lv", player.IsKnown() ? 42 : 1 }, { "roleId", 1001 }, { "town_roleID", 1001 },
            { "spar", 500 }, { "gold", 20'000 }, { "action", 60 }, { "vip", 1 }, { "fight", 900 } };
        player.TakeShares();
        DataPort::Reset();
        json::object reply = player.All();
        SocketController::before(reply);
    }
};

TEST_F(PortsTest, TheLoginFillsEveryPortAndTheNextPlayerSeesNothingOfIt)
{
    Enter("known");
    EXPECT_EQ(DataPort::user->data->lv, 42);
    EXPECT_EQ(DataPort::pet->GetRoleMain()->pid, 1001);
    EXPECT_EQ(DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL).size(), 4u);
    EXPECT_EQ(DataPort::equip->GetUserEquipList(1001).size(), 6u);
    EXPECT_GT(DataPort::item->GetUserHasNum("i_1001"), 0);
    EXPECT_TRUE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::seven->IsCanGetDay(1));

    Enter("new");
    EXPECT_EQ(DataPort::pet->GetAllUserPet().size(), 2u);
    EXPECT_FALSE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::copySwordsman->GetCopyAll().empty());
}
