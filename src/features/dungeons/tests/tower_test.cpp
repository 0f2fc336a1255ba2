#include "data/dungeons/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "features/dungeons/model/towerrules.h"
#include "features/dungeons/screens/tower/towercontroller.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"

/// Returns three parts with ten floors each, sorted from the top down.
static TowerRules::Floors Tower()
{
    TowerRules::Floors floors;
    for (int32_t layer = 30; layer >= 1; --layer) {
        floors.push_back(New<Base_copyActivityTower>());
        floors.back()->layer = layer;
        floors.back()->part = (layer - 1) / 10 + 1;
    }
    return floors;
}

TEST(TowerRules, TheNextFloorIsAmongTheFiveThatShow)
{
    struct Case {
        int32_t cleared, first, last;
    };
    for (const auto& [cleared, first, last] :
        { Case { 0, 1, 5 }, Case { 4, 1, 5 }, Case { 5, 6, 10 }, Case { 29, 26, 30 }, Case { 30, 21, 30 } }) {
        const auto shown = TowerRules::Window(Tower(), cleared);
        ASSERT_FALSE(shown.empty());
        EXPECT_EQ(std::pair(shown.front()->layer, shown.back()->layer), std::pair(first, last)) << cleared;
    }
    EXPECT_TRUE(TowerRules::Window({}, 3).empty());
}

TEST(TowerRules, OnlyWholePartsAreSwept)
{
    for (const auto& [cleared, target] :
        std::map<int32_t, int32_t> { { 0, 0 }, { 9, 0 }, { 10, 10 }, { 11, 10 }, { 20, 20 }, { 29, 20 }, { 30, 30 } })
        EXPECT_EQ(TowerRules::SweepTarget(Tower(), cleared), target) << cleared;
}

TEST_F(PortsTest, TheTowersPageTellsWoundsAndCountsWhoCanFight)
{
    Enter("known");
    Load(R"({ "user": { "towerFormation": "1002,1003,0,0" } })");
    const auto hero = DataPort::pet->GetUserPetPID(1002), other = DataPort::pet->GetUserPetPID(1003);
    const auto cell = templates.Make<TowerPetHPCell>("TowerPetHPCell", *client.ui);
    for (const auto& [life, fill] :
        std::map<float, const char*> { { 100, "barwell" }, { 29, "barlow" }, { 9, "barlife" }, { 0, "barlife" } }) {
        hero->blood = life;
        DataPort::pet->UpdateRolePet({});
        cell->SetData("1002");
        EXPECT_EQ(cell->object->FindAll<Bar>().at(0)->fill.Write(), fill) << life;
        EXPECT_EQ(User_pet::UserFightPowerTower(), other->FightPower() + (life > 0 ? hero->FightPower() : 0)) << life;
    }
}
