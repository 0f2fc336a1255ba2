#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "testing/ports.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"

namespace {

class Routing : public PortsTest {
protected:
    SocketController::Result Before(std::string_view reply)
    {
        reply_ = json::parse(reply).as_object();
        return SocketController::before(reply_);
    }
    int64_t Gold() const { return DataPort::user->data->gold; }

    Ref<Ui> ui = UIController::Make(world);

private:
    json::object reply_;
};

}

TEST_F(Routing, AnErrorKeepsEverythingButTheClock)
{
    for (const auto& [key, view] : { std::pair("err", "TipDialogTop"), std::pair("err1", "TipSys"), std::pair("syserr", "TipDialogTop") }) {
        const auto result = Before(fmt::format(R"({{ "{}": "No.", "serverTime": 1800000100, "user": {{ "gold": 5 }} }})", key));
        EXPECT_FALSE(result.success);
        EXPECT_EQ(result.error, "No.");
        EXPECT_EQ(Gold(), 1000);
        EXPECT_EQ(Singleton::Instance()->curServerTime(), 1800000100);
        client.Pass(0.3);
        EXPECT_TRUE(UIViewManager::HasPanelActiv(view)) << key;
        Now(1'800'000'000);
    }
    EXPECT_TRUE(Before(R"({ "tipC": "By the way.", "user": { "gold": 5 } })").success);
    EXPECT_EQ(Gold(), 5);
}

TEST_F(Routing, TheLoginReplyWaitsForTheAssets)
{
    SocketController::isUpdateBlock = true;
    EXPECT_TRUE(Before(R"({ "user": { "gold": 7 } })").success);
    EXPECT_EQ(Gold(), 1000);
    SocketController::before(SocketController::updateData);
    EXPECT_EQ(Gold(), 7);
    SocketController::isUpdateBlock = true;
    Before(R"({ "newuser": 1, "user": { "gold": 8 } })"); // a new player without a role goes to the prologue, so this reply isn't held back
    EXPECT_EQ(Gold(), 8);
}

TEST_F(Routing, OneBadKeyCostsNoOther)
{
    EXPECT_TRUE(Before(
        R"({ "user_item": [ { "id": 1, "uid": 7, "iid": 1001, "num": 4 } ], "delectMissions": "x", "user": { "gold": 9 }, "unknownKey": [] })")
            .success);
    ASSERT_EQ(failures.size(), 1u);
    EXPECT_NE(failures[0].find("delectMissions"), std::string::npos);
    failures.clear();
    EXPECT_EQ(Gold(), 9);
    EXPECT_EQ(DataPort::item->GetUserHasNum("i_1001"), 4);
}
