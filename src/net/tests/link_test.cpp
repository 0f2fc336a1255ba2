#include "core/gamevo.h"
#include "core/log.h"
#include "core/uservo.h"
#include "data/base/build.h"
#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"
#include "net/netchannel.h"
#include "net/request.h"
#include "net/socketserver.h"
#include "platform/random.h"
#include "platform/ui/widgets.h"
#include "testing/game.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"

namespace {

const server::Answers answers {
    { "Test.add", "number number, lang? number, openid text, getDbs? text",
        [](server::Player& player, const json::object& params) -> json::object {
            json::object& notes = player.Notes("test");
            notes["sum"] = (notes.contains("sum") ? notes["sum"].as_int64() : 0) + params.at("number").as_int64();
            player.Push("TestSum", { { "sum", notes["sum"] } });
            return { { "sum", notes["sum"] }, { "asked", params } };
        } },
    { "Test.tell", "",
        [](server::Player& player, const json::object&) -> json::object {
            player.Push("sig_boUser", { { "sigType", "msg" }, { "info", "The market closes soon." } });
            return {};
        } },
    { "Test.refuse", "",
        [](server::Player&, const json::object&) -> json::object { throw server::Refusal({ "Not today.", "今日未开放" }); } },
};

/// A component that sends requests and logs the results.
class Asker : public Component {
public:
    void OnSum(const json::object& reply) { told += fmt::format("{} ", reply.at("sum").as_int64()); }
    void OnRefused(const std::string& error) { told += error + " "; }
    void OnCut() { ++cuts; }
    void OnPress() { ask(); }
    void OnPush(const json::object& push) { pushed += fmt::format("{} ", push.at("sum").as_int64()); }

    std::string told, pushed;
    int cuts = 0;
    std::function<void()> ask;
};

class LinkTest : public GameTest {
protected:
    LinkTest()
    {
        spdlog::set_level(spdlog::level::err); // these tests break connections on purpose, so the warnings are hidden
        client.SignIn("anna");
        tables::UseSource();
        client.game.Ask("anna", "Main.test", { { "name", "Anna" }, { "roleId", 1001 } }); // nobody is answered without a role
    }

    ~LinkTest() override { spdlog::set_level(spdlog::level::info); }

    void Enter()
    {
        SocketController::connectGame([this](const json::object& event) { isThere = event.at("state").as_bool(); });
        ASSERT_TRUE(client.PassUntil([&] { return isThere; }));
        GameVO::status = GameVO::GameStatus::InGame;
    }

    Request Add(int32_t number) { return Request("Test.add", { { "number", number } }); }
    bool IsWaiting() const { return world.Find("ServerWait") && world.Find("ServerWait")->Active(); }
    std::string Shown(std::string_view id) { return ui->Find(id) ? ui->TextOf(id) : ""; }

    server::Link& server = client.servers.game;
    Ref<Ui> ui = client.ui;
    Keep<Asker> asker = world.Create("asker")->Add<Asker>().Get();
    bool isThere = false;
};

}

DESCRIBE(Asker)

TEST_F(LinkTest, ARequestEndsOnceAndFreesItsControl)
{
    Enter();
    const auto button = ui->AddChild<Button>("btnGet");
    SocketController::AddGetDbData("user_mission");
    json::object asked;
    Request("Test.add", { { "number", 2 }, { "lang", 99 } }).Locks(button).Send(*asker, [&](Asker&, const json::object& reply) {
        asked = reply.at("asked").as_object();
    });
    EXPECT_EQ(button->touch, Touchable::Off);
    Request("Test.refuse").Locks(button).Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    client.Pass(0.2);
    EXPECT_EQ(asked.at("getDbs"), "user_mission");
    EXPECT_EQ(asked.at("lang"), 2);
    EXPECT_EQ(asked.at("openid"), json::value(UserVO::openid));
    EXPECT_EQ(asker->told, "Not today. ");
    EXPECT_EQ(button->touch, Touchable::On);
}

TEST_F(LinkTest, ADeadOwnerHearsOnlyWhatMustBeFinished)
{
    Enter();
    Add(1).Send(*asker, &Asker::OnSum);
    Add(2).Finishes().Send(*asker, &Asker::OnSum);
    asker->object->Destroy(When::Now);
    client.Pass(0.2);
    EXPECT_EQ(asker->told, "3 ");
}

