#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "testing/ports.h"

TEST_F(PortsTest, CityResultsBelongToTheBoutInWhichTheyCame)
{
    const auto period = [](int32_t bout) { return fmt::format(R"("user_guild_fight_period": {{ "id": 3, "bout": {} }})", bout); };
    const char* city = R"("user_guild_fight_city": [{ "id": 1, "gid": 5, "city": 2, "point": 4 }])";
    Load(fmt::format("{{ {} }}", city));
    Load(fmt::format("{{ {} }}", period(1)));
    EXPECT_EQ(DataPort::guildFight->getUserCity(2).size(), 1u);
    Load(fmt::format("{{ {} }}", period(2)));
    EXPECT_TRUE(DataPort::guildFight->getUserCity(2).empty());
    Load(fmt::format("{{ {} }}", city));
    EXPECT_EQ(DataPort::guildFight->getUserCity(2).size(), 1u);
}
