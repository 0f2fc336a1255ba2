#include "data/activities/records.h"
#include "data/activities/sevenport.h"
#include "data/base/search.h"
#include "data/dungeons/port.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/guild/personalrecords.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/researchport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/maids/port.h"
#include "data/mounts/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/pvp/highladderport.h"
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
    EXPECT_EQ(DataPort::guild->GetDataAllUserMember().size(), 1u);
    EXPECT_TRUE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::artifact->IsCheckArtifactActivity());
    EXPECT_GT(User_pet::UserFightPower(), 0);

    Enter("new");
    EXPECT_EQ(DataPort::pet->GetAllUserPet().size(), 2u);
    EXPECT_FALSE(DataPort::guild->userGuild);
    EXPECT_FALSE(DataPort::maid->IsHasLeastOneMaid());
    EXPECT_TRUE(DataPort::copySwordsman->GetCopyAll().empty());
}

TEST_F(PortsTest, WhatTheLocalServerGivesReachesItsPort)
{
    Enter("known");
    const auto give = [this](const char* awards) {
        client.game.Find("known").Give(awards);
        Load(client.game.Find("known").All());
    };
    const auto ask = [this](const char* request, const json::object& params) { Load(client.game.Ask("known", request, params).reply); };
    give("i_1000:2,g_40102:3,f_102:4,ef_30303:50,rf_41:80,df_102:7,pf_1015:80");
    EXPECT_EQ(First(DataPort::gem->GetAllUserGem(), [](const User_gem& gem) { return gem.gid == 40102; })->num, 11);
    const auto hero = DataPort::pet->GetUserPetPID(1015);
    EXPECT_EQ(hero->card, 80);
    EXPECT_EQ(hero->lv, 0) << "only collected so far";

    const json::object plans = client.game.Ask("known", "Plan.getData", {}).reply;
    for (const json::value& plan : plans.at("list").as_array())
        if (plan.at("type") == 16)
            ask("PlanSevenAct.open", { { "pid", plan.at("id") } });
    EXPECT_TRUE(DataPort::seven->IsCanGetDay(1)) << "who has come has reached the first goal";

    const size_t pieces = DataPort::equip->queue.size(), rides = DataPort::ride->queue.size();
    ask("Composite.SynthesisPet", { { "pid", 1015 } });
    ask("Composite.SynthesisEquip", { { "eid", 30303 } });
    ask("Ride.rideSynthetic", { { "rid", 41 } });
    EXPECT_EQ(hero->lv, 1);
    EXPECT_EQ(DataPort::equip->queue.size(), pieces + 1);
    EXPECT_EQ(DataPort::ride->queue.size(), rides + 1);
    give("p_1015:1");
    EXPECT_EQ(hero->card, 80) << "who is there already comes as cards";

    const auto piece = DataPort::equip->queue.All().back();
    ask("Equip.equip", { { "pid", 1001 }, { "eids", piece->id } });
    EXPECT_EQ(piece->position, 1001);
    EXPECT_EQ(DataPort::equip->GetUserEquipList(1001).size(), 6u) << "it takes the place of another";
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
    EXPECT_EQ(DataPort::guild->GetDataAllUserMember().size(), 1u);
    EXPECT_TRUE(DataPort::copy->isPassChapterID(1, 1));
}

TEST_F(PortsTest, AResetLetsTheNewPortsListenAndTheOldOnesGo)
{
    const Ref<UserPort> old = DataPort::user.Get();
    DataPort::Reset();
    EXPECT_FALSE(old);
    Load(R"({ "user": { "uid": 8, "lv": 3, "plv": "4,1" } })");
    const auto& research = DataPort::sciencePerson->UserSciencePerson()->ListUserPerson;
    EXPECT_EQ(research.at(0)->lv, 4);
    EXPECT_GT(DataPort::sciencePerson->GetProperty(research, 0, true).pAtk, 0) << "it makes heroes stronger";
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
