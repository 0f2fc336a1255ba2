#include "data/equipment/rows.h"
#include "data/fights/growth.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/ui/widgets.h"
#include "testing/game.h"
#include "testing/ports.h"

namespace {

/// Its functions are called by name.
class Listener : public Component {
public:
    void Began() { diary += "began "; }
    void Told(float value) { last = value; }
    void Ended() { diary += fmt::format("ended at {} ", last); }

    std::string diary;
    float last = 0;
};

}

DESCRIBE(Listener, Began, Told, Ended)

TEST_F(PortsTest, AwardTextsBecomeRowsAndCells)
{
    Enter("known");
    const auto items = Func::GetAwardItems("gold:100,e_30101,exp:5,x_7:2");
    ASSERT_EQ(items.size(), 4u);
    EXPECT_EQ(items[0].type, "i");
    EXPECT_EQ(items[0].row.Record<Base_item>()->id, 1);
    EXPECT_EQ(items[0].count, 100);
    EXPECT_EQ(items[1].row.Record<Base_equip>()->id, 30101);
    EXPECT_EQ(items[1].count, 1);
    EXPECT_FALSE(items[2].row || items[3].row);

    // keeps the equipment for the main role's career, which is 1
    EXPECT_EQ(Func::GetAwardSubEquipString("e_1:1-1,e_2:1-2,i_5:3,n_7:1"), "e_1:1,i_5:3");
    DataPort::pet->GetRoleMain()->pid = 3000; // a main role of career 3
    DataPort::user->data->roleId = 3000;
    EXPECT_EQ(Func::GetAwardSubEquipString("e_1:1-1,e_3:1-3"), "e_3:1");

    const Function2UI& cells = Singleton::Instance()->func;
    EXPECT_EQ(cells.SpliteStr("gold:500"), (std::map<std::string, std::string> { { "type", "gold" }, { "id", "1" }, { "num", "500" } }));
    EXPECT_TRUE(cells.SpliteStr("i_1:2:3").empty());
    EXPECT_EQ(cells.getStyleCell("e_30101:1")->name, "Plain Sword");
    for (const char* nothing : { "", "i_x:1", "e_:1", "e_99999999999:1", "q_1:1" })
        EXPECT_FALSE(cells.getStyleCell(nothing)) << nothing;
}

TEST_F(GameTest, ValuesGrowFromTheirFirstLevelToTheirLast)
{
    EXPECT_FLOAT_EQ(Formula::Formula_Skill_HP(100, 1), 50);
    EXPECT_FLOAT_EQ(Formula::Formula_Skill_HP(100, 20), 100);
    EXPECT_NEAR(Formula::Formula_Skill_HP(100, 60, false), 100, 0.01f);
    EXPECT_EQ(Formula::Formula_Skill_HP(0, 5), 0);
    EXPECT_FLOAT_EQ(Formula::Formula_ATK2(100, 0), 80);
    EXPECT_NEAR(Formula::Formula_ATK2(100, 60, 1), 100, 0.01f);
    EXPECT_FLOAT_EQ(Formula::Formula_ATK2(100, 60, 2), 80);
    EXPECT_EQ(Formula::Formula_ATK2(0, 3), 0);
    EXPECT_EQ(Formula::Formula_ATK(10, 3, 0), 10);
    EXPECT_EQ(Formula::Formula_ATK(10, 3, 3), 16);
}

TEST_F(GameTest, ChangesAreToldByName)
{
    const auto cell = client.ui->AddChild<Box>();
    const auto listener = cell->object->Add<Listener>();
    Func::TweenValueTo(cell->object, 10, 0, 0.3f, 0.2f, "Told", "Ended");
    Func::TweenTo(cell->object, 0.2f, 0.1f, { 40, -5 }, "Nobody", {}, "Began");
    client.Pass(0.1);
    EXPECT_EQ(listener->diary, "");
    client.Pass(0.5);
    EXPECT_EQ(listener->diary, "began ended at 0 ");
    EXPECT_EQ(cell->shift, glm::vec2(40, -5));
    Func::TweenValueTo(cell->object, 0, 1, 0, 0, "Told", "Ended"); // without delay and duration
    client.Pass(0.1);
    EXPECT_EQ(listener->last, 1);
}
