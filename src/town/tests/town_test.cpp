#include "core/above/town.h"
#include "core/application.h"
#include "data/base/dataport.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/port.h"
#include "data/options/gamesetting.h"
#include "net/socketcontroller.h"
#include "platform/audio/mixer.h"
#include "platform/stage/set.h"
#include "platform/ui/keymap.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/people.h"
#include "servers/tests/gametest.h"
#include "testing/players.h"
#include "town/scene/controllernode.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "town/scene/worldmap.h"
#include "town/screens/townnames.h"
#include "town/talk/npctalk.h"
#include "town/walk/crowd.h"
#include "town/walk/movecontrol.h"
#include "town/walk/navmove.h"
#include "town/walk/npcctrl.h"
#include "town/walk/walkserverapi.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/personmodel.h"
#include "ui/common/persons/personname.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"

#include <gtest/gtest.h>

#include <set>

using Quorl2::Walk::LocalRoleCreater;
using Quorl2::Walk::NPCCtrl;
using Quorl2::Walk::Net::RemoteRoles;
using Quorl2::Walk::Net::WalkData;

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
    static glm::vec3 Role() { return LocalRoleCreater::role->WorldPosition(); }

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
            return glm::distance(Role(), behind) < 0.4f;
        },
        10);
    EXPECT_TRUE(isThere) << Role().x << ' ' << Role().z;
    EXPECT_GT(nearest, 2.2f);
}

/// The talk areas of two NPCs may overlap. The space key must talk to the one who is near.
TEST_F(TownTest, WhoeverStandsNearCanBeTalkedToWithTheSpaceKey)
{
    const auto stand = [&](glm::vec3 place) {
        LocalRoleCreater::singleton()->Mover()->PutAt(place, glm::quat(1, 0, 0, 0));
        client->Pass(0.5);
    };
    stand({ 2.6f, 0, -13.6f }); // inside the areas of the clerk and the warden
    stand({ 3.2f, 0, -16.2f }); // only inside the warden's area
    EXPECT_FALSE(NpcTalkV2::isOpenIng());
    client->ui->Pressed(Key::Space);
    EXPECT_TRUE(client->PassUntil([] { return NpcTalkV2::isOpenIng(); }, 5)) << "after the last steps";
}

TEST_F(TownTest, AWalkForAMissionOutlastsTheFilmsOfTheTownsOnItsWay)
{
    bool isThere = false;
    above::town->WalkToNpc(9, New<NpcMissionVO>(DataPort::mission->GetCurrDoMission()), [&](const auto&) { isThere = true; });
    bool& areOff = client->world.Get<Popups>().areOff;
    for (const char* town : { "scene_2", "scene_3" }) {
        // Cutscenes are played at the portals; other pop-ups are switched off.
        client->PassUntil([&] { return !(areOff = std::abs(Role().x) < 12); }, 60);
        ASSERT_TRUE(client->PassUntil([&] { return ControllerScene::curSceneType == town; }, 60)) << Role().x << ' ' << Role().z;
        client->Pass(1);
        areOff = true;
        run.Do({ "listen" });
    }
    EXPECT_TRUE(client->PassUntil([&] { return isThere; }, 60)) << Role().x << ' ' << Role().z;
    EXPECT_EQ(client->world.Get<audio::Mixer>().NowPlaying("PlaylistController"), "StarwatchDay");
}

/// Whoever has gone elsewhere meanwhile doesn't begin to walk there.
TEST_F(TownTest, AnotherTownOnTheMapEndsTheWay)
{
    LocalRoleCreater::gotoNpc("9", New<NpcMissionVO>(DataPort::mission->GetCurrDoMission()));
    client->Pass(0.5);
    ASSERT_TRUE(LocalRoleCreater::IsOnItsWay());
    ControllerMap::Travel("2", /*showsFilm=*/false);
    ASSERT_TRUE(client->PassUntil([&] { return ControllerScene::curSceneType == "scene_2"; }, 20));
    client->Pass(1);
    EXPECT_FALSE(LocalRoleCreater::IsOnItsWay());
}

