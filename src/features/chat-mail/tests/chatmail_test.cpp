#include "data/chat-mail/chatport.h"
#include "data/chat-mail/mailport.h"
#include "data/chat-mail/noteport.h"
#include "data/dots/redmessagev2.h"
#include "features/chat-mail/screens/note.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "testing/ports.h"

TEST_F(PortsTest, NoticesComeAgainInTheirHours)
{
    const int32_t midnight = 1'800'000'000;
    Singleton::Instance()->dayZero = midnight;
    const auto texts = [](int32_t time) {
        Now(time);
        DataPort::note->Update();
        std::string all;
        for (std::string text = DataPort::note->Next(); !text.empty(); text = DataPort::note->Next())
            all += text + ";";
        return all;
    };
    Load(R"({ "user_note": [
        { "id": 1, "title": "Fair:", "content": "come", "breakTime": 600, "time_s": 3600, "time_e": 7200, "starttime": "2020-01-01 00:00:00", "endtime": "2040-01-01 00:00:00", "isSwitch": true },
        { "id": 2, "title": "Old:", "content": "gone", "breakTime": 600, "time_s": 0, "time_e": 86400, "starttime": "2020-01-01 00:00:00", "endtime": "2021-01-01 00:00:00", "isSwitch": true } ],
        "activeCodeInfo": ["Anna found a pearl"] })");
    EXPECT_EQ(texts(midnight + 3599), "Anna found a pearl;");
    EXPECT_EQ(texts(midnight + 3600), "Fair: come;");
    EXPECT_EQ(texts(midnight + 4199), "");
    EXPECT_EQ(texts(midnight + 4201), "Fair: come;") << "also when the second itself was missed";
    EXPECT_EQ(texts(midnight + 7200), "");

    Load(R"({ "user_note": { "id": 1, "starttime": "soon" } })");
    EXPECT_EQ(texts(midnight + 5000), "");
    EXPECT_EQ(texts(midnight + 6000), "") << "a notice that can't be read is told of once";
    EXPECT_EQ(std::exchange(failures, {}).size(), 1u);
}

TEST_F(PortsTest, AThousandLettersAreDeletedTogether)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Mails().clear();
    for (int i = 0; i < 1000; ++i)
        anna.Mail({ "Old", "旧" }, {});
    std::vector<std::string> ids;
    for (const json::value& letter : anna.Mails())
        ids.push_back(values::TextForm(letter.at("id")));
    client.game.Ask(anna, "Mail.Delete", { { "id", values::Join(ids) } });
    EXPECT_TRUE(anna.Mails().empty());
}

TEST_F(PortsTest, OnlyLettersThatWaitAreNews)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    Now(int32_t(anna.Now()));
    anna.Mails().clear();
    anna.Mail({ "Read", "已读" }, {});
    anna.Mail({ "Taken", "已领取" }, {}, "gold:1");
    for (json::value& letter : anna.Mails())
        letter.as_object()["status"] = letter.at("prizes") == "" ? MailBLL::Read : MailBLL::Taken;
    const auto isNews = [&] {
        DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Mail);
        DataPort::mail->CheckForMail(anna.Mails());
        return DataPort::redV2->HasServerData(RedMessage::RedNodeType::Mail);
    };
    EXPECT_FALSE(isNews()) << "after a login all letters are new to the client";
    anna.Mail({ "A prize", "奖品" }, {}, "gold:1");
    EXPECT_TRUE(isNews());
    EXPECT_FALSE(isNews()) << "known by now";
}

TEST_F(PortsTest, TheRibbonGoesWhenThereIsNothingMoreToTell)
{
    const Ref<Note> ribbon = templates.Make<Note>("Note", *client.ui->transform);
    Load(R"({ "activeCodeInfo": ["Anna found a pearl"] })");
    EXPECT_TRUE(client.PassUntil([&] { return ribbon->alpha == 1; }));
    EXPECT_TRUE(client.PassUntil([&] { return ribbon->alpha == 0; }, 60));
}

