#include "assets/packs/assetbundle.h"
#include "assets/packs/content.h"
#include "assets/packs/sourcepacks.h"

#include "platform/stage/lights.h"
#include "platform/world.h"
#include "platform/audio/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

namespace {

/// Loads all content of the source tree before the tests. A mistake in it makes the run fail.
struct SourcePacks : testing::Environment {
    void SetUp() override { sourcepacks::Use(); }
};
const auto* environment = testing::AddGlobalTestEnvironment(new SourcePacks);

}

/// Writes content files into a temporary folder.
struct ContentTest : testing::Test {
    ContentTest() { std::filesystem::remove_all(folder); }
    ~ContentTest() override { std::filesystem::remove_all(folder); }

    void Write(const std::string& file, std::string_view text) const
    {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("content-{}", getpid());
};

TEST_F(ContentTest, GoesIntoItsPacks)
{
    Write("features/bag/ui/Bag.xml", R"(<Templates>
  <View name="PackTestBag"/>
  <!-- a remark -->
  <Row name="PackTestRow" pack="between"><Label text="1 > 0"/></Row>
  <Scene name="PackTestTown" pack="town/scene_1"/>
  <Data name="PackTestPlan" class="PackPlan" pack="data/plans" any="true"/>
</Templates>)");
    Write("features/bag/content/packs.txt", "pack icon/item any=true lists=0,sprites\n");
    Write("features/bag/content/icon/item/Potion.png", "picture");
    Write("features/bag/content/items.tsv", "id\n");
    const Content content(folder);
    std::map<std::string, std::vector<std::string>> names;
    for (const auto& [name, pack] : content.packs)
        for (const StoredAsset& asset : pack.assets)
            names[name].emplace_back(asset.name);
    EXPECT_EQ(names,
        (std::map<std::string, std::vector<std::string>> { { "town/ui/ui", { "PackTestBag", "PackTestRow" } },
            { "town/scene_1", { "PackTestTown" } }, { "data/plans", { "PackTestPlan" } },
            { "data/content", { "features/bag/content/packs.txt" } }, { "built-in", { "features/bag/content/packs.txt" } },
            { "icon/item", { "Potion" } } }));
    EXPECT_EQ(content.packs.at("icon/item").plan.lists, (std::vector<std::string> { "0", "sprites" }));

    AssetBundle icons("icon/item", PackFile::FromBytes(content.Write("icon/item")));
    EXPECT_EQ(icons.Load<Sprite>("potion")->src, "icon/item/Potion");
    EXPECT_EQ(icons.Load<Sprite>("sword")->src, "icon/item/sword"); // has no file, because the program draws this picture
    EXPECT_FALSE(icons.Load<Template>("Potion"));
    AssetBundle plans("data/plans", PackFile::FromBytes(content.Write("data/plans")));
    EXPECT_TRUE(plans.Load<PackPlan>("PackTestPlan")->any);
    AssetBundle screens("town/ui/ui", PackFile::FromBytes(content.Write("town/ui/ui")));
    World world;
    EXPECT_EQ(screens.Load<Template>("PackTestRow")->Make(world)->name, "PackTestRow");
}

/// Players with another version of the game get the content of their host. A word that their version didn't know once kept them out of the
/// town.
TEST_F(ContentTest, OfALaterVersionCanBeUsed)
{
    const auto pack = [](std::string_view text) {
        return PackFile::FromBytes(PackFile::Write({ { "packtest.txt", AssetKind::Content, {}, {}, text } }));
    };
    std::string mistake;
    AssetBundle("data/content", pack("effect PackTestNew 1\n  Blade wetness=2\nspell PackTest\neffect PackTestOld 1\n  Blade"), &mistake);
    EXPECT_EQ(mistake, "packtest.txt:2: light::Blade has no field 'wetness'");
    EXPECT_TRUE(stage::effects.Has("PackTestOld"));
    AssetBundle("data/content", pack("effect PackTestOld 1\n  Blade")); // other tests read all texts again, which have to be right
    EXPECT_TRUE(stage::effects.Has("Arc"));
}

/// A program replaces its own copy of a text only with one of the same name.
TEST_F(ContentTest, AMovedTextKeepsTheNameThatProgramsKnow)
{
    Write("town/content/packtest.txt", "");
    const Content content(folder);
    const StoredAsset& text = content.packs.at("data/content").assets.at(0);
    EXPECT_EQ(text.name, "features/town/content/packtest.txt");
    EXPECT_EQ(text.file, "town/content/packtest.txt"); // for messages about mistakes
    Write("features/town/content/packtest.txt", "");
    EXPECT_THROW(Content { folder }, std::runtime_error); // one would hide the other
}

TEST_F(ContentTest, TellsWhatStandsTwice)
{
    Write("a/ui/A.xml", R"(<Row name="PackTestTwice"/>)");
    Write("b/ui/B.xml", R"(<Box name="PackTestTwice" pack="fight/ui"/>)");
    try {
        Content content(folder);
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "b/ui/B.xml:1: there is a template 'PackTestTwice' already, at a/ui/A.xml:1");
    }
}

/// The start loads only the packs in some lists. A recording in another one would never be heard.
TEST(SourceContent, RecordingsOfSoundsAreLoadedAtTheStart)
{
    const Content content;
    for (const std::string& name : audio::sounds.Names()) {
        for (const audio::Sound::Take& take : audio::FindSound(name).takes) {
            const auto pack = content.packs.find(take.file.substr(0, take.file.rfind('/')));
            const bool isLoaded = pack != content.packs.end() && std::ranges::count(pack->second.plan.lists, "ununload") > 0;
            EXPECT_TRUE(take.file.empty() || isLoaded) << name;
        }
    }
}
