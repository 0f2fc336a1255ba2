#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/equipment/screens/artifacts/disk.h"
#include "features/equipment/screens/artifacts/point.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"

namespace {

class ArtifactSoulTest : public PortsTest {
protected:
    ArtifactSoulTest()
    {
        Load(R"({ "baseInit": { "gainSoulSpeed": 360 }, "updateUser": { "soul": 100, "soulTime": 1800000000, "saveSoul": 0 } })");
        LoadArtifact(0, 0);
        // The test decides when the server answers.
        SocketController::answersOffline
            = [this](std::string_view name, const json::object& params, const SocketController::Answered& done) {
                  sent.push_back(fmt::format("{} {}", name, json::serialize(params.at("number"))));
                  answer = done;
                  return true;
              };
    }
    static void LoadArtifact(int32_t soul, int32_t slv)
    {
        Load({ { "user_artifact",
            { { "id", 1 }, { "uid", 7 }, { "aid", 1 }, { "lv", 2 }, { "spec", "0,0,0,0,0,0,0,0" }, { "soul", soul }, { "slv", slv },
                { "luck", 0 } } } });
    }
    void Feed(int steps)
    {
        for (int i = 0; i < steps; ++i)
            port.FeedSoul(port.GetUserAritfact(1));
        port.ReportSoul();
    }

    Port_Artifact& port = *DataPort::artifact;
    const User& user = *DataPort::user->data;
    std::vector<std::string> sent;
    SocketController::Answered answer;
};

}

TEST_F(ArtifactSoulTest, StepsThatAreFedMeanwhileFollowTheReport)
{
    Feed(2);
    Feed(1);
    EXPECT_EQ(sent, std::vector<std::string> { "Artifact.update_soul 2" });
    // The server has counted two steps of five points each.
    Load(R"({ "updateUser": { "soul": 90 } })");
    LoadArtifact(10, 0);
    std::exchange(answer, nullptr)({});
    EXPECT_EQ(sent.back(), "Artifact.update_soul 1");
    EXPECT_EQ(user.soul, 85);
    EXPECT_EQ(port.GetUserAritfact(1)->soul, 15);
}

TEST_F(ArtifactSoulTest, SoulGrowsAlsoWhenSecondsAreMissed)
{
    Now(1'800'000'000 + 2 * 360 + 7);
    EXPECT_TRUE(port.RecoverSoul());
    EXPECT_EQ(user.soul % 100, 12) << "six for each of two intervals at this VIP level";
    EXPECT_EQ(user.soulTime, 1'800'000'000 + 2 * 360);
    EXPECT_FALSE(port.RecoverSoul());
}

TEST_F(ArtifactSoulTest, StagesCountTowardsTheSlots)
{
    Enter("beginner");
    server::Player& player = client.game.Find("beginner");
    player.Did("clear user_copy", 5, 101);
    const json::object& sums = player.Record("user_mission_addup");
    EXPECT_EQ(sums.at("copy"), 5);
    EXPECT_EQ(sums.at("monster"), 45) << "nine in each";
}

TEST_F(ArtifactSoulTest, PointsAreShownAlsoIfTheScreenWasHiddenWhenTheArtifactCame)
{
    Load(R"({ "user_artifact": [{ "id": 1, "uid": 7, "aid": 1, "lv": 1, "spec": "2,1,0,0,0,0,0,0" }] })");
    client.ui->Shown(false);
    const auto tab = templates.Make<SuperEquipADController>("SuperEquipAD", *client.ui);
    tab->SetData(port.GetUserAritfact(1), /*isShow=*/true);
    client.ui->Shown(true);
    std::string chosen;
    for (const auto& point : tab->object->FindAll<SuperEquipPointCell>())
        chosen += point->object->transform->Find("toggle")->Find<Widget>()->Shown() ? 'x' : '.';
    EXPECT_EQ(chosen, ".x......") << "the first that can be activated";
}