/// None of the story's people is at the chest hunt.
TEST_F(TownTest, AWayToSomebodyBeginsAtTheChestHunt)
{
    const std::string warden = LocalRoleCreater::npcCopy;
    run.Do({ "open", "NetBattleEntrance" });
    run.Do({ "step", "1" });
    for (int times = 0; times < 3; ++times)
        run.Do({ "drag", "modes", "-1000", "0" });
    run.Do({ "step", "2" });
    run.Do({ "click", "Chest Hunt" });
    run.Do({ "wait", "GulfTreasure", "60" });
    run.Do({ "step", "2" });
    ASSERT_FALSE(ControllerScene::IsTown());
    bool isThere = false;
    LocalRoleCreater::gotoNpc(warden, New<NpcMissionVO>(DataPort::mission->GetCurrDoMission()), [&](const auto&) { isThere = true; });
    EXPECT_FALSE(isThere);
    EXPECT_TRUE(client->PassUntil([&] { return isThere; }, 60));
    EXPECT_TRUE(ControllerScene::IsTown());
}

/// "Stages" may be pressed in the moment in which a page covers the town.
TEST_F(TownTest, NobodyWalksBehindAPage)
{
    run.Do({ "open", "Options" });
    bool isThere = false;
    LocalRoleCreater::gotoNpc(LocalRoleCreater::npcCopy, {}, [&](const auto&) { isThere = true; });
    EXPECT_TRUE(isThere);
}

TEST_F(TownTest, ThePlaceIsSavedWhenThePlayerClosesTheGame)
{
    LocalRoleCreater::singleton()->Mover()->PutAt({ 2, 0, -8 }, glm::quat(1, 0, 0, 0));
    client->world.Get<Application>().closing();
    const auto isSaved = [this] { return client->game.Find("known").Record("user")["pos"] == "2|0|-8|0|0|0|scene_1"; };
    EXPECT_TRUE(client->PassUntil(isSaved, 5));
}

/// A screen that covers the town switches its fog off. A battle that is started from there must have fog again.
TEST_F(TownTest, AFightThatBeginsFromAPageHasItsFog)
{
    using M::Settings::GameSetting;
    GameSetting::IsFog(true);
    run.Do({ "open", "Bag" });
    run.Do({ "step", "1" });
    EXPECT_FALSE(GameSetting::SceneFog());
    run.Do({ "battle", "stage", "101" });
    EXPECT_TRUE(GameSetting::SceneFog());
}

/// When a window or message covers the town, the character must stop, however it was moved, and keys must not move it.
TEST_F(TownTest, AWindowEndsTheWay)
{
    const std::pair<const char*, std::function<void()>> windows[] { { "Options", [] { MainController::OpenUI("Options"); } },
        { "TipExplain", [] { TipPort::ViewExplain(5); } } };
    for (const auto& [name, open] : windows) {
        Tap({ 0.4f, 0, -8 });
        client->Pass(0.2);
        open();
        client->Pass(0.5);
        const glm::vec3 place = Role();
        keyboard.Press("W", true);
        client->Pass(1);
        EXPECT_EQ(Role(), place) << name;
        MainController::CloseUI(name);
        client->Pass(0.5);
        EXPECT_NE(Role(), place) << "the key is still held after " << name;
        keyboard.Press("W", false);
        client->Pass(0.2);
    }
}

TEST_F(TownTest, OthersAreSeenWhereTheServerSaysAndNamesCarryNoCommands)
{
    const Ref<RemoteRoles> others = client->world.Find<RemoteRoles>();
    const auto count = [&] { return others->object->FindAll<PersonModel>(Look::Everywhere).size(); };
    others->DeleteAll();
    client->Pass(0.1);
    const size_t before = count();
    others->OnRoom({ { "d", "B@77|1|3|0|4|0|a,b,c,d|1|0|90|0|5|F@C@D@|0|9|0^78|2|3|0|4|0||1" } });
    client->Pass(0.1);
    EXPECT_EQ(count(), before + 1); // the second player is in another town
    others->OnRoom({ { "d", "B@77|1|6|0|4|0|0|1|0|90|0|5" } });
    client->Pass(1);
    const auto seen = others->object->FindAll<PersonName>().back();
    EXPECT_EQ(seen->text, "F@C@D@");
    EXPECT_NEAR(seen->transform->WorldPosition().x, 6, 0.1f);
    others->OnRoom({ { "d", "B@77|C2" } });
    client->Pass(0.1);
    EXPECT_NE(others->object->FindAll<stage::Body>().back()->clip, "idle") << "standing still ended the blow";
    const auto body = [&] { return others->object->FindAll<stage::Body>().back()->look.text; };
    const std::string look = body();
    others->OnRoom({ { "d", "B@77|1|6|0|4|0|a,b,c,d|2|0|90|0|5" } });
    client->Pass(0.1);
    EXPECT_EQ(count(), before + 1);
    EXPECT_NE(body().substr(0, 4), look.substr(0, 4)) << "the player has another main role now";
    others->OnLeft({ { "uid", 77 } });
    client->Pass(0.1);
    EXPECT_EQ(count(), before);
}

