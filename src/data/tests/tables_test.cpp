#include "core/theworld.h"
#include "data/base/build.h"
#include "data/base/dbmanager.h"
#include "data/base/rows.h"
#include "data/base/table.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "platform/store/folder.h"
#include "platform/text/terms.h"
#include "platform/values/lists.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>
#include <set>

namespace {

class Tables : public testing::Test {
protected:
    /// Builds the tables from these content files: name and text.
    void Build(std::initializer_list<std::pair<const char*, const char*>> files)
    {
        std::filesystem::remove_all(folder);
        for (const auto& [name, text] : files) {
            std::filesystem::create_directories((folder / name).parent_path());
            std::ofstream(folder / name) << text;
        }
        tables::Build(tables::ContentFolders(folder), folder / "tables.db");
    }

    /// Returns the builder's error message about these files, without the path of the test's folder.
    std::string Complaint(std::initializer_list<std::pair<const char*, const char*>> files)
    {
        try {
            Build(files);
            return tables::MergeTexts(tables::ContentFolders(folder));
        } catch (const std::exception& error) {
            std::string said = error.what();
            for (size_t at; (at = said.find(folder.string() + "/")) != said.npos;)
                said.erase(at, folder.string().size() + 1);
            return said;
        }
    }

    World world;
    RunningWorld running { world };
    std::string& language = world.Get<text::Terms>().language;
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("tables-{}", getpid());
};

}

TEST_F(Tables, AreMadeFromTheRowsOfAllFoldersInAllLanguages)
{
    Build({ { "bag/content/base_item.tsv", "id\tname\tquality\tname_lang_hans\n\n7\tWind chime\t3\t风铃\n8\tReed\n" },
        { "shop/content/Base_Item.tsv", "id\tname\n9\tLantern\n" } });
    EXPECT_FALSE(DBH().GetBaseData<Base_item>(7)); // the tables aren't open yet
    DBH().Open(folder / "tables.db");
    for (const auto& [spoken, names] : std::initializer_list<std::pair<const char*, std::vector<std::string>>> {
             { "en", { "Wind chime", "Reed", "Lantern" } }, { "zh-CN", { "风铃", "Reed", "Lantern" } },
             { "zh-TW", { "風鈴", "Reed", "Lantern" } }, { "ko", { "Wind chime", "Reed", "Lantern" } } }) {
        language = spoken;
        std::vector<std::string> found;
        for (const Ptr<Base_item>& item : DBH().SelectDB<Base_item>("base_item", "id>=?", "id", { 7 }))
            found.push_back(item->name);
        EXPECT_EQ(found, names) << spoken;
    }
    EXPECT_EQ(DBH().GetBaseData<Base_item>("7")->quality, 3);
    EXPECT_FALSE(DBH().GetBaseData<Base_item>("7 or 1"));
    EXPECT_EQ(DBH().Count("Base_item", "name=?", { "Reed" }), 1);
    EXPECT_EQ(DBH().Count("base_pet"), 0); // a table without rows exists too
    EXPECT_THROW(DBH().SelectDB("base_nothing"), std::runtime_error);
}

TEST_F(Tables, SayWhereARowIsWrong)
{
    EXPECT_EQ(Complaint({ { "a/content/base_item.tsv", "id\tcolour\n" } }), "a/content/base_item.tsv:1: base_item has no column 'colour'");
    EXPECT_EQ(Complaint({ { "a/content/base_thing.tsv", "id\n" } }), "a/content/base_thing.tsv: there is no such table");
    EXPECT_EQ(
        Complaint({ { "a/content/base_item.tsv", "id\tquality\n7\tgood\n" } }), "a/content/base_item.tsv:2: quality: 'good' is no number");
    EXPECT_EQ(Complaint({ { "a/content/base_item.tsv", "id\n7\n" }, { "b/content/base_item.tsv", "id\n8\n\n7\n" } }),
        "b/content/base_item.tsv:4: base_item has a row 7 already");
    EXPECT_EQ(Complaint({ { "a/content/texts.tsv", "id\ten\tzh\n5\tYes\t是\n" }, { "b/content/texts.tsv", "id\ten\tzh\n5\tAye\t是\n" } }),
        "b/content/texts.tsv:2: text 5 is there already (a/content/texts.tsv:2)");
}

TEST_F(Tables, OutliveADamagedFileAndAWrongQuestion)
{
    Build({ { "a/content/base_item.tsv", "id\tname\n7\tReed\n" } });
    std::ofstream(folder / "damaged.db") << "SQLite format 3, or so it says";
    EXPECT_THROW(DBH().Open(folder / "damaged.db"), std::runtime_error);
    EXPECT_TRUE(DBH().SelectDB("base_item").rows.empty());
    DBH().Open(folder / "tables.db");
    EXPECT_THROW(DBH().SelectFirstDB<Base_item>("base_item", "name='it's'"), std::runtime_error);
    EXPECT_EQ(DBH().SelectFirstDB<Base_item>("base_item", "name!='it''s'")->id, 7);
}

