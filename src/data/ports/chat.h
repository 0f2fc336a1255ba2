#pragma once

#include "features/chat-mail/model/chatdata.h"
#include "data/ports/port.h"

#include <map>

/// How a piece of a chat line is coloured.
enum class ChatStringType : int32_t { Time, Vip, MyName, MyMsg, OtherName, OtherMsg, SysName, SysMsg, GuildDice, Lv };

/// An entry of the list of all channels.
struct ChatAllMsgData {
    ChatMsgType chatMsy {};
    Ptr<ChatData> chatData;
};

/// With which page the chat opens.
enum class ChatJumpType : int32_t { NOT, GUILD, PRIVATE, NOTICE };
/// With which page the social screen opens.
enum class SocialJumpType : int32_t { NOT, ADDFRIEND, NOTICE, FLOWERRECOEDONE, FLOWERRECOEDTWO };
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

    /// Takes a push of "worldChat", "privateChat", "sysChat" or "guildChat".
    void Received(const std::string& type, const json::object& message);
    /// What was said in the world before the login.
    void LoadWorldChat(const json::value& lines);
    void LoadGuildChatData(const json::value& data, bool addMain);
    void SaveWorld(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
    Ptr<ChatData> SaveGuild(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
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
    /// Adds a line that the player sent.
    void UpdatePrivateData(const std::string& channel, Ptr<ChatData> line);
    /// Tells the server which conversations were read.
    void SaveRedRecord();
    bool IsShowRed() const;
    void SetPrivate(const json::value& data);
    void SavePrivateUser(const std::string& channel, const ChatUserData& user);
    void SavePrivate(const std::string& name, const std::string& msg, ChatMsgType type, const std::string& channel);
    void removePrivateChat(const std::string& channel);
    void ChatJump(SocialFlowerJumpType page);
    // The player's record names those whose chats were closed in a text of uids.
    static bool HasPlayer(std::string_view uids, std::string_view uid);
    static std::string WithoutPlayer(std::string uids, std::string_view uid);

    /// Unread private lines.
    int32_t privateNum() const;
    bool IsTipOnBaseCamp() const { return privateNum() > 0; }
    bool isShowRed() const { return HaveWorldNew || HaveSysNew || privateNum() > 0; }
    void Destroy() override;

    /// A line that screens add to what they show, in any channel; the player's own ones too.
    Signal<ChatMsgType, Ptr<ChatData>> onLine;

    Signal<std::string, std::string, int32_t, std::string> onReceivedWorld, onReceivedGuild, onReceivedGuildMain;
    Signal<std::string, std::string> onReceivedSys, onReceivedSysMain;
    Signal<std::string, std::string, std::string> onReceivedPrivate;
    /// "1" or "2": a private line tells of flowers.
    Signal<std::string> onReceivedFlower;
    Signal<std::string> MyReceived;
    /// A loudspeaker's line: name and text.
    Signal<std::string, std::string> onHorn;
    /// The open chat window should turn to this page.
    Signal<ChatJumpType> onJump;
    Signal<std::string, json::object> OnReceivedChat;
    Signal<Ptr<ChatUserPrivateData>> OnChatUserPrivateDataNew;

    Lines worldChat, guildChat, sysChat;
    std::vector<Ptr<ChatAllMsgData>> allChat;
    bool HaveWorldNew = false, HaveSysNew = false;
    /// Seconds since the program's start.
    double lastWorldChatTime = -10;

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
    enum class Source : uint8_t { Push, Reply };
    void ReceivedGuild(const json::object& message, Source source, bool addMain);
    void ReceivedPrivate(const json::object& message);
    void AddToAll(ChatMsgType kind, Ptr<ChatData> line);
    Ptr<ChatUserPrivateData> Conversation(std::string_view channel) const;
    void ShowPrivate();
};
