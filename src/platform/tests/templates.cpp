#include "platform/sample/bag.h"
#include "platform/tests/screen.h"

#include "platform/ui/window.h"

#include <fstream>

namespace {

class Ticker : public Component {
public:
    void Tick() { ++ticks; }

    float every = 1;
    int32_t ticks = 0;
};

class ShopPanel : public Component {
public:
    void OnBuy(int32_t count, const std::string& what) { bought += fmt::format("{} {};", count, what); }
    void OnMusic(float volume) { bought += fmt::format("{};", volume); }

    Ref<GameObject> box;
    Ref<Button> btnBuy;
    Ref<Ticker> ticker, clock;
    Ref<Purse> gold;
    std::vector<Ref<Image>> stars;
    std::string bought;
};

struct Track {
    std::string file;
    float volume = 1;
};
struct Music {
    float fade = 0;
    std::vector<Track> track;
};

constexpr const char* shop = R"xml(<Templates>
  <View name="Shop" class="ShopPanel">
    <Ticker id="clock"/>
    <Row id="box">
      <Purse id="gold" src="money/coin" w="200"/>
      <Image id="stars"/><Image id="stars"/>
      <Button id="btnBuy" text="1033|Buy" click="OnBuy(3, 'red apples')"><Ticker id="ticker" every="0.5"/></Button>
      <Slider id="volume" w="200" changed="OnMusic"/>
    </Row>
  </View>
  <Scene name="Yard">
    <Object name="Gate" tag="Door" position="1,2,3" hidden="true"><Ticker every="2"/><Object name="Lock"/></Object>
  </Scene>
  <Data name="Songs" class="Music" fade="0.5">
    <track file="harbour" volume="0.8"/>
    <track file="storm"/>
  </Data>
</Templates>)xml";

}

DESCRIBE(Ticker, every, Tick)
DESCRIBE(ShopPanel, box, btnBuy, ticker, clock, gold, stars, OnBuy, OnMusic)
DESCRIBE(Track, file, volume)
DESCRIBE(Music, fade, track)

class TemplatesTest : public Screens {
protected:
    TemplatesTest()
    {
        if (!templates.Has("Shop"))
            templates.LoadText("shop.xml", shop);
    }
};

TEST_F(TemplatesTest, AnIdFillsTheMemberOfItsType)
{
    const auto panel = ui.Open<ShopPanel>("Shop");
    EXPECT_EQ(panel->box->name, "box");
    EXPECT_EQ(panel->gold->src, "money/coin") << "written where the piece is used";
    EXPECT_EQ(panel->gold->h.points, 34) << "written in the piece";
    EXPECT_EQ(panel->ticker->object, panel->btnBuy->object) << "beside the widget";
    EXPECT_EQ(panel->ticker->every, 0.5f);
    EXPECT_EQ(panel->clock->object, panel->object) << "beside the panel itself";
    EXPECT_EQ(panel->stars.size(), 2u);
    EXPECT_EQ(ui.TextOf("btnBuy"), "Buy");
    ui.Click("btnBuy");
    ui.Click("volume");
    EXPECT_EQ(panel->bought, "3 red apples;0.5;");
}

TEST_F(TemplatesTest, ACopyHasHandlersAndReferencesOfItsOwn)
{
    const auto first = ui.Open<ShopPanel>("Shop");
    first->btnBuy->click.Add(*first->ticker, &Ticker::Tick);
    const auto second = world.Copy(*first->object, ui.object)->Find<ShopPanel>();
    EXPECT_EQ(second->btnBuy->click.BoundCount(), 1u);
    EXPECT_NE(second->btnBuy, first->btnBuy);
    EXPECT_EQ(second->stars.at(1)->object->transform->Parent(), second->box);
    ui.Click("btnBuy"); // the copy is on top, so it is clicked
    EXPECT_EQ(second->bought, "3 red apples;");
    EXPECT_EQ(first->bought, "");
    EXPECT_EQ(first->ticker->ticks + second->ticker->ticks, 0) << "what code added stays with the original";
}

