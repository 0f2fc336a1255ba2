#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/dress/rules.h"
#include "testing/ports.h"

TEST_F(PortsTest, ALookIsSavedWithoutWhatThePlayerCantHave)
{
    DataPort::dress->Load(json::parse(
        R"([{"id":1,"uid":7,"did":101,"isgain":true,"validtime":-1},{"id":2,"uid":7,"did":111,"isgain":true,"validtime":-1}])"));
    const auto look = [](std::initializer_list<int32_t> ids) {
        DressRules::Look rows;
        for (const int32_t id : ids)
            rows.push_back(DataPort::dress->ListBaseDress.Find(id));
        return rows;
    };
    const auto worn = look({ 101, 111 });
    // 201 can be bought, 211 can't.
    const auto wanted = look({ 211, 201 });
    EXPECT_TRUE(DressRules::IsChanged(wanted, worn));
    EXPECT_FALSE(DressRules::IsChanged(look({ 111, 101 }), worn));
    EXPECT_EQ(DressRules::ToSave(wanted, worn, true), "111,201");
    EXPECT_EQ(DressRules::ToSave(wanted, worn, false), "111,101");
    EXPECT_EQ(DressRules::ToSave({}, worn, true), "") << "all was taken off on purpose";
    EXPECT_EQ(DressRules::ToSave(look({ 211 }), {}, true), "");

    const int32_t end = Singleton::Instance()->curServerTime();
    DataPort::dress->Load(json::parse(fmt::format(R"({{"id":3,"uid":7,"did":113,"isgain":true,"validtime":{}}})", end)));
    EXPECT_EQ(DressRules::ToSave(look({ 101, 113 }), worn, true), "101,111") << "an expired coat doesn't replace the worn one";
    EXPECT_EQ(DressRules::ToSave(look({ 101, 113 }), look({ 113 }), true), "101") << "the worn coat has expired itself";
}