/// The name of a place is hidden if a character stands in front of it. Then it must not keep room from other names.
TEST_F(TownTest, AHiddenNameLeavesItsRoomToOthers)
{
    const Ref<GameObject> town = client->world.Find<stage::Set>()->object;
    for (const Ref<PersonName>& other : town->FindAll<PersonName>())
        other->isHidden = true;
    const auto add = [&](const char* name, glm::vec3 at) {
        const Ref<GameObject> made = client->world.Create(name, town);
        made->transform->WorldPosition(at);
        made->Add<PersonName>()->text = std::string(name);
        return made;
    };
    // Ann stands in front, Ben behind her, and the place's name between them is just above Ann's.
    const Ref<stage::Body> ann = add("Ann", Role() + glm::vec3(2, 0, 1))->Add<stage::Body>();
    ann->look = "archer";
    add("Harbour", ann->Top() + glm::vec3(0, 0.4f, -0.5f));
    add("Ben", Role() + glm::vec3(2, 0, 0))->Add<stage::Body>()->look = "archer";
    client->Pass(1.5);
    std::set<std::string> shown;
    for (const Ref<Label>& label : client->world.Find<TownNames>()->object->FindAll<Label>())
        if (label->alpha == 1)
            shown.insert(label->text);
    EXPECT_EQ(shown, (std::set<std::string> { "Ann", "Ben" }));
}

/// Residents (simulated players) begin to walk as soon as a player enters the town.
TEST_F(TownTest, OthersHaveTheirOwnBodiesAndClothes)
{
    std::set<std::string> looks;
    client->PassUntil(
        [&] {
            for (const Ref<stage::Body>& other : client->world.Find<RemoteRoles>()->object->FindAll<stage::Body>())
                looks.insert(other->look.text);
            return looks.size() >= 4;
        },
        20);
    EXPECT_GE(looks.size(), 4u);
    const auto count = [&](const char* body) {
        return std::ranges::count_if(looks, [body](const std::string& look) { return look.starts_with(body); });
    };
    EXPECT_GT(count("swordsman"), 0);
    EXPECT_GT(count("mage"), 0) << "the Tide Singers among them";
}

/// Clients move residents in a straight line to their next position, so there must be no obstacle on the way. Residents who are offline
/// aren't in town.
TEST_F(TownTest, ResidentsWalkRoundWhatStandsInTheMiddle)
{
    constexpr glm::vec2 middle(0, -4);
    std::map<int32_t, glm::vec2> last;
    float nearest = 99;
    size_t steps = 0;
    for (int second = 0; second < 60; ++second) {
        client->Pass(1);
        for (server::Player& resident : client->game.Find("known").Everybody()) {
            const json::value* move = resident.IsResident() ? resident.Session("town").if_contains("move") : nullptr;
            if (!move)
                continue;
            EXPECT_TRUE(resident.IsHere());
            const std::vector<std::string> fields = values::SplitAll(std::string(move->as_string()), '|');
            const glm::vec2 to(values::ParseFloat(fields.at(1)), values::ParseFloat(fields.at(3)));
            const auto [from, isFirst] = last.try_emplace(resident.Uid(), to);
            if (from->second == to)
                continue;
            const glm::vec2 way = to - from->second;
            const float share = glm::clamp(glm::dot(middle - from->second, way) / glm::dot(way, way), 0.f, 1.f);
            nearest = std::min(nearest, glm::distance(from->second + way * share, middle));
            EXPECT_NEAR(std::remainder(values::ParseFloat(fields.at(8)) - glm::degrees(std::atan2(way.x, way.y)), 360.f), 0, 5);
            from->second = to;
            ++steps;
        }
    }
    EXPECT_GT(steps, 10u);
    EXPECT_GT(nearest, 5);
}