TEST_F(TemplatesTest, ScenesAndSettingsNeedNoScreen)
{
    World server;
    const auto yard = templates.Make("Yard", server);
    const auto gate = yard->transform->Find("Gate");
    EXPECT_EQ(gate->transform->position, glm::vec3(1, 2, 3));
    EXPECT_EQ(gate->Find<Ticker>()->every, 2);
    EXPECT_TRUE(server.FindTagged("Door").empty()) << "hidden";
    gate->Active(true);
    EXPECT_EQ(server.FindTagged("Door").size(), 1u);
    const auto songs = templates.Data<Music>("Songs");
    EXPECT_EQ(songs->track.at(0).volume, 0.8f);
    EXPECT_EQ(songs->track.at(1).file, "storm");
    EXPECT_EQ(templates.Setting<float>("Nowhere", Class::Of<Ticker>(), "every"), nullptr) << "there is no such template";
}

TEST_F(TemplatesTest, WhatFillsCanStayAwayFromOneSide)
{
    const auto frame = ui.AddChild<Box>(), inner = frame->AddChild<Box>();
    frame->at = layout::Anchor::Read("top left");
    frame->w = 300, frame->h = 200;
    inner->y = 50;
    for (const auto& [at, top, height] :
        std::vector<std::tuple<const char*, float, float>> { { "fill", 50, 100 }, { "fill bottom", 50, 150 }, { "fill top", 0, 150 } }) {
        inner->at = layout::Anchor::Read(at);
        EXPECT_EQ(inner->at.Write(), at);
        world.Frame(0.01);
        EXPECT_EQ(inner->Place().y, top) << at;
        EXPECT_EQ(inner->Place().h, height) << at;
    }
}

TEST_F(TemplatesTest, ATextThatSharesACentredRowStaysInIt)
{
    const auto row = ui.AddChild<Row>();
    row->at = layout::Anchor::Read("top left");
    row->w = 300;
    row->align = layout::Align::Center;
    row->AddChild<Box>()->w = 180;
    const auto text = row->AddChild<Label>();
    text->w = layout::Size::Read("*");
    text->wrap = true;
    text->text = "More lines beside the box than there would be in the whole row";
    world.Frame(0.01);
    EXPECT_GT(text->Place().h, 60);
    EXPECT_EQ(text->Place().y, row->Place().y);
    EXPECT_EQ(text->Place().h, row->Place().h);
}

TEST_F(TemplatesTest, ALongNameLeavesTheBadgeBesideItAlone)
{
    const auto row = ui.AddChild<Row>();
    row->w = 160;
    const auto badge = row->AddChild<Label>(), name = row->AddChild<Label>();
    badge->frame = "card";
    badge->text = "Lv. 88";
    const float wanted = badge->Wanted().x;
    name->text = "Somebody with a long name";
    world.Frame(0.01);
    EXPECT_EQ(badge->Place().w, wanted);
    EXPECT_NEAR(name->Place().w, 160 - wanted, .1);
}

TEST_F(TemplatesTest, MistakesNameFileAndLine)
{
    const std::pair<const char*, const char*> cases[] = {
        { "<Lable/>", "x.xml:2: there is no widget, class or template 'Lable'" },
        { "<Label txet='a'/>", "x.xml:2: Label has no attribute 'txet'" },
        { "<Label w='wide'/>", "x.xml:2: w=\"wide\": 'wide' is no number" },
        { "<Label font='huge'/>", "x.xml:2: font=\"huge\": the theme has no font 'huge'" },
        { "<Box frame='golden'/>", "x.xml:2: frame=\"golden\": the theme has no frame 'golden'" },
        { "<Box tint='purpel'/>", "x.xml:2: tint=\"purpel\": the theme has no colour 'purpel'" },
        { "<Box flow='diagonal'/>", "x.xml:2: flow=\"diagonal\": 'diagonal' is none of: Layer, Row, Column, Grid" },
        { "<Box look='shiny'/>", "x.xml:2: the theme has no look 'shiny'" },
        { "<Button click='OnByu'/>", "x.xml:2: no class around it describes an operation 'OnByu'" },
        { "<Button click=\"OnBuy('many', 'x')\"/>", "x.xml:2: OnBuy: 'many' is no number" },
        { "<Slider id='btnBuy'/>", "x.xml:2: ShopPanel.btnBuy: Slider of 'btnBuy'" },
        { "<Button id='btnBuy'/>", "x.xml:1: nothing fills ShopPanel.gold" },
        { "<Self/>", "x.xml:1: the template 'Self' contains itself" },
        { "<Row>", "x.xml:2: Start-end tags mismatch" },
    };
    for (const auto& [element, message] : cases) {
        Templates wrong;
        const std::string error = ErrorOf([&, element = element] {
            wrong.LoadText("x.xml", fmt::format("<View name='Self' class='ShopPanel'>\n{}</View>", element));
            wrong.Make("Self", ui);
        });
        EXPECT_EQ(error.substr(0, std::string_view(message).size()), message) << element;
    }
    EXPECT_EQ(ui.transform->ChildCount(), 0u) << "nothing is left of them";
    Templates wrong;
    EXPECT_EQ(ErrorOf([&] { wrong.LoadText("z.xml", "<Templates>\n<Box name='A'/>\n<Box name='A'/></Templates>"); }),
        "z.xml:3: there is a template 'A' already, at z.xml:2");
    wrong.LoadText("y.xml", "<Data name='M' class='Music'>\n<track flie='x'/></Data>");
    EXPECT_EQ(ErrorOf([&] { wrong.Data<Music>("M"); }), "y.xml:2: there is no member 'flie'");
}

