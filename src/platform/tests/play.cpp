#include "platform/sample/bag.h"
#include "platform/sample/login.h"
#include "platform/tests/screen.h"

// Tests of the sample screens, which act as a player does.

TEST_F(Screens, TheBagSortsPicksAndCloses)
{
    ui.Open("Main");
    ui.Click("btnBag");
    const auto bag = world.Find<BagPanel>();
    ASSERT_TRUE(bag);
    EXPECT_EQ(ui.TextOf("txtRoom"), "34/120");
    const auto list = ui.Find("Bag/list")->object->Find<List>();
    ui.Click("tabGear");
    EXPECT_EQ(list->Rows().size(), 12u);
    ui.Click("btnSort");
    EXPECT_EQ(list->Rows().at(0).Record<Item>()->quality, 6);
    ui.Click("btnSell");
    EXPECT_EQ(bag->sold, 1);
    EXPECT_NE(ErrorOf([&] { ui.Click("Main/btnBag"); }).find("cannot be touched"), std::string::npos) << "the bag covers it";
    ui.Click("btnBack");
    EXPECT_FALSE(world.Find<BagPanel>());
    EXPECT_EQ(ErrorOf([&] { ui.Click("btnBack"); }), "no shown widget is called 'btnBack'");
}

TEST_F(Screens, LabelsReadTagsAndShowWhatPlayersWrote)
{
    Label& label = *ui.AddChild<Label>("txt");
    const std::pair<const char*, const char*> cases[] = {
        { "<color=gold>a</color >b", "ab" },
        { "<color=\"#ffcc00\">a</color><br><size='20'>b", "a\nb" },
        { "<size=30>big</size>", "big" },
        { "a < b > c <b>d</b>", "a < b > c d" },
        { "<sprite name=gold>12", "12" },
        { "<color=nocolour>x<size=huge>", "<color=nocolour>x<size=huge>" },
    };
    for (const auto& [written, shown] : cases) {
        label.text = written;
        EXPECT_EQ(ui.TextOf("txt"), shown);
    }
    label.text = "Hi " + Escaped("<size=90>Anna");
    EXPECT_EQ(ui.TextOf("txt"), "Hi <size=90>Anna");
    const float wide = label.Wanted().x;
    label.text = "Hi";
    EXPECT_LT(label.Wanted().x, wide) << "in the same call";
    const float narrow = label.Wanted().x;
    label.text = "Hi<sprite name=gold>";
    EXPECT_GT(label.Wanted().x, narrow);
}
