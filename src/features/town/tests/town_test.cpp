#include "features/town/model/localrolecreater.h"
#include "testing/players.h"
#include "features/town/screens/townnames.h"
#include "features/town/screens/townsfolk.h"
#include "ui/framework/main/maincontroller.h"

#include <gtest/gtest.h>

namespace {

class TownTest : public testing::Test {
protected:
    TownTest()
    {
        tour::Enter(run, "known");
        client = &run.TheClient();
    }

    void Tap(glm::vec3 place)
    {
        const glm::vec2 at = client->world.Find<stage::Set>()->Seen().OnScreen(place);
        client->ui->Down(0, at);
        client->Pass(0.1);
        client->ui->Up(0, at);
    }
    static glm::vec3 Role() { return Quorl2::Walk::LocalRoleCreater::role->position; }

    const Tour::Settings settings;
    tour::Run run { settings };
    Client* client = nullptr;
};

}

TEST_F(TownTest, TheRoleWalksToWhereAFingerPressesAndRoundTheFountain)
{
    const glm::vec3 fountain(0, 0, -3.5f), behind(0.4f, 0, -8);
    Tap(behind);
    float nearest = 99;
    const bool isThere = client->PassUntil(
        [&] {
            nearest = std::min(nearest, glm::distance(Role(), fountain));
            return glm::distance(Role(), behind) < 0.3f;
        },
        10);
    EXPECT_TRUE(isThere) << Role().x << ' ' << Role().z;
    EXPECT_GT(nearest, 2.2f);
}

TEST_F(TownTest, AScreenEndsTheWay)
{
    Tap({ 0.4f, 0, -8 });
    client->Pass(0.2);
    MainController::OpenUI("Options");
    client->Pass(0.1);
    const glm::vec3 place = Role();
    client->Pass(1);
    EXPECT_EQ(Role(), place);
}

TEST_F(TownTest, TownsfolkWhoAreTappedTalkWhenTheRoleComes)
{
    const auto folk = client->world.Find<stage::Set>()->object->FindAll<TownNpc>();
    const auto quill = *std::ranges::find(folk, 3, [](const auto& npc) { return npc->nid; });
    Tap(quill->transform->position + glm::vec3(0, 1, 0));
    EXPECT_TRUE(client->PassUntil([&] { return quill->object->Find<PersonName>()->words.find("one about you") != std::string::npos; }, 10));
    EXPECT_LT(glm::distance(Role(), quill->transform->position), 2.1f);
    EXPECT_TRUE(client->PassUntil([&] { return quill->object->Find<PersonName>()->words.empty(); }, 10));
}
