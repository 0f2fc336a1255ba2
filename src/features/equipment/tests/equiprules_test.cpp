#include "data/base/search.h"
#include "data/equipment/order.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "features/equipment/model/equiphint.h"
#include "features/equipment/model/strengthening.h"
#include "features/equipment/screens/equipinfocell.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/common/awards/tipgetnewitem.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewmanager.h"

namespace {

class EquipRulesTest : public PortsTest {
protected:
    static json::object Piece(int32_t id, int32_t eid, int32_t lv, int32_t position = 0)
    {
        return { { "id", id }, { "uid", 7 }, { "eid", eid }, { "lv", lv }, { "energy", 0 }, { "rank", 0 }, { "position", position },
            { "gem", "1,0,0" }, { "exp", 0 } };
    }
    static std::string Ids(const EquipOrder::Infos& infos)
    {
        std::string text;
        for (const auto& info : infos)
            text += fmt::format("{}{} ", info.ue->id, info.type == EquipMark::Better ? "+" : "");
        return text;
    }
    static std::string Chosen(const Strengthening::Materials& materials)
    {
        std::string text;
        for (const auto& each : materials)
            text += fmt::format("{}:{} ", each->mid, each->num);
        return text;
    }
};

}

TEST_F(EquipRulesTest, SparePiecesAreComparedWithTheWornOne)
{
    Enter("beginner");
    const int32_t worn = DataPort::pet->GetRoleMain()->Equips().front()->id;
    ASSERT_EQ(DataPort::equip->GeUserEquipByID(worn)->BaseEquip()->type, 1);
    Load({ { "user_equip",
        json::array { Piece(worn, 30103, 10, 1001), Piece(902, 30103, 11), Piece(903, 30103, 10), Piece(904, 30104, 1),
            Piece(905, 30203, 5), Piece(906, 31203, 5) } } });
    const auto role = DataPort::pet->GetRoleMain();
    const auto isOurs = [](const EquipsDisplayInfo& info) { return info.ue->id < 900; };
    auto weapons = EquipOrder::SortSpare(EquipOrder::SpareFor(*role, 1), *role, { .type = 1 });
    std::erase_if(weapons, isOurs);
    EXPECT_EQ(Ids(weapons), "902+ 904 903 905 ") << "the main role may take any weapon";
    auto all = EquipOrder::SortSpare(EquipOrder::SpareFor(*role, -1), *role, { .firstType = 2 });
    std::erase_if(all, isOurs);
    EXPECT_EQ(all.front().ue->id, 906) << "the chosen type comes first";
    EXPECT_EQ(EquipOrder::SortOwned(EquipOrder::Owned(-1)).front().ue->position, 1001) << "worn pieces come first";
}

TEST_F(EquipRulesTest, OnlyWhatMakesStrongerIsRecommended)
{
    Enter("beginner");
    constexpr int32_t shield = 2;
    int32_t own = 901; // the id of the worn shield
    for (const auto& piece : DataPort::pet->GetRoleMain()->Equips())
        if (piece->BaseEquip()->type == shield)
            own = piece->id;
    for (const auto& [eid, lv, isBetter] : { std::tuple(31205, 1, false), std::tuple(31203, 30, false), std::tuple(31204, 30, true) }) {
        Load({ { "user_equip", json::array { Piece(own, 31203, 30, 1001), Piece(902, eid, lv) } } });
        const auto gained = DataPort::equip->GeUserEquipByID(902);
        EXPECT_EQ(WorthWearing({ gained }, { DataPort::equip->GeUserEquipByID(own) }).size(), isBetter) << eid;
        const auto spare = EquipOrder::SortSpare({ gained }, *DataPort::pet->GetRoleMain(), { .type = shield });
        EXPECT_EQ(Ids(spare), isBetter ? "902+ " : "902 ") << eid;
    }
    // equipment of the other main role adds nothing to the player's power
    Load({ { "user_equip", json::array { Piece(903, 30303, 1, 1002) } } });
    const auto worn = DataPort::equip->GeUserEquipByID(own), other = DataPort::equip->GeUserEquipByID(903);
    EXPECT_TRUE(CountsForPlayer(*worn));
    EXPECT_FALSE(CountsForPlayer(*other));
    EXPECT_EQ(EquipOrder::SortOwned({ other, worn }).front().ue, worn);
}