TEST_F(LinkTest, AWrongClockCostsNoReply)
{
    Enter();
    for (const json::value& wrong : { json::value("noon"), json::value(std::numeric_limits<int32_t>::max()) }) {
        server.changes = [wrong](json::object content) {
            content["serverTime"] = wrong;
            return content;
        };
        asker->told.clear();
        Add(3).Send(*asker, &Asker::OnSum);
        client.Pass(0.2);
        EXPECT_FALSE(asker->told.empty());
        EXPECT_FALSE(std::exchange(failures, {}).empty());
    }
}

TEST_F(LinkTest, AllArrivesWhateverTheLineDoes)
{
    Enter();
    server.garbage = std::string("\0junk\0\0", 7);
    server.dribbles = true;
    SocketServer::AddHandleOnce("TestSum", *asker, &Asker::OnPush);
    SocketServer::AddHandleOnce("TestSum", *asker, &Asker::OnPush);
    for (int i = 1; i <= 3; ++i)
        Add(i).Send(*asker, &Asker::OnSum);
    client.Pass(0.3);
    EXPECT_EQ(asker->told, "1 3 6 ");
    EXPECT_EQ(asker->pushed, "1 3 6 ");
}

TEST_F(LinkTest, AQuietAnswerLeavesTheCurtainOfAPayment)
{
    Enter();
    SocketController::showLoading();
    Add(1).Quietly().Send(*asker, &Asker::OnSum);
    client.Pass(0.2);
    EXPECT_EQ(asker->told, "1 ");
    EXPECT_TRUE(IsWaiting());
}

TEST_F(LinkTest, TheServersNewsReachThePlayer)
{
    Enter();
    Request("Test.tell").Send(*asker);
    client.Pass(0.3);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TipDialogTop"));
}

/// A player may log out while the connection to the game server is being opened. Then the client connects to the world server.
TEST_F(LinkTest, AConnectionToAnotherServerTakesThePlaceOfOneUnderWay)
{
    std::string stands;
    SocketServer::Connect("127.0.0.1", client.servers.world.Port(), [&](const json::object&) { stands += "world "; });
    SocketServer::Connect("127.0.0.1", server.Port(), [&](const json::object&) { stands += "game "; });
    client.Pass(0.5);
    EXPECT_EQ(stands, "game ");
    Add(3).Send(*asker, &Asker::OnSum);
    client.Pass(0.2);
    EXPECT_EQ(asker->told, "3 ");
}

/// The server has handled the request, but its reply was cut off.
TEST_F(LinkTest, ACutAnswerIsBroughtAgainAndDoneOnce)
{
    Enter();
    server.cutAfter = 20;
    Add(5).Send(*asker, &Asker::OnSum);
    client.Pass(1);
    EXPECT_EQ(asker->told, "5 ") << "another connection stands at once";
    EXPECT_FALSE(IsWaiting());
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialogTop"));

    server.cutAfter = 20; // the same with two requests
    Add(1).Send(*asker, &Asker::OnSum);
    Add(2).Send(*asker, &Asker::OnSum);
    client.Pass(13);
    EXPECT_TRUE(asker->told == "5 6 8 " || asker->told == "5 8 6 ") << asker->told; // each is handled once, in any order

    asker->told.clear();
    server.cutAfter = 20; // a request for which no player waits
    Add(4).Quietly().Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    client.Pass(2);
    EXPECT_EQ(asker->told, "12 ");

    server.cutAfter = 20; // the same again, soon afterwards
    Add(8).Quietly().Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    client.Pass(13);
    EXPECT_EQ(asker->told, "12 20 ");
}

TEST_F(LinkTest, AsksThePlayerWhenTheServerStaysAway)
{
    Enter();
    server.Shut();
    for (const auto begun = std::chrono::steady_clock::now(); SocketServer::connected(); client.servers.Poll())
        ASSERT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(30));
    Add(1).Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    Add(2).Send(*asker, &Asker::OnSum);
    client.Pass(2);
    ASSERT_TRUE(UIViewManager::HasPanelActiv("TipDialogTop"));
    EXPECT_FALSE(IsWaiting());
    Add(4).Quietly().Send(*asker, &Asker::OnSum, &Asker::OnRefused); // no player waits for this request
    client.Pass(60);
    EXPECT_EQ(asker->told, "no answer ");
    server.Open();
    ui->Click("btnEnter");
    EXPECT_TRUE(IsWaiting()) << "or another press would ask a second time";
    client.Pass(1);
    EXPECT_EQ(asker->told, "no answer 1 3 ");
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialogTop"));
}

