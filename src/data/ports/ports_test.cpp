#include "data/ports/actionget.h"
#include "data/ports/artifact.h"
#include "data/ports/copy.h"
#include "data/ports/copyswordsman.h"
#include "data/ports/equip.h"
#include "data/ports/guild.h"
#include "data/ports/laddercompetitionport.h"
#include "data/ports/maid.h"
#include "data/ports/scienceperson.h"
#include "data/ports/seven.h"
#include "data/ports/user.h"
#include "data/records/activity.h"
#include "data/records/guild.h"
#include "data/records/manito.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/init.h"
#include "features/gems-items/itemport.h"
#include "features/heroes/petport.h"
#include "testing/ports.h"

TEST_F(PortsTest, TheLoginFillsEveryPortAndTheNextPlayerSeesNothingOfIt)
{
    Enter("known");
    EXPECT_EQ(DataPort::user->data->lv, 42);
    EXPECT_EQ(DataPort::pet->GetRoleMain()->pid, 1001);
    EXPECT_EQ(DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL).size(), 4u);
    EXPECT_EQ(DataPort::equip->GetUserEquipList(1001).size(), 6u);
    EXPECT_GT(DataPort::item->GetUserHasNum("i_1001"), 0);
    EXPECT_TRUE(DataPort::copy->isPassChapterID(1, 1));
    EXPECT_EQ(DataPort::guild->GetDataAllUserMember().size(), 3u);
    EXPECT_TRUE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::artifact->IsCheckArtifactActivity());
    EXPECT_TRUE(DataPort::seven->IsCanGetDay(1));
    EXPECT_GT(User_pet::UserFightPower(), 0);

    Enter("new");
    EXPECT_EQ(DataPort::pet->GetAllUserPet().size(), 2u);
    EXPECT_FALSE(DataPort::guild->userGuild);
    EXPECT_FALSE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::copySwordsman->GetCopyAll().empty());
}

TEST_F(PortsTest, SpoiltRowsCostNoOther)
{
    json::object reply = LoginReply("known");
    size_t spoilt = 0;
    for (auto& [key, value] : reply) {
        if (json::array* rows = value.if_array(); rows && !rows->empty()) {
            rows->insert(rows->begin(), { json::value(), json::object(), "text" });
            rows->push_back(json::object { { "id", json::array() } });
            ++spoilt;
        }
    }
    DataPort::Reset();
    SocketController::before(reply);
    EXPECT_GT(failures.size(), spoilt);
    failures.clear();
    EXPECT_EQ(DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL).size(), 4u);
    EXPECT_EQ(DataPort::equip->GetUserEquipList(1001).size(), 6u);
    EXPECT_EQ(DataPort::guild->GetDataAllUserMember().size(), 3u);
    EXPECT_TRUE(DataPort::copy->isPassChapterID(1, 1));
}

TEST_F(PortsTest, AResetLetsTheNewPortsListenAndTheOldOnesGo)
{
    const Ref<UserPort> old = DataPort::user.Get();
    DataPort::Reset();
    EXPECT_FALSE(old);
    Load(R"({ "user": { "uid": 8, "lv": 3, "plv": "4,1", "actGet": "1,,0", "actGetTime": 5 } })");
    EXPECT_EQ(DataPort::sciencePerson->UserSciencePerson()->ListUserPerson.at(0)->lv, 4);
    EXPECT_EQ(DataPort::actionGet->userActivityAction->status, (std::vector<std::string> { "1", "0" }));
    Load(R"({ "updateUser": { "lv": 4 } })");
    EXPECT_EQ(DataPort::actionGet->userActivityAction->lastTime, 5);
}

TEST_F(PortsTest, TheFirstSettingsOfALoginStay)
{
    Load(R"({ "baseInit": { "gold_equip_coe": 2.0 }, "firstCharge": "spar:100,i_1010:2" })");
    Load(R"({ "baseInit": { "gold_equip_coe": 3.0 }, "openServerTime": "12" })");
    EXPECT_EQ(DataPort::BaseInit->gold_equip_coe, 2);
    EXPECT_EQ(DataPort::openServerTime, 12);
    DataPort::Reset();
    EXPECT_FALSE(DataPort::firstCharge);
    Load(R"({ "baseInit": { "gold_equip_coe": 3.0 } })");
    EXPECT_EQ(DataPort::BaseInit->gold_equip_coe, 3);
    EXPECT_EQ(DataPort::openServerTime, 12);
}
