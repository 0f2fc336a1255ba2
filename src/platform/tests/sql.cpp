#include "platform/sql/database.h"

#include <gtest/gtest.h>

namespace {

struct Coin {
    int32_t id = 0;
    int64_t weight = 7;
    float purity = 0;
    double value = 0;
    bool rare = false;
    std::string name = "unnamed";
    std::vector<int32_t> years;
    int32_t polished = 0;
    int32_t Shine() const { return polished; }
    void Shine(int32_t value) { polished = value * 2; }
};

std::filesystem::path Scratch(std::string_view name)
{
    const auto file = std::filesystem::path(testing::TempDir()) / name;
    std::filesystem::remove(file);
    return file;
}

}

DESCRIBE(Coin, id, weight, purity, value, rare, name, years, Shine)

TEST(Sql, ColumnsFillTheMembersOfTheirNames)
{
    sql::Database coins(Scratch("coins.db"), sql::Database::Open::ToWrite);
    coins.Run("CREATE TABLE coin (id TEXT, weight, purity REAL, value, rare, name, years, Shine, mint)");
    coins.Run("INSERT INTO coin VALUES ('5', 5000000000, 0.5, 1.25, 1, ?, '1901,1902', 3, 'Harbour')", { "O'Neil \xC2\xA3" });
    coins.Run("INSERT INTO coin VALUES (6, NULL, NULL, NULL, 0, NULL, NULL, NULL, NULL)");
    const Ptr<Coin> full = coins.First<Coin>("SELECT * FROM coin WHERE name = ?", { "O'Neil \xC2\xA3" });
    EXPECT_EQ(json::serialize(ToJson(full)),
        R"({"id":5,"weight":5000000000,"purity":5E-1,"value":1.25E0,"rare":true,"name":"O'Neil £","years":[1901,1902],"Shine":6})");
    const Ptr<Coin> bare = coins.Select<Coin>("SELECT * FROM coin").at(1);
    EXPECT_EQ(bare->id, 6);
    EXPECT_EQ(bare->weight, 7); // a null in the table doesn't change the member
    EXPECT_EQ(bare->name, "unnamed");
    EXPECT_FALSE(coins.First<Coin>("SELECT * FROM coin WHERE id = ?", { 99 }));
}

TEST(Sql, SaysWhatIsWrongAndGoesOn)
{
    const auto file = Scratch("wrong.db");
    EXPECT_THROW(sql::Database { file }, std::runtime_error); // opening a file for reading doesn't create it
    {
        sql::Database made(file, sql::Database::Open::ToWrite);
        made.Run("CREATE TABLE coin (id)");
        made.Run("INSERT INTO coin VALUES (1)");
    }
    sql::Database coins(file);
    for (const auto& [text, reason] : std::initializer_list<std::pair<const char*, const char*>> {
             { "SELECT age FROM coin", "no such column: age" }, { "SELECT id FROM coin WHERE id = 'x", "unrecognized token" },
             { "SELECT id FROM coin; DELETE FROM coin", "one statement at a time" }, { "SELECT id FROM coin WHERE id = ?", "0 values" },
             { "DELETE FROM coin", "readonly" }, { "", "one statement" } }) {
        try {
            coins.Run(text);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
}
