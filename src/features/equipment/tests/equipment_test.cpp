#include "data/equipment/furnaceport.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "features/equipment/screens/materialinterface.h"
#include "testing/ports.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

namespace {

class FurnaceTest : public PortsTest { };

Ptr<CommonCellData> ThingOf(const auto& record) { return New<CommonCellData>(record); }

}

TEST_F(FurnaceTest, ThingsMoveBetweenTheListAndTheFurnace)
{
    DataPort::composite->C_Q = 5;
    Ref<MaterialInterface> window;
    UIViewSwitcher::LoadToState(UIController::Canvas(), "MaterialInterface", ViewState::Show, {}, {},
        [&](Ref<GameObject> view) { window = view->Find<MaterialInterface>(); });
    client.Pass(0.5);
    const auto stack = New<User_item>(1301, 2);
    const auto chosen = New<MaterialInterface::Materials>();
    int closed = 0;
    window->displayMaterials({ { ThingOf(stack), 2 }, { ThingOf(New<User_item>(1302, 9)), 9 } }, chosen, [&] { ++closed; });
    const auto first = [&] { return window->object->FindAll<Furnace_Material>().at(0); };
    const auto left = [&] { return first()->object->FindAll<CommonCell>().at(0)->Data()->num; };
    const auto click = [&](int times) {
        for (int i = 0; i < times; ++i) {
            client.ui->Click(*first());
            client.Pass(0.05);
        }
    };
    client.Pass(0.1);
    click(2);
    EXPECT_EQ(chosen->size(), 2u);
    EXPECT_EQ(left(), 9) << "the first kind is used up";
    EXPECT_EQ(client.ui->TextOf("Txt_instructions"), "Luck: " + std::to_string(2 * 5 * stack->BaseItem()->quality));
    click(3);
    EXPECT_EQ(chosen->size(), 4u) << "there is no fifth place";
    client.ui->Click(*window->object->FindAll<CommonCell>().at(0));
    client.Pass(0.1);
    EXPECT_EQ(left(), 1) << "one of the first kind is back";
    client.ui->Click("btnSure");
    client.Pass(0.5);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(chosen->size(), 3u);
}

TEST_F(FurnaceTest, OnlyLikeThingsBecomeSomethingTogether)
{
    const auto rows = CompositeBLL::getBaseByType(0);
    ASSERT_FALSE(rows.empty());
    EXPECT_TRUE(std::ranges::is_sorted(rows, {}, &Base_composite::need_q));
    EXPECT_EQ(CompositeBLL::getBaseByQualityAndType(1, 3)->id, 13);
    EXPECT_FALSE(CompositeBLL::getBaseByQualityAndType(0, 99));
}

TEST_F(FurnaceTest, ItFillsItsPlacesWithLikeThings)
{
    const auto card = [](int32_t quality, int32_t amount) {
        const auto thing = New<CommonCellData>();
        thing->quality = quality;
        return FurnaceMaterial { thing, amount };
    };
    const std::vector<FurnaceMaterial> offers { card(2, 3), card(3, 2), card(3, 5), card(2, 0) };
    MaterialInterface::Materials chosen;
    EXPECT_TRUE(MaterialInterface::OneKeyAddMaterial(DisplayType::SoulStone, offers, chosen));
    EXPECT_EQ(chosen, (MaterialInterface::Materials { offers[1].thing, offers[1].thing, offers[2].thing, offers[2].thing }));
    EXPECT_FALSE(MaterialInterface::OneKeyAddMaterial(DisplayType::SoulStone, offers, chosen)) << "there is no place left";
    chosen = { offers[0].thing };
    EXPECT_TRUE(MaterialInterface::OneKeyAddMaterial(DisplayType::SoulStone, offers, chosen));
    EXPECT_EQ(chosen.size(), 3u) << "nothing else goes with them";
    EXPECT_TRUE(MaterialInterface::OneKeyAddMaterial(DisplayType::Equip, offers, chosen));
    EXPECT_EQ(chosen.size(), 4u);
}

TEST_F(FurnaceTest, WhatIsStrengthenedIsRefined)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("i_1401:50,gold:1000000");
    const json::value id = anna.Row("user_equip", 1001, "position")["id"];
    client.game.Ask("anna", "Equip.UpdateLv", { { "id", id }, { "useid", "i_1401:50" } });
    EXPECT_EQ(anna.Row("user_equip", id.as_int64())["lv"], 10);
    EXPECT_EQ(anna.Row("user_equip", id.as_int64())["rank"], 2);
}