/// A new player who chooses a role is connected to the game server, but not in the game yet.
TEST_F(LinkTest, ACallWaitsForTheLineBeforeTheGameBegins)
{
    Enter();
    GameVO::status = GameVO::GameStatus::OutGame;
    server.Break();
    client.PassUntil([] { return !SocketServer::connected(); });
    Add(1).Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    client.Pass(1);
    EXPECT_EQ(asker->told, "1 ");
}

/// Earlier requests aren't sent to another server or for another account. They end with an error, so that nobody waits for them in vain.
TEST_F(LinkTest, CallsEndWithTheirServerAndTheirAccount)
{
    const auto button = ui->AddChild<Button>("btnGet");
    const auto ask = [&] {
        Enter();
        asker->told.clear();
        server.holdsBack = true;
        Add(1).Locks(button).Send(*asker, &Asker::OnSum, &Asker::OnRefused);
        client.Pass(0.2);
    };
    const auto isRefused = [&] { return asker->told == "no answer " && button->touch == Touchable::On && !SocketServer::IsAwaited(); };
    ask();
    SocketController::connectWorld([](const json::object&) { });
    EXPECT_TRUE(isRefused());
    server.SendHeldBack();
    client.Pass(1);

    isThere = false;
    ask();
    client.SignIn("bert");
    Add(7).Quietly().Send(*asker);
    EXPECT_TRUE(isRefused());
    server.SendHeldBack();
    client.Pass(1);
    EXPECT_EQ(asker->told, "no answer ");
}

TEST_F(LinkTest, ASlowServerIsWaitedFor)
{
    Enter();
    server.holdsBack = true;
    Add(1).Send(*asker, &Asker::OnSum);
    client.Pass(11.5);
    EXPECT_TRUE(IsWaiting());
    EXPECT_FALSE(UIViewManager::FindPanel("TipDialogTop"));
    client.Pass(1);
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TipDialogTop"));
    server.SendHeldBack();
    client.Pass(0.1);
    EXPECT_EQ(asker->told, "1 ");
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TipDialogTop")) << "nothing is left to wait for";
}

/// A request that a button has sent is repeated until there is a reply, even without the loading curtain. Otherwise the player would press
/// again and pay twice.
TEST_F(LinkTest, APressIsNotGivenUp)
{
    Enter();
    const auto button = ui->AddChild<Button>("btnPay");
    server.holdsBack = true;
    Add(1).Locks(button).Quietly().Send(*asker, &Asker::OnSum, &Asker::OnRefused);
    client.Pass(1);
    EXPECT_FALSE(IsWaiting());
    client.Pass(2);
    EXPECT_TRUE(IsWaiting());
    client.Pass(30);
    EXPECT_EQ(asker->told, "");
    EXPECT_EQ(button->touch, Touchable::Off);
    server.SendHeldBack();
    client.Pass(0.5);
    EXPECT_EQ(asker->told, "1 ");
    EXPECT_EQ(button->touch, Touchable::On);
    EXPECT_FALSE(IsWaiting());
}

/// Buttons that pay need no protection of their own against double presses.
TEST_F(LinkTest, ADoublePressAsksOnce)
{
    Enter();
    const auto button = ui->AddChild<Button>("btnBuy");
    button->w = button->h = 80;
    button->click.Add(*asker, &Asker::OnPress);
    client.Pass(0.1);
    const auto press = [&] {
        const glm::vec2 at = button->OnScreen().Middle();
        ui->Down(0, at);
        ui->Up(0, at);
    };
    struct Case {
        const char* what;
        bool isQuiet, isRepeated;
        double answerAfter;
        std::vector<double> presses; // times of the presses, in seconds after the first one
        int counted;
    };
    const Case cases[] = {
        { "answered at once", false, false, 0, { .15, .5 }, 2 },
        { "answered later, when the second press comes", false, false, .4, { .5, 1 }, 2 },
        { "without the curtain", true, false, .4, { .5, 1 }, 2 },
        { "raised step by step", false, true, 0, { .15, .3 }, 3 },
    };
    for (const Case& each : cases) {
        int asked = 0;
        asker->ask = [&] {
            ++asked;
            Request add = Add(1);
            if (each.isQuiet)
                add.Locks(button).Quietly();
            if (each.isRepeated)
                add.Repeatedly();
            add.Send(*asker);
        };
        server.holdsBack = each.answerAfter > 0;
        press();
        double now = 0;
        if (server.holdsBack) {
            client.Pass(now = each.answerAfter);
            server.SendHeldBack();
        }
        for (const double at : each.presses) {
            client.Pass(at - std::exchange(now, at));
            press();
        }
        EXPECT_EQ(asked, each.counted) << each.what;
        client.Pass(1);
    }
}