TEST_F(Tables, ANewVersionReplacesTheOldOne)
{
    const auto device = folder / "device";
    const auto version = [&](const char* rows) {
        Build({ { "a/content/base_item.tsv", rows } });
        return store::ReadAll(folder / "tables.db");
    };
    const std::string first = version("id\tname\n7\tReed\n"), second = version("id\tname\tname_lang_hans\n7\tReed\t芦笛\n");
    world.Get<store::Folder>().Use(device);
    language = "zh-CN";
    const auto manager = DB::DBManager::CreateInstance(true);
    manager->Open(first);
    EXPECT_EQ(DBH().GetBaseData<Base_item>(7)->name, "Reed");
    EXPECT_EQ(Rows<Base_item>().Find(7)->name, "Reed");
    manager->ResetData();
    EXPECT_FALSE(DBH().IsOpen());
    manager->Open(second); // has a column that the first version lacks
    EXPECT_EQ(DBH().GetBaseData<Base_item>(7)->name, "芦笛");
    EXPECT_EQ(Rows<Base_item>().Find(7)->name, "芦笛"); // cached rows are read again
    std::ofstream(device / "tables.db") << "torn";
    manager->Open(second);
    EXPECT_EQ(DBH().GetBaseData<Base_item>(7)->name, "芦笛");

    DB::DBManager::isServerMode = true;
    manager->Open(second);
    const auto files = [&] { return std::distance(std::filesystem::directory_iterator(device), {}); };
    EXPECT_EQ(DBH().GetBaseData<Base_item>(7)->name, "芦笛");
    EXPECT_EQ(files(), 1) << "battle servers that are killed would leave their tables";
    manager->object->Destroy();
    world.Frame(.01);
    EXPECT_FALSE(DBH().IsOpen());
    DB::DBManager::CreateInstance(true)->object->Destroy(); // destroyed before it has opened any tables
    world.Frame(.01);
    EXPECT_EQ(files(), 1) << "the player's own tables stay";
}

TEST_F(Tables, TextsFillTheirPlaces)
{
    world.Get<text::Terms>().Read("id\ten\tzh\n1\tLine\\nbreak {0}\t换行 {0}\n2\t#a#b\t\n满级\tHighest level\t\n");
    using M::Language;
    EXPECT_EQ(Language::DebugGet(1), "Line\nbreak {0}");
    EXPECT_EQ(Language::DebugGet(1, { 5 }), "Line\nbreak 5");
    EXPECT_EQ(Language::DebugGet(1, {}), ""); // no value for the placeholder {0}
    EXPECT_EQ(Language::DebugGet(3), "");
    EXPECT_EQ(Language::DebugGet("满级"), "Highest level");
    EXPECT_EQ(Language::DebugGet("没有"), "没有");
    EXPECT_EQ(Language::Get(2, { "x" }), "xab");
    EXPECT_EQ(Language::GetSprite("满级"), "Highest level"); // the name of the picture that shows this text
    language = "zh-TW";
    EXPECT_EQ(Language::DebugGet(1, { "x" }), "换行 x");
}

TEST_F(Tables, WhoPlaysByTouchReadsNothingOfKeys)
{
    auto& terms = world.Get<text::Terms>();
    terms.Read("id\ten\tzh\nhint/run\tRun, or press W\t奔跑，或按W键\nhint/run/touch\tRun\t奔跑\nhint/stop\tStop\t停下\n");
    using M::Language;
    EXPECT_EQ(Language::DebugGet("hint/run"), "Run, or press W");
    // the letters on a French keyboard, by those at the same places of an English one
    terms.keys = { { 'W', 'Z' }, { 'Z', 'W' }, { 'R', 'P' } };
    EXPECT_EQ(Language::DebugGet("hint/run"), "Run, or press Z");
    terms.isTouched = true;
    EXPECT_EQ(Language::DebugGet("hint/run"), "Run");
    EXPECT_EQ(Language::DebugGet("hint/stop"), "Stop");
    language = "zh-TW";
    EXPECT_EQ(Language::DebugGet("hint/run"), "奔跑");
}

/// The sample tables of the game: every table has rows, so that every screen has something to show, and the rows fit their class.
TEST_F(Tables, AllSampleRowsLoad)
{
    tables::UseSource();
    for (const tables::Known& known : tables::All()) {
        const size_t rows = DBH().SelectDB(Class::Of(*known.rows), known.table).size();
        EXPECT_TRUE(rows > 0 || known.table == "base_language") << known.table;
    }
}

/// Rewards and costs in all tables, such as "gold:100,i_1001:5", refer to rows that exist.
TEST_F(Tables, SampleAwardsNameThingsThatExist)
{
    tables::UseSource();
    const std::map<std::string_view, std::string_view> kinds { { "i", "base_item" }, { "e", "base_equip" }, { "ef", "base_equip" },
        { "p", "base_pet" }, { "pf", "base_pet" }, { "wh", "base_pet" }, { "g", "base_gem" }, { "f", "base_rune" }, { "r", "base_ride" },
        { "rf", "base_ride" }, { "d", "base_dress" }, { "ds", "base_dress" }, { "ei", "base_plan_egg_item" } };
    std::set<std::string> asked;
    const auto check = [&](std::string_view table, std::string_view entry) {
        const auto kind = kinds.find(values::EntryOfAll(entry, 0, '_'));
        const std::string id(values::Entry(values::EntryOfAll(entry, 0, ':'), 1, '_'));
        if (kind != kinds.end() && !id.empty() && asked.insert(fmt::format("{} {}", kind->first, id)).second)
            EXPECT_EQ(DBH().Count(kind->second, "id=?", { id }), 1) << entry << " in " << table;
    };
    for (const tables::Known& known : tables::All()) {
        if (known.table == "base_formula")
            continue; // formulas refer to other formulas in the same notation
        for (const json::array& row : DBH().SelectDB(known.table).rows) {
            for (const json::value& cell : row) {
                for (const std::string& group : cell.is_string() ? values::Split(cell.get_string(), '|') : std::vector<std::string>()) {
                    for (const std::string& entry : values::Split(group))
                        check(known.table, entry);
                }
            }
        }
    }
    EXPECT_GT(asked.size(), 100u);
}
