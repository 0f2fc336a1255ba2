/*
 * Loads two maids, raises the level of one, and checks the bonus, the journey's progress, the
 * successor and the summary of rewards.
 */
#include "data/maids/port.h"
#include "data/maids/records.h"
#include "testing/ports.h"

TEST_F(PortsTest, MaidsBringTheHeroesNewsOnlyWithALevel)
{
    const auto maid = [](int32_t id, int32_t mid, int32_t lv, bool train) {
        return fmt::format(
            R"({{"id":{},"uid":7,"mid":{},"lv":{},"exp":0,"goldlv":0,"giftlv":0,"boxlv":0,"train":{},"ET":{},"status":0,"fightST":0,"ouid":0,"opponent":""}})",
            id, mid, lv, train, train ? 1'800'003'600 : 0);
    };
    Load(fmt::format(R"({{ "user_maid": [{},{}] }})", maid(1, 1, 3, true), maid(2, 2, 0, false)));
    Port_Maid& port = *DataPort::maid;
    const float before = port.GetMaidProperty(port.getAllUserMaids(), true)[0].FightPower();
    // Five of six stages are done if between 1 and 7200 seconds remain, so the end time above
    // depends on the clock of the tests.
    EXPECT_EQ(port.getNumTravel(*port.GetCurrMaid()), 5);
    EXPECT_EQ(port.GetBestNew()->mid, 2) << "what the current one becomes";
    // The call above has filled the cache, so the next check fails if loading a maid doesn't drop
    // it.
    Load(fmt::format(R"({{ "user_maid": {} }})", maid(1, 1, 9, true)));
    EXPECT_GT(port.GetMaidProperty(port.getAllUserMaids(), true)[0].FightPower(), before);
    EXPECT_EQ(port.getAward("gold:100,gift:5,i_1001:1"), (std::array<std::string, 4> { "100", "5", "1", "i_1001:1" }));
    EXPECT_EQ(port.getAward("gold:100,a|b|c,x"), (std::array<std::string, 4> { "100", "0", "4", "x" }));
}
