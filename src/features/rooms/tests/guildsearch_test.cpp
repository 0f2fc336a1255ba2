#include "data/base/rows.h"
#include "data/records/guildfight.h"
#include "data/tables/guild.h"
#include "features/rooms/screens/guildwar/guildfightmatching.h"
#include "features/rooms/screens/guildwar/guildfightroomview.h"
#include "testing/roomtest.h"
#include "ui/framework/main/maincontroller.h"

namespace {

/// A player who fights for the guild in a team of two, and a mate who has only a line to the rooms.
class GuildSearch : public RoomTest {
protected:
    void OpenARoom()
    {
        GoToTown();
        MainController::OpenUI("GuildFight");
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("awardListCell") != nullptr; }));
        client.Pass(1);
        const auto city = Rows<Base_guild_fight>().First([](const Base_guild_fight& row) { return row.type == 2; });
        MainController::OpenUI(
            "GuildFightPanelRoom", { .data = New<GuildFightMapCell_VO>(city, User_guild_fight_period::Fighting, city->openSort) });
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("noListObj") != nullptr; }));
        client.Pass(1);
        Part<GuildFightRoomView>()->onClickCreate();
        ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    }

    template <class Role> Ref<Role> Part() { return client.ui->object->FindAll<Role>(Look::Everywhere).front(); }
};

}

/// The mate ends the search when the player is lost, who must not look on alone.
TEST_F(GuildSearch, WhoeverIsLostFollowsTheTeamHome)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom());
    const std::string home = mine.Current()->name;
    client.game.Find("anna").Record("user")["gid"] = client.game.Find("known").Has("gid");
    ConnectOther("anna");
    other.Join(home);
    ASSERT_TRUE(AreTogether());
    const int32_t now = Singleton::Instance()->curServerTime();
    Load(json::object { { "user_guild_fight_period", { { "fight_stime", now - 60 }, { "fight_etime", now + 3000 } } } });
    Part<GuildFightMatching>()->ClickToMatch();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name != home; }));
    other.Leave(Leaving::ForGood);
    ASSERT_TRUE(Both([&] { return !other.IsInRoom(); }));
    other.Join(mine.Current()->name);
    ASSERT_TRUE(AreTogether());
    mine.Disconnect(Leaving::ToComeBack);
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
}