TEST_F(EquipRulesTest, ChipsForThePiecesOwnTypeAreTakenFirst)
{
    Load({ { "user_equip", Piece(1, 30104, 39) },
        { "user_item",
            json::array { json::object { { "id", 1 }, { "uid", 7 }, { "iid", 1401 }, { "num", 9 } },
                json::object { { "id", 2 }, { "uid", 7 }, { "iid", 1402 }, { "num", 2 } },
                json::object { { "id", 3 }, { "uid", 7 }, { "iid", 1403 }, { "num", 5 } } } } });
    const User_equip& sword = *DataPort::equip->GeUserEquipByID(1);
    const auto chosen = Strengthening::Choose(sword, Strengthening::ChipsFor(sword));
    // The last level needs 800 points: 600 from two chips for weapons, and 200 from two chips for all types.
    EXPECT_EQ(Chosen(chosen), "item_1402:2 item_1401:2 ");
    EXPECT_EQ(Strengthening::Experience(sword, chosen), 800);
    EXPECT_TRUE(DataPort::equip->GetInfoAddExp(sword, 800).isMax);
}

TEST_F(EquipRulesTest, AnEvolutionNeedsSparePieces)
{
    Load({ { "updateUser", { { "gold", 1'000'000 } } }, { "user_equip", json::array { Piece(1, 30104, 40), Piece(2, 30101, 1, 1001) } },
        { "user_item",
            json::array { { { "id", 1 }, { "uid", 7 }, { "iid", 1220 }, { "num", 9 } },
                { { "id", 2 }, { "uid", 7 }, { "iid", 1015 }, { "num", 2 } } } } });
    const auto sword = DataPort::equip->GeUserEquipByID(1);
    const std::string cost = sword->BaseEquip()->cost;
    EXPECT_EQ(DataPort::equip->EvoMatEnough(cost, sword.get()), 2) << "the only one is worn";
    EXPECT_FALSE(DataPort::equip->IsEquipCanEvo(sword));
    Load({ { "user_equip", Piece(3, 30101, 1) } });
    EXPECT_TRUE(DataPort::equip->IsEquipCanEvo(sword));
}

TEST_F(EquipRulesTest, ACellShowsAPieceAtAGlance)
{
    Load({ { "user_equip", json::array { Piece(1, 30102, 9, 1001), Piece(2, 30104, 1) } } });
    const auto cell = templates.Make<EquipInfoCell>("EquipInfoCell", *client.ui);
    cell->Data(DataPort::equip->GeUserEquipByID(1));
    cell->UpdateReadMessage();
    client.Pass(0.1);
    EXPECT_EQ(client.ui->TextOf("txtEquipName"), DataPort::equip->GeUserEquipByID(1)->BaseEquip()->name);
    const auto icon = cell->object->FindAll<CommonCell>().at(0);
    EXPECT_TRUE(icon->dot) << "the bag has a finer one";
    cell->Data(nullptr);
    EXPECT_FALSE(icon->Shown());
}

TEST_F(EquipRulesTest, AnAwardedPieceCanBeLookedAtAndClosed)
{
    Enter("known");
    TipPort::ViewData(DBH().GetBaseData<Base_equip>(30104));
    client.Pass(1);
    EXPECT_EQ(client.ui->TextOf("txt_power_lv"), "1/40");
    EXPECT_FALSE(client.ui->Find("btn_Sell")) << "nobody has it yet";
    client.ui->Pressed(Key::Back);
    client.Pass(1);
    EXPECT_FALSE(UIViewManager::HasPanelActiv("EquipInfo"));
}

TEST_F(EquipRulesTest, WhatIsWornRaisesAttributesAndPower)
{
    Enter("known");
    AnswerRequestsOf("known");
    const auto role = DataPort::pet->GetRoleMain();
    const auto sword = First(role->Equips(), [](const User_equip& piece) { return piece.BaseEquip()->type == 1; });
    const float attack = role->Property().pAtk;
    const int32_t power = role->FightPower();
    SocketController::api("Equip.unEquip", { { "eid", sword->id } });
    EXPECT_LT(role->Property().pAtk, attack - sword->BaseProperty().pAtk + 1);
    EXPECT_LT(role->FightPower(), power);
    SocketController::api("Equip.equip", { { "pid", role->pid }, { "eids", sword->id } });
    EXPECT_EQ(role->Property().pAtk, attack);
    EXPECT_EQ(role->FightPower(), power);
}