TEST_F(LinkTest, ALoginGoesOnWhenItsServerComesLate)
{
    server.Shut();
    SocketController::connectGame([this](const json::object& event) { isThere = event.at("state").as_bool(); });
    client.Pass(3);
    EXPECT_FALSE(isThere);
    server.Open();
    ui->Click("btnEnter");
    client.Pass(1);
    EXPECT_TRUE(isThere);
}

/// The connection breaks again and again. The last request always gets its reply, every other one ends, and none is handled twice.
TEST_F(LinkTest, SurvivesAThousandCuts)
{
    Enter();
    Random random;
    struct Tally {
        int sent = 0, done = 0, refused = 0, last = 0;
        int64_t sum = 0;
    };
    const auto tally = New<Tally>();
    const auto send = [&] {
        const int number = ++tally->sent;
        Add(1).Send(
            *asker,
            [tally, number](Asker&, const json::object& reply) {
                ++tally->done;
                tally->last = std::max(tally->last, number);
                tally->sum = std::max(tally->sum, reply.at("sum").as_int64());
            },
            [tally](Asker&) { ++tally->refused; });
    };
    SocketServer::AddHandle("local_disconnect", *asker, &Asker::OnCut);
    while (asker->cuts < 1000) {
        server.cutAfter = random.Between(0, 1500);
        for (int calls = random.Between(1, 4); calls > 0; --calls) {
            send();
            if (random.Between(0, 3) == 0)
                client.Pass(0.04);
        }
        if (random.Between(0, 5) == 0)
            server.Break();
        for (int i = 0; i < 100 && (tally->last != tally->sent || tally->done + tally->refused != tally->sent); ++i) {
            if (UIViewManager::HasPanelActiv("TipDialogTop")) // appears when three connections in a row have failed
                ui->Click("btnEnter");
            client.Pass(0.5, 0.5);
        }
        ASSERT_EQ(tally->last, tally->sent) << asker->cuts;
        ASSERT_EQ(tally->done + tally->refused, tally->sent) << asker->cuts;
        client.PassUntil([&] { return !IsWaiting(); });
        ASSERT_FALSE(IsWaiting()) << asker->cuts;
    }
    EXPECT_GE(tally->sum, tally->done);
    EXPECT_LE(tally->sum, tally->sent);
}

TEST_F(LinkTest, AServerCannotPretendThatTheLineBroke)
{
    Enter();
    SocketServer::AddHandle("local_disconnect", *asker, &Asker::OnCut);
    for (const json::object& forged :
        { json::object { { "0", 1002 }, { "1", R"({"state":false})" } }, WireMessage("local_disconnect", {}) })
        server.Transmit("anna", WriteFrame(forged));
    Add(1).Send(*asker, &Asker::OnSum);
    client.Pass(0.2);
    EXPECT_EQ(asker->told, "1 ");
    EXPECT_EQ(asker->cuts, 0);
}

TEST_F(LinkTest, AFaultThatComesWithEveryPushIsReportedTenTimesAMinute)
{
    for (int i = 0; i < 30; ++i)
        SocketServer::ReportErr("the same fault");
    EXPECT_TRUE(client.PassUntil([&] { return client.servers.accounts.ReportCount() >= 10; }));
    client.Pass(1);
    EXPECT_EQ(client.servers.accounts.ReportCount(), 10);
    client.Pass(60);
    SocketServer::ReportErr("the same fault");
    EXPECT_TRUE(client.PassUntil([&] { return client.servers.accounts.ReportCount() > 10; }));
}

TEST(NetChannel, StopsReadingWhileTooMuchWaits)
{
    const std::string large = WriteFrame({ { "text", std::string(2 << 20, 'x') } });
    tcp::Listener flood(0, [&](std::shared_ptr<tcp::Connection> connection) {
        for (int i = 0; i < 60; ++i)
            connection->Send(large);
        return tcp::Events {};
    });
    NetChannel channel;
    channel.Connect("127.0.0.1", flood.Port());
    int messages = 0;
    const auto update = [&] { channel.update([&](const json::object& message) { messages += message.contains("text"); }); };
    std::this_thread::sleep_for(std::chrono::milliseconds(700));
    update();
    EXPECT_LE(messages, 2 * int(NetChannel::MostBytesWaiting / large.size())); // a few more arrive while the first ones are read
    for (int i = 0; i < 3000 && messages < 60; ++i, update())
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(messages, 60);
}
