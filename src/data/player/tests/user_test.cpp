#include "data/player/port.h"

#include "data/player/records.h"
#include "testing/ports.h"

namespace {

class UserPortListener : public Component {
public:
    void OnRecord() { heard += "record "; }
    void OnLoaded(const Ptr<User>&, const json::value& loaded) { heard += json::serialize(loaded); }

    std::string heard;
};

}
DESCRIBE(UserPortListener)

TEST_F(PortsTest, TheFirstUserIsToldOnceAndLaterOnesTwice)
{
    const auto listener = world.Create("Listener")->Add<UserPortListener>();
    DataPort::Reset();
    DataPort::user->onValueChanged.Add(*listener, &UserPortListener::OnRecord);
    DataPort::user->OnValueChanged.Add(*listener, &UserPortListener::OnLoaded);
    Load(R"({ "user": { "uid": 1 } })");
    const auto user = DataPort::user->GetUser();
    Load(R"({ "updateUser": { "lv": 2 }, "teachID": 5 })");
    EXPECT_EQ(listener->heard, R"({"uid":1}record {"lv":2})");
    EXPECT_EQ(DataPort::user->GetUser(), user);
    EXPECT_EQ(user->lv, 2);
    EXPECT_EQ(user->teachID, 5);
}

TEST_F(PortsTest, MainMissionsOpenFeatures)
{
    const struct {
        const char* marks;
        int32_t type, mission;
        bool isOpen;
    } cases[] = {
        { "0|1005", 4, 1004, true }, // the player has passed mission 1004
        { "0|1005", 4, 1006, false }, // the player hasn't reached mission 1006
        { "0|1005", 3, 1005, false }, // MissionDone, but the mission isn't done
        { "1|1005", 3, 1005, true },
        { "0|1005", 4, 1005, true },
        { "0|1005", 2, 1005, false }, // MissionTaken, but no mission has been taken
        { "", 4, 1001, false },
    };
    for (const auto& each : cases) {
        Load(fmt::format(R"({{ "updateUser": {{ "mid": "{}" }} }})", each.marks));
        EXPECT_EQ(DataPort::user->IsMissionOpenFun(each.type, each.mission, false), each.isOpen)
            << each.marks << " " << each.type << " " << each.mission;
    }
    Load(
        R"({ "updateUser": { "mid": "0|1060" }, "user_mission": { "id": 1, "uid": 7, "mid": 1060, "progress": 0, "status": 0, "isReceive": true } })");
    EXPECT_TRUE(DataPort::user->IsMissionOpenFun(2, 1060, false));
    EXPECT_TRUE(DataPort::user->HasMid(2, 1060));
    EXPECT_FALSE(DataPort::user->HasMid(3, 1060));
}