TEST(TownRecords, AreWrittenShortAndReadWithCare)
{
    WalkData own;
    own.position = { 3, 0.25f, -0.75f };
    own.rotation = { 0, 90, 0 };
    own.moveSpeed = 5;
    EXPECT_EQ(own.Encode(2, "12", "a,b,c,d", ""), "2|3|0.3|-0.8|12|a,b,c,d||0|90|0|5");
    EXPECT_EQ(WalkData::Decode("3000|1|10|0|5|0|a,b,c,d").dress, "a,b,c,d");
    EXPECT_EQ(WalkData::Decode("3001|C4").cmd, "C4");
    for (const char* wrong : { "", "3000|1|10", "3000|1|nan|0|5|0|x", "3000|1|1e30|0|5|0|x" })
        EXPECT_EQ(WalkData::Decode(wrong).uid, "") << wrong;

    // Other clients must be notified when the character isn't at the position that they have extrapolated.
    own.velocity = { 5, 0, 0 };
    Quorl2::Walk::GhostRole ghost;
    ghost.InitData(own);
    own.position.x += 0.6f;
    EXPECT_TRUE(own.IsOutLimit(ghost.moveData()));
    ghost.Update(0.1f);
    EXPECT_FALSE(own.IsOutLimit(ghost.moveData()));

    const LocalRoleCreater::Place place { { 1.5f, 0, -3 }, glm::angleAxis(glm::radians(90.f), glm::vec3(0, 1, 0)) };
    const std::string text = LocalRoleCreater::PlaceText(place, "scene_1");
    ASSERT_TRUE(LocalRoleCreater::ReadPlace(text, "scene_1"));
    EXPECT_EQ(LocalRoleCreater::ReadPlace(text, "scene_1")->position, place.position);
    for (const char* none : { "", "0|0|0", "3|-250|4|0|90|0|scene_1", "3|1|4|0|90|0|scene_2" })
        EXPECT_FALSE(LocalRoleCreater::ReadPlace(none, "scene_1")) << none;
}

TEST_F(TownTest, AScreenOverTheTownHidesOthersUntilItHasGone)
{
    const auto passers = [&] { return client->world.Find<Quorl2::Walk::NPCCreater>()->object->FindAll<stage::Body>().size(); };
    std::set<std::pair<float, float>> places;
    for (const Ref<stage::Body>& passer : client->world.Find<Quorl2::Walk::NPCCreater>()->object->FindAll<stage::Body>())
        places.emplace(passer->transform->WorldPosition().x, passer->transform->WorldPosition().z);
    EXPECT_EQ(places.size(), passers()) << "each has a place of its own";
    const Ref<RemoteRoles> others = client->world.Find<RemoteRoles>();
    others->OnRoom({ { "d", "B@77|1|3|0|4|0|a,b,c,d|1|0|90|0|5|Wren|0|9|0" } });
    client->Pass(0.5);
    ASSERT_GT(passers(), 0u);
    MainController::OpenUI("SelectMap");
    client->Pass(1);
    EXPECT_TRUE(Quorl2::Walk::ControllerNode::inUI());
    EXPECT_EQ(passers() + others->object->FindAll<stage::Body>().size(), 0u);
    MainController::CloseUI("SelectMap");
    client->Pass(1);
    EXPECT_FALSE(Quorl2::Walk::ControllerNode::inUI());
    EXPECT_GT(passers(), 0u);
    EXPECT_GT(others->object->FindAll<stage::Body>().size(), 0u);
}

/// In scenes without a joystick, the character follows the player's finger: around the fountain with NavMove, or straight through it with
/// WalkPoint.
TEST_F(TownTest, PersonsWithoutAStickFollowTheFinger)
{
    const Ref<GameObject> town = client->world.Find<stage::Set>()->object;
    const Ref<PersonModel> walker = PersonModel::CreatePersonModelWalk("Girl", "", town);
    walker->transform->WorldPosition({ 0.4f, 0, 0 });
    walker->object->Add<Quorl2::Walk::NavMove>();
    const Ref<PersonModel> ghost = PersonModel::CreatePersonModelWalk("Girl", "", town);
    ghost->object->Add<Quorl2::Walk::WalkPoint>();
    client->Pass(0.1);
    const glm::vec3 fountain(0, 0, -3.5f), behind(0.4f, 0, -8);
    Tap(behind);
    float walkersNearest = 99, ghostsNearest = 99;
    client->PassUntil(
        [&] {
            walkersNearest = std::min(walkersNearest, glm::distance(walker->transform->position, fountain));
            ghostsNearest = std::min(ghostsNearest, glm::distance(ghost->transform->position, fountain));
            return false;
        },
        6);
    EXPECT_LT(glm::distance(walker->transform->position, behind), 0.5f);
    EXPECT_LT(glm::distance(ghost->transform->position, behind), 0.5f);
    EXPECT_GT(walkersNearest, 2.2f);
    EXPECT_LT(ghostsNearest, 1.f);
}

