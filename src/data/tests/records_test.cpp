#include "data/base/keys.h"
#include "data/base/recordlist.h"

#include "platform/orderedmap.h"
#include "platform/guard.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

struct User_sample : Record<User_sample> {
    int32_t id = 0;
    int64_t coins = 0;
    std::string name;
    std::vector<std::string> parts;
    int32_t renamed = 0;
    int32_t updates = 0;
};

RECORD(User_sample)
{
    REQUIRED(ParsedInt, id);
    KEYS(Long, coins);
    THEN(++self.updates);
    KEYS(Text, name);
    KEY("list", List, parts);
    KEYS(Int, renamed);
}

TEST(Records, RowsRefreshTheirRecordInPlace)
{
    RecordList<User_sample> list;
    list.Load(json::parse(R"([{"id":"1","coins":5000000000,"name":"Anna","list":",3,,4"},{"id":2}])"));
    const Ptr<User_sample> anna = list.Find(1);
    list.Load(json::parse(R"({"name":"Bo","id":1,"coins":7})"));
    EXPECT_EQ(list.size(), 2u);
    EXPECT_EQ(anna->name, "Bo");
    EXPECT_EQ(anna->coins, 7);
    EXPECT_EQ(anna->updates, 2);
    EXPECT_EQ(anna->parts, (std::vector<std::string> { "3", "4" }));
    EXPECT_EQ(json::serialize(ToJson(*anna)), R"({"id":1,"coins":7,"name":"Bo","parts":["3","4"],"renamed":0})");

    list.Remove(1);
    EXPECT_EQ(list.Find(1), nullptr);
    EXPECT_EQ(list[0]->id, 2);
}

TEST(Records, AWrongRowIsReportedAndCostsNoOther)
{
    RecordList<User_sample> list;
    std::string reported;
    onFailure = [&](const Failure& failure) { reported = failure.operation + ": " + failure.cause; };
    list.Load(json::parse(R"([{"id":1,"coins":1,"name":"Anna"},{"id":2,"coins":"7"},null,{"id":3,"coins":3,"name":"Bo"}])"));
    list.Load(json::value());
    onFailure = nullptr;
    EXPECT_EQ(list.size(), 2u);
    EXPECT_EQ(list[1]->name, "Bo");
    EXPECT_FALSE(reported.empty());
}

TEST(Records, AWrongRowKeepsWhatCameBeforeTheFaultAndAddsNoRecord)
{
    RecordList<User_sample> list;
    const auto error = [&](const char* row) {
        try {
            list.Load(RowOf(json::parse(row)));
            return std::string();
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
    };
    EXPECT_EQ(error(R"({"id":1,"coins":"7"})"), "User_sample.coins: a text where a whole number belongs");
    EXPECT_EQ(error("3"), "a whole number where an object belongs");
    EXPECT_TRUE(list.empty());

    EXPECT_EQ(error(R"({"id":1,"coins":1,"name":"Anna"})"), "");
    EXPECT_EQ(error(R"({"id":1,"coins":2,"name":3,"renamed":5})"), "User_sample.name: a whole number where a text belongs");
    EXPECT_EQ(list[0]->coins, 2);
    EXPECT_EQ(list[0]->renamed, 0);
    EXPECT_ANY_THROW(list[0]->SetData(json::object { { "name", "Bo" } })) << "a required key is missing";
}

TEST(Records, EachKeyFillsOneMemberOfItsOwn)
{
    for (const RecordClass* each : RecordClass::All()) {
        std::set<std::string_view> names;
        std::set<ptrdiff_t> places;
        for (const RecordKey& key : each->keys) {
            EXPECT_TRUE(names.insert(key.name).second) << each->name << "." << key.name;
            EXPECT_TRUE(places.insert(key.offset).second) << each->name << "." << key.name;
        }
    }
}

TEST(Records, OrderedMapsAreWalkedAsTheyWereFilled)
{
    OrderedMap<std::string, int> map { { "b", 1 }, { "a", 2 }, { "c", 3 } };
    map["b"] = 4;
    map["d"];
    map.Remove("a");
    std::string walked;
    for (const auto& [key, value] : map)
        walked += fmt::format("{}{} ", key, value);
    EXPECT_EQ(walked, "b4 c3 d0 ");
    EXPECT_EQ(map.At("c"), 3);
    EXPECT_EQ(map.Find("a"), nullptr);
}
