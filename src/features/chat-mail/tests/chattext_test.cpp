#include "data/chat-mail/chatsender.h"
#include "data/chat-mail/mailport.h"
#include "data/chat-mail/records.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "features/chat-mail/screens/msgsender.h"
#include "platform/ui/richtext.h"
#include "testing/ports.h"

TEST(ChatText, ShowsWhatPlayersWriteAsItIs)
{
    const std::string smile = "<sprite name=chat/smileface>";
    const std::pair<std::string, std::string> lines[] { { "<size=400>big", Escaped("<size=400>big") },
        { "<color=red>hi</color> /0000", "hi " + smile }, { "/00", "/00" }, { "/9999", "/9999" }, { "a/0000b", "a" + smile + "b" },
        { "one\ntwo", "onetwo" }, { "seen<color=red", "seen" }, { "a<", Escaped("a<") },
        { "I miss you </3 so much", Escaped("I miss you </3 so much") }, { "<sprite name=gold>", Escaped("<sprite name=gold>") } };
    for (const auto& [written, shown] : lines)
        EXPECT_EQ(ChatText(written), shown) << written;
    for (const char* nothing : { "", "  ", "<color=red>" })
        EXPECT_TRUE(SaysNothing(nothing)) << nothing;
    EXPECT_FALSE(SaysNothing("/0000"));
    EXPECT_LE(ChatText(std::string(100'000, 'x')).size(), 800u);
    EXPECT_EQ(MsgSender::Masked("abcab", { "ab", "" }, "***"), "***c***");
}

TEST(ChatSenders, AreReadWhateverComes)
{
    const ChatSender world = ChatSender::Read("Bo,12,<color=#D2B87DFF>10:00</color>,9,p_1001_2:0,1,Bo,11");
    EXPECT_EQ(std::tuple(world.name, world.lv, world.time, world.uid, world.vip, world.HeroId(), world.coat),
        std::tuple("Bo", 12, "10:00", 9, 1, 1001, 11));
    for (const char* odd : { "", ",,,", "Bo", "Bo,x,y,z,p_,9999999999999", "Bo,1,2,-" })
        EXPECT_EQ(ChatSender::Read(odd).HeroId(), 0) << odd;
}

/// Other players' names are unique, and blocking works by the sender's id. So neither may be falsified by a name that contains tags or
/// commas.
TEST(ChatSenders, NobodySpeaksAsSomebodyElse)
{
    for (const char* name : { "<b>Wren", "Wr<i>en", "<b><i>", "Wren,1", "Wren</b>" }) {
        const ChatSender read = ChatSender::Read(ChatSender { .name = name, .time = "10:00", .lv = 12, .uid = 9 }.Write());
        EXPECT_NE(read.name, "Wren") << name;
        EXPECT_EQ(std::tuple(read.uid, read.lv, read.time), std::tuple(9, 12, "10:00")) << name;
    }
}

TEST_F(PortsTest, LettersComeInOrderAndTellOfNews)
{
    const auto mail = [](int32_t id, int32_t status, int32_t left, const char* prizes) {
        return fmt::format(
            R"({{"id":{},"mid":0,"sid":"","sname":"","savatar":"","scareer":"","uid":7,"status":{},"title":"t","content":"c","prizes":"{}","expirationTime":{}}})",
            id, status, prizes, 1'800'000'000 + left);
    };
    const std::string list = fmt::format("[{},{},{},{},{}]", mail(1, 1, 50, "gold:1"), mail(2, 0, 90, ""), mail(3, 0, 90, ""),
        mail(4, 0, -1, "gold:1"), mail(5, 2, 99, "gold:1"));
    Load(fmt::format(R"({{"mailInfo":{{"list":{}}}}})", list));
    MailBLL& port = *DataPort::mail;
    port.sortUserMailList();
    std::string order, red;
    for (const auto& each : port.queue) {
        order += std::to_string(each->id);
        red += MailBLL::IsMailRed(*each) ? 'r' : '-';
    }
    EXPECT_EQ(order, "32415");
    EXPECT_EQ(red, "rr-r-");
    port.UpdataStatus("12,x,3", MailBLL::Read);
    EXPECT_EQ(port.queue.Find(3)->status, MailBLL::Read);
    EXPECT_EQ(port.queue.Find(2)->status, MailBLL::Unread) << "12 is another letter";
}

TEST_F(PortsTest, SocialListsCompareWholeIds)
{
    Load(R"({ "user_social": { "fids": "112,345", "sendids": "112", "send_action": 3, "accept_action": 1 } })");
    SocialBLL& port = *DataPort::social;
    EXPECT_TRUE(port.IsFriend("112"));
    EXPECT_FALSE(port.IsFriend("12"));
    for (const int32_t id : { 12, 13, 14 }) {
        const auto gift = New<user_social_action_notice>();
        gift->id = id;
        port.Action_Notice.push_back(gift);
    }
    EXPECT_EQ(port.GetSocialNoticeNum(), 1) << "only one more can be taken today";
    port.DelNotice("12,13");
    ASSERT_EQ(port.Action_Notice.size(), 1u) << "what the server didn't name stays";
    EXPECT_EQ(port.Action_Notice.front()->id, 14);
}