TEST_F(TemplatesTest, AThemeNamesItsMistakes)
{
    const std::pair<const char*, const char*> cases[] = {
        { "<Frame name='a' filll='red'/>", "t.xml:2: theme::Frame has no field 'filll'" },
        { "<Frame name='a' corner='roud'/>", "t.xml:2: corner: 'roud' is none of: Round, Cut, Scoop" },
        { "<Font name='a' size='big'/>", "t.xml:2: size: 'big' is no number" },
        { "<Font name='a' base='b'/>", "t.xml:2: the theme has no font 'b'" },
        { "<Color name='a' value='#12'/>", "t.xml:2: '#12' is no colour" },
        { "<Backdrop name='a'><Sun/></Backdrop>", "t.xml:2: a backdrop has no element 'Sun'" },
        { "<Font name='a' file='nowhere.ttc' color='#ffffff'/>", "t.xml:2: there is no font file nowhere.ttc in /usr/share/fonts" },
        { "<Fraem/>", "t.xml:2: a theme has no 'Fraem'" },
        { "<Color name='a' value='#123'/><Shape name='a'/>\n<Color name='a' value='#456'/>",
            "t.xml:3: there is a Color 'a' already, at t.xml:2" },
    };
    const std::string file = testing::TempDir() + "t.xml";
    for (const auto& [element, message] : cases) {
        std::ofstream(file) << "<Theme>\n" << element << "</Theme>";
        theme::Theme theme;
        EXPECT_EQ(ErrorOf([&] { theme.Load(file); }), message);
    }
}

TEST_F(TemplatesTest, AThemeMayStandInSeveralFiles)
{
    const std::filesystem::path folder = testing::TempDir() + "themes";
    for (const auto& [place, element] : std::map<std::string, std::string> { { "app/mail/ui", "<Color name='stamp' value='red*0.5'/>" },
             { "ui", "<Color name='red' value='#ff0000'/>" }, { "app", "<Color name='unread' value='#00f'/>" } }) {
        std::filesystem::create_directories(folder / place);
        std::ofstream(folder / place / "theme.xml") << "<Theme>\n" << element << "</Theme>";
    }
    auto files = theme::Theme::FilesBelow(folder);
    theme::Theme theme, merged;
    theme.Load(files);
    EXPECT_EQ(theme.ColorOf("stamp").Write(), "#800000ff");
    EXPECT_THROW(theme.ColorOf("unread"), std::invalid_argument) << "only folders named ui are searched";
    merged.LoadText("all", theme::Theme::Merge(files));
    EXPECT_EQ(merged.ColorOf("stamp"), theme.ColorOf("stamp"));
    merged.LoadText("codes", "<Theme><Color name='#a5acff' value='#00ff00'/></Theme>");
    EXPECT_EQ(merged.ColorOf("#A5ACFF").Write(), "#00ff00ff") << "a code may stand for a colour of the theme";
    files.push_back({ "more.xml", "<Theme><Color name='red' value='#f00'/></Theme>" });
    EXPECT_EQ(ErrorOf([&] { theme.Load(files); }), "more.xml:1: there is a Color 'red' already, at " + files[0].name + ":2");
}

TEST_F(TemplatesTest, EveryTemplateOpensAndDraws)
{
    Window window(ui, Screen::Plain);
    for (const std::string& name : templates.Names()) {
        if (name == "Songs" || name == "NameTags" || name == "Fight")
            continue; // these aren't screens, or need the 3D town
        const auto made = templates.Make(name, ui);
        world.Frame(0.02);
        window.Draw();
        made->Destroy(When::Now);
    }
}
