#include "data/chat-mail/chatport.h"

#include "data/rooms/invitations.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "testing/ports.h"

namespace {

class ChatTest : public PortsTest {
protected:
    static void World(const std::string& text, const char* uid = "9", const char* more = "")
    {
        const std::string name = fmt::format("Bo,12,10:00,{},p_1001:0,1,Bo", uid);
        DataPort::chat->Received("worldChat", json::parse(fmt::format(R"({{"name":"{}","msg":"{}"{}}})", name, text, more)).as_object());
    }

    Port_chat& port = *DataPort::chat;
};

std::string Talk(int32_t uid, const char* lines = "[]")
{
    return fmt::format(R"({{"userName":"Bo","lv":"3","vip":"0","state":1,"pet":1001,"channel":"{}","Chat":{}}})", uid, lines);
}

}

TEST_F(ChatTest, TheListsKeepTheNewestLines)
{
    for (int i = 0; i < 51; ++i)
        World(std::to_string(i));
    DataPort::chat->Received("guildChat", { { "uid", 7 }, { "name", "Anna" }, { "msg", "six" }, { "jump", 0 }, { "guildDice", 6 } });
    EXPECT_EQ(port.worldChat.size(), 50u);
    EXPECT_EQ(port.worldChat[0]->msg, "1");
    EXPECT_EQ(port.allChat.size(), 30u);
    EXPECT_EQ(port.allChat.back()->chatData->msg, "six");
    EXPECT_EQ(port.guildChat[0]->msg, "<color=#0000ff>six</color>");
    EXPECT_EQ(port.guildChat[0]->type, ChatMsgType::MyMsg);
}

TEST_F(ChatTest, ThoseOnTheBlackListsAreNotHeard)
{
    Load(R"({ "user_social_black": [{ "fid": 9 }] })");
    World("silenced");
    EXPECT_TRUE(port.worldChat.empty());
    World("paid for", "9", R"(,"horn":1)");
    EXPECT_EQ(port.worldChat.size(), 1u);
    Load(R"({ "socialBlack": [{ "id": 1, "fid": 12 }] })");
    World("dropped", "11", R"(,"uid":12)");
    EXPECT_EQ(port.worldChat.size(), 1u);

    AnswerRequestsOf("anna");
    port.AddPrivateChat("12", {}, {});
    EXPECT_EQ(asked, "") << "another conversation would open";
    EXPECT_FALSE(Invitations::MayAsk(9)) << "an invitation may have waited";
    EXPECT_TRUE(Invitations::MayAsk(10));
}

TEST_F(ChatTest, AClosedConversationHidesNobodyElse)
{
    Load(R"({ "user_social": { "fchat": "1012,33" } })");
    port.SetPrivateN(json::parse(fmt::format("[{},{},{}]", Talk(101), Talk(1012), Talk(0))));
    ASSERT_EQ(port.ListChatUserPrivate.size(), 1u);
    EXPECT_EQ(port.ListChatUserPrivate[0]->channel, "101");
    EXPECT_TRUE(port.chatUserPrivate);
    const char* line = R"({"name":"Bo","msg":"hi","type":"1","channel":"33","time":5,"jump":0,"isread":"false","uid":"33"})";
    port.Received("privateChat", json::parse(Talk(33, line)).as_object());
    EXPECT_EQ(DataPort::social->uSocial->fchat, "1012,");
    EXPECT_EQ(port.ListChatUserPrivate.size(), 2u);
    EXPECT_TRUE(port.IsShowRed());
    json::object forged = json::parse(Talk(33, line)).as_object();
    forged["userName"] = "Corvo,x";
    port.Received("privateChat", forged);
    EXPECT_FALSE(port.allChat.back()->chatData->name.starts_with("Corvo,")) << "the strip would show another player's name";
}

TEST_F(ChatTest, WhatWasSaidInTheWorldComesWithTheLogin)
{
    World("before");
    Load(R"({ "worldchat": ["{\"name\":\"Bo,1,10:00,9\",\"msg\":\"one\"}", "spoilt", "{\"name\":\"Bo,1,10:00,9\",\"msg\":\"two\"}"] })");
    EXPECT_EQ(port.worldChat.size(), 2u);
    EXPECT_EQ(failures.size(), 1u);
    failures.clear();
}