TEST_F(TownTest, TheRoleShowsWhatItWearsAndRides)
{
    const auto body = Quorl2::Walk::LocalRoleCreater::role->object->Find<stage::Body>();
    EXPECT_TRUE(body->mount.text.starts_with("horse"));
    const auto ask = [&](const char* name, const json::object& params) {
        json::object reply = client->game.Ask("known", name, params).reply;
        SocketController::before(reply);
    };
    ask("Ride.EquipRide", { { "rid", 31 } });
    ask("Dress.EquipDressAndRide", { { "did", "111" } });
    client->Pass(0.5);
    EXPECT_TRUE(body->mount.text.starts_with("lion"));
    EXPECT_EQ(body->look.text.find("wings="), std::string::npos) << "only the coat was kept";
    EXPECT_NE(body->look.text.find("cloth=#c8342c"), std::string::npos);
    ask("Ride.EquipRide", { { "rid", "" } });
    client->Pass(0.5);
    EXPECT_TRUE(body->mount.empty());
}

/// A cheat could fill the town with sixty accounts, each of which was notified of all steps of the others. So a player sees only a limited
/// number of others.
TEST_F(GameServerTest, NobodySeesMoreThanSomeOthersInTown)
{
    std::map<std::string, std::set<std::string>> seen; // the ids of the visible players, by account
    const auto hear = [&](const server::Game::Messages& messages) {
        for (const auto& [account, name, content] : messages) {
            if (name == "SL")
                seen[account].erase(values::TextForm(content.at("uid")));
            else if (const std::string news = values::TextIn(content, "d"); name == "SR" && news.starts_with("B@"))
                seen[account].insert(values::Split(news.substr(2), '|').at(0));
        }
    };
    const auto step = [&](const std::string& who) { hear(game->Tell(game->Find(who), "W.B", { { "d", "1|0|0|0||||0|0|0|2" } })); };
    constexpr size_t most = 45; // including residents
    const std::string ben = std::to_string(Enter("ben").Uid());
    social::MakeFriends(Enter("anna"), game->Find("ben"));
    step("anna");
    for (int i = 0; i < 60; ++i) {
        Enter(fmt::format("cheat{}", i));
        step(fmt::format("cheat{}", i));
    }
    EXPECT_GT(seen["anna"].size(), 30u);
    EXPECT_LE(seen["anna"].size(), most);
    step("ben");
    EXPECT_TRUE(seen["anna"].contains(ben));
    EXPECT_LE(seen["anna"].size(), most);
    EXPECT_LE(seen["ben"].size(), most);
    hear(game->Leave(game->Find("ben")));
    EXPECT_FALSE(seen["anna"].contains(ben));
}

/// Gestures play a sound in the whole town, and 999 flowers are announced to all players. Those of blocked players must be left out.
TEST_F(GameServerTest, WhoeverIsBlockedIsHeardNoMore)
{
    for (const char* each : { "anna", "ben", "cheat" }) {
        Enter(each).Record("user")["vip"] = 15;
        game->Find(each).Give("spar:100000");
        game->Tell(game->Find(each), "W.B", { { "d", "1|0|0|0||||0|0|0|2" } });
    }
    const auto heard = [&] {
        const auto gesture = game->Tell(game->Find("cheat"), "W.A", { { "d", "C4" } });
        const auto flowers = game->Ask("cheat", "Social.giveFlower", { { "fid", game->Find("ben").Uid() }, { "id", 4 } }).messages;
        const auto isHers = [](const auto& message) { return message.account == "anna"; };
        return std::pair(std::ranges::count_if(gesture, isHers), std::ranges::count_if(flowers, isHers));
    };
    EXPECT_EQ(heard(), std::pair(1l, 1l));
    Ask("anna", "Social.addBlack", { { "fid", game->Find("cheat").Uid() } });
    EXPECT_EQ(heard(), std::pair(0l, 0l));
}

/// The characters "|" and "^" separate the fields of messages. They must neither be removed from names nor falsify a message.
TEST_F(GameServerTest, NobodyWalksTheTownAsSomebodyElse)
{
    Enter("anna");
    Enter("Wr|e^n");
    game->Tell(game->Find("anna"), "W.B", { { "d", "1|0|0|0||||0|0|0|2" } });
    const auto news = game->Tell(game->Find("Wr|e^n"), "W.B", { { "d", "1|1|0|0||||0|0|0|2" } });
    const auto hers = std::ranges::find(news, "anna", [](const auto& message) { return message.account; });
    ASSERT_NE(hers, news.end());
    const std::vector<std::string> fields = values::SplitAll(values::TextIn(hers->content, "d"), '|');
    ASSERT_EQ(fields.size(), 16u);
    EXPECT_EQ(fields[12], "Wr｜e＾n");
}
