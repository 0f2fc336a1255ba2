#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/missions/rows.h"
#include "data/mounts/port.h"
#include "data/player/port.h"
#include "features/stronger/model/guidenodes.h"
#include "testing/game.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

namespace {

class GuideTest : public GameTest {
protected:
    GuideTest()
    {
        tables::UseSource();
        DataPort::user->Load(json::parse(R"({"uid":100,"lv":20,"roleId":1001})"));
        DataPort::ride->Load(json::parse(R"({"id":1,"uid":100,"rid":11,"lv":40,"equip":1})"));
        ui = UIController::Make(world);
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.5);
        MainController::OpenUI("GuideStrengthen");
        client.Pass(1);
    }

    List& Shown(std::string_view list) { return dynamic_cast<List&>(*ui->Find(list)); }
    /// Returns the names in a list of advice.
    std::vector<std::string> Advice(std::string_view list)
    {
        std::vector<std::string> names;
        for (const Any& row : Shown(list).Rows())
            names.push_back(row.Record<Base_guide_node>()->name);
        return names;
    }
    void Choose(int32_t line)
    {
        Shown("tableViewSelect").pick(line);
        client.Pass(0.1);
    }

    Ref<Ui> ui;
};

}

TEST_F(GuideTest, LeadsFromWeaknessesToAdvice)
{
    EXPECT_EQ(ui->TextOf("txt_lv"), "Recommended for level 20");
    const auto progress = Advice("tableViewProgress");
    ASSERT_GT(progress.size(), 2u);
    EXPECT_EQ(progress.back(), "Mounts") << "the player's only strength comes last";
    for (const Any& row : Shown("tableViewProgress").Rows())
        EXPECT_GE(GuideRatio(*row.Record<Base_guide_node>()), 0) << "a player without heroes has no average of theirs";

    Choose(2);
    EXPECT_EQ(Shown("tableViewSelect").Rows().size(), 5u) << "an area opens with its parts";
    EXPECT_EQ(Advice("tableViewGoTo"), (std::vector<std::string> { "Experience", "Hero screen" }));
    Choose(4);
    EXPECT_EQ(Advice("tableViewGoTo"), std::vector<std::string> { "Rune slots" });
    Choose(1);
    EXPECT_EQ(Shown("tableViewSelect").Rows().size(), 3u);

    ui->Click("btnClose");
    client.Pass(0.5);
    EXPECT_FALSE(ui->Find("GuideStrengthen"));
}
