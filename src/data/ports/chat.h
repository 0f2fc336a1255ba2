#pragma once

#include "port.h"

#include <deque>
#include <map>

class ChatUserPrivateData;
struct ChatData;
struct ChatUserData;
enum class ChatMsgType : int32_t;

/// How a piece of a chat line is coloured.
enum class ChatStringType : int32_t { Time, Vip, MyName, MyMsg, OtherName, OtherMsg, SysName, SysMsg, GuildDice, Lv };

/// An entry of the list of all channels.
struct ChatAllMsgData {
    ChatMsgType chatMsy {};
    Ptr<ChatData> chatData;
};

/// With which page the chat opens.
enum class ChatJumpType : int32_t { NOT, GUILD, PRIVATE, NOTICE };
/// A page of the social screen to which a line of a private chat leads.
enum class SocialFlowerJumpType : int32_t { SOCIALNOTICE, SOCIALFLOWERONE, SOCIALFLOWERTWO };

/// What was said since the login, in all channels. Lines of those on the black lists are dropped.
///
/// Private chats are kept twice, as the screens ask for them: as conversations, and as tables by channel. A channel is
/// the other player's uid as text.
class Port_chat : public Port {
public:
    using Lines = std::vector<Ptr<ChatData>>;
    using Conversations = std::vector<Ptr<ChatUserPrivateData>>;

    Port_chat();

    /// Takes a push of "worldChat", "privateChat", "sysChat" or "guildChat".
    void Received(const std::string& type, const json::object& message);
    void LoadGuildChatData(const json::value& data, bool addMain);
    void SaveWorld(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
    void SaveGuild(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
    void SaveSys(const std::string& name, const std::string& msg);
    void ClearWorldData();

    bool HaseUIDChatBlack(std::string_view uid) const;
    /// Forgets what those on the black list said.
    void RemoveUIDChatBlack();

    static std::string GetChatString(ChatStringType type, std::string_view text);
    static std::string GetPriavteChatString(ChatStringType type, std::string_view text);
    /// The player's head icon, as chat lines carry it.
    std::string ChatIcon(int32_t phase) const;

    // Private chats.
    void GetPrivateData(std::function<void()> answer = {});
    void SetPrivateN(const json::value& data);
    /// Opens the chat with one player. `onOpened` comes with the answer, `onClosed` when the window has closed.
    void AddPrivateChat(const std::string& uid, std::function<void()> onOpened, std::function<void()> onClosed);
    void UpdatePrivateData(const std::string& name, const std::string& msg, ChatMsgType type, const std::string& channel,
        int32_t chatTime, int32_t jump, const std::string& uid, const std::string& prote);
    /// Tells the server which conversations were read.
    void SaveRedRecord();
    bool IsShowRed() const;
    void SetPrivate(const json::value& data);
    void SavePrivateUser(const std::string& name, const std::string& lv, const std::string& vip, int32_t state, int32_t pet,
        const std::string& channel);
    void SavePrivate(const std::string& name, const std::string& msg, ChatMsgType type, const std::string& channel);
    void removePrivateChat(const std::string& channel);
    void ChatJump(SocialFlowerJumpType page);

    /// Unread private lines.
    int32_t privateNum() const;
    bool IsTipOnBaseCamp() const { return privateNum() > 0; }
    bool isShowRed() const { return HaveWorldNew || HaveSysNew || privateNum() > 0; }
    void Destroy() override;

    Signal<std::string, std::string, int32_t, std::string> onReceivedWorld, onReceivedGuild, onReceivedGuildMain;
    Signal<std::string, std::string> onReceivedSys, onReceivedSysMain;
    Signal<std::string, std::string, std::string> onReceivedPrivate;
    /// "1" or "2": a private line tells of flowers.
    Signal<std::string> onReceivedFlower;
    Signal<std::string> MyReceived;
    Signal<std::string, json::object> OnReceivedChat;
    Signal<Ptr<ChatUserPrivateData>> OnChatUserPrivateDataNew;

    Lines worldChat, guildChat, sysChat;
    std::vector<Ptr<ChatAllMsgData>> allChat;
    bool HaveWorldNew = false, HaveSysNew = false;
    /// Seconds since the program's start.
    float lastWorldChatTime = -10;

    /// The private list was asked for.
    bool isInitPrivate = false;
    Conversations ListChatUserPrivate;
    /// The conversation of channel "0".
    Ptr<ChatUserPrivateData> chatUserPrivate;
    /// What AddPrivateChat got; the chat screen takes it away.
    Ptr<ChatUserPrivateData> chatUserPrivateOnly;
    std::string FriendOpenChannel;
    std::vector<std::string> privateIndex;
    std::map<std::string, Ptr<ChatUserData>> privateChatUser;
    std::map<std::string, Lines> privateChat;
    std::map<std::string, int32_t> privateNums;
    int32_t privateNumForLogin = 0;

private:
    void ReceivedWorld(const json::object& message);
    void ReceivedSys(const json::object& message);
    void ReceivedGuild(const json::object& message, bool isLoad, bool addMain);
    void ReceivedPrivate(const json::object& message);
    void AddToAll(ChatMsgType kind, Ptr<ChatData> line);
};