TEST_F(PortsTest, TheServerSaysWhatTheMakersAskFor)
{
    client.SignIn("known");
    ASSERT_TRUE(client.Connect());
    Enter("known");
    const Ref<GameObject> panel = templates.Make("ChatTest", *client.ui);
    const auto press = [&](size_t button) { panel->FindAll<Button>().at(button)->click(); };
    press(2); // with an empty input, the button does nothing
    for (const Ref<Input>& input : panel->FindAll<Input>())
        input->text = "200001";
    press(0);
    press(2);
    const auto isSaid = [](const auto& lines) { return !lines.empty() && lines.back()->msg == "200001"; };
    EXPECT_TRUE(client.PassUntil([&] { return isSaid(DataPort::chat->worldChat) && isSaid(DataPort::chat->sysChat); }));
}

TEST_F(PortsTest, AHornMakesOthersLookUp)
{
    for (const char* account : { "anna", "berta" })
        Enter(account);
    server::Player& anna = client.game.Find("anna");
    anna.Give("i_1043:1");
    const auto heard = client.game.Ask("anna", "Chat.worldChat", { { "isWorldTalk", 1 }, { "msg", "Ahoy!" } }).messages;
    EXPECT_EQ(anna.Has("i_1043"), 0);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].content.at("horn"), 1);
}

TEST_F(PortsTest, TwoResidentsTalkInTheWorldChatEachDay)
{
    Enter("anna");
    const auto lines = [this] { return client.game.Ask("anna", "Chat.getWorldChat", {}).reply.at("worldchat").as_array(); };
    const json::array first = lines();
    for (size_t day = 1; day <= 3; ++day) {
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
        const json::array now = lines();
        EXPECT_EQ(now.size(), first.size() + 2 * day);
        EXPECT_EQ(now, lines()) << "once a day";
        EXPECT_NE(now.back(), now.at(now.size() - 3)) << "not the same every evening";
    }
}

TEST_F(PortsTest, ResidentsGoOnTalkingWhileAPlayerIsOnline)
{
    client.SignIn("known");
    ASSERT_TRUE(client.Connect());
    Enter("known");
    client.game.Ask("known", "Chat.getWorldChat", {});
    const auto count = [] { return DataPort::chat->worldChat.size(); };
    for (int32_t talk = 0; talk < 2; ++talk) {
        const size_t before = count();
        client.world.clock.WallNow(client.world.clock.WallNow() + 20 * 60);
        // On a busy machine, game time passes faster than messages arrive. The next talk comes after eight minutes at the earliest.
        EXPECT_TRUE(client.PassUntil([&] { return count() == before + 2; }, 300)) << count() - before;
    }
}

TEST_F(PortsTest, WhoComesInTheMorningReadsWhatAFriendWroteInTheEvening)
{
    constexpr int32_t chinese = 0, english = 2; // as requests name them
    const auto ask = [this](const char* account, const char* request, int32_t language) {
        return client.game.Ask(account, request, { { "isWorldTalk", 0 }, { "msg", "Who is here at eight?" }, { "lang", language } }).reply;
    };
    const auto pass = [this](int32_t seconds) {
        client.world.clock.WallNow(client.world.clock.WallNow() + seconds);
        client.game.Pass();
    };
    for (const char* account : { "anna", "berta" })
        Enter(account);
    ask("anna", "Chat.getWorldChat", english);
    ask("anna", "Chat.worldChat", english);
    ask("berta", "Chat.getWorldChat", chinese);
    for (const char* account : { "anna", "berta" })
        client.game.Leave(client.game.Find(account));
    pass(20 * 60);
    client.game.Ask("berta", "Main.socket_hold_link", {}); // her laptop has woken up
    for (int32_t talk = 0; talk < 40; ++talk) // the residents talk all night
        for (const int32_t seconds : { 20 * 60, 2, 10 })
            pass(seconds);
    const json::array lines = ask("berta", "Chat.getWorldChat", chinese).at("worldchat").as_array();
    EXPECT_NE(json::serialize(lines).find("at eight"), std::string::npos);
    const std::string last = json::serialize(json::parse(lines.back().as_string()).at("msg"));
    EXPECT_EQ(last.find(' '), last.npos) << last << " isn't in the language of the only one who hears it";
    EXPECT_GT(lines.size(), 15u);
}
