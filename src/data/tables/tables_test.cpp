/*
 * Checks how the database handle reads rows, against a small database made on the spot: the
 * language picks the column for a name, and keys, counts and unknown tables behave as callers
 * expect.
 */
#include "core/theworld.h"
#include "data/tables/items.h"
#include "data/tables/table.h"
#include "platform/text/terms.h"

#include <gtest/gtest.h>

TEST(Tables, GiveTextsInTheCurrentLanguage)
{
    const auto file = std::filesystem::path(testing::TempDir()) / "tables.db";
    // A file left by an earlier run would make CREATE TABLE fail.
    std::filesystem::remove(file);
    {
        // The inner block closes the writing connection before the same file is opened for
        // reading.
        sql::Database made(file, sql::Database::Open::ToWrite);
        // Most members of Base_item have no column here, and the row is still read.
        made.Run("CREATE TABLE base_item (id, name, name_lang_en, name_lang_vnm, info)");
        made.Run("INSERT INTO base_item VALUES (7, '风铃', 'Wind chime', 'Chuông', 'x')");
    }
    World world;
    const RunningWorld running(world);
    EXPECT_FALSE(DBH().GetBaseData<Base_item>(7)); // not open yet
    DBH().Open(file);
    // "zh-CN" and "ko" have no column of their own and fall back to name. English comes again at
    // the end to show that a switch back takes effect, and the checks below rely on it.
    for (const auto& [language, name] : std::initializer_list<std::pair<const char*, const char*>> {
             { "en", "Wind chime" }, { "zh-CN", "风铃" }, { "vi", "Chuông" }, { "ko", "风铃" }, { "en", "Wind chime" } }) {
        world.Get<text::Terms>().language = language;
        EXPECT_EQ(DBH().GetBaseData<Base_item>(7)->name, name);
    }
    // The English column takes the place of name under that alias, while the Vietnamese one stays
    // an ordinary column.
    EXPECT_EQ(DBH().GetField("base_item"), "`id`,`name_lang_vnm`,`info`,`name_lang_en` as `name`");
    EXPECT_EQ(DBH().GetBaseData<Base_item>("7")->info, "x");
    // The key is compared as one value, so it can't widen the condition to match row 7.
    EXPECT_FALSE(DBH().GetBaseData<Base_item>("7 or 1"));
    // The condition sees the stored name, not the English one, and the table's name may differ in
    // case.
    EXPECT_EQ(DBH().Count("Base_item", "name=?", { "风铃" }), 1);
    EXPECT_THROW(DBH().SelectDB("base_nothing"), std::runtime_error);
}
