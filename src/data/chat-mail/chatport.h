#pragma once

#include "data/base/port.h"
#include "data/chat-mail/chatdata.h"

#include <map>

/// The parts of a chat line, each with its own colour.
enum class ChatStringType : int32_t { Time, Vip, MyName, MyMsg, OtherName, OtherMsg, SysName, SysMsg, GuildDice, Lv };

/// A line of the list that shows the messages of all channels together.
struct ChatAllMsgData {
    ChatMsgType chatMsy {};
    Ptr<ChatData> chatData;
};

/// The page with which the chat opens.
enum class ChatJumpType : int32_t { NOT, GUILD, PRIVATE, NOTICE };
/// The page with which the social screen opens.
enum class SocialJumpType : int32_t { NOT, ADDFRIEND, NOTICE, FLOWERRECOEDONE, FLOWERRECOEDTWO };
/// The page of the social screen that opens when the player clicks a line of a private chat.
enum class SocialFlowerJumpType : int32_t { SOCIALNOTICE, SOCIALFLOWERONE, SOCIALFLOWERTWO };

/// The chat lines of all channels since the login. Lines of blocked players are dropped. Private chats are stored twice, because screens
/// read them in two forms: as conversations, and as tables by channel. The channel of a private chat is the other player's uid as text.
class Port_chat : public Port {
public:
    using Lines = std::vector<Ptr<ChatData>>;
    using Conversations = std::vector<Ptr<ChatUserPrivateData>>;

    /// Handles a message that the server pushed. The type is "worldChat", "privateChat", "sysChat" or "guildChat". Lines of blocked
    /// players are dropped.
    void Received(const std::string& type, const json::object& message);
    /// Loads lines of the world chat from before the login.
    void LoadWorldChat(const json::value& lines);
    /// Loads lines of the guild chat. With `addMain`, the main screen shows them, too.
    void LoadGuildChatData(const json::value& data, bool addMain);
    void SaveWorld(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
    Ptr<ChatData> SaveGuild(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote);
    void SaveSys(const std::string& name, const std::string& msg);
    void ClearWorldData();

    /// Returns whether the player has blocked the chat lines of somebody.
    bool HaseUIDChatBlack(std::string_view uid) const;
    /// Removes the lines of blocked players.
    void RemoveUIDChatBlack();

    /// Returns a part of a chat line in its colour. The second function is for private chats.
    static std::string GetChatString(ChatStringType type, std::string_view text);
    /// Returns an empty text for parts that private chats don't have.
    static std::string GetPriavteChatString(ChatStringType type, std::string_view text);
    /// Returns the player's head icon in the form that chat lines contain.
    std::string ChatIcon(int32_t phase) const;

    // Private chats.
    /// Requests the private chats, and also the blocked players if none are known.
    void GetPrivateData(std::function<void()> answer = {});
    /// Loads the private chats as conversations. Those that the player has closed are left out.
    void SetPrivateN(const json::value& data);
    /// Opens the chat with one player. `onOpened` is called when the server has answered, `onClosed` when the window has closed.
    void AddPrivateChat(const std::string& uid, std::function<void()> onOpened, std::function<void()> onClosed);
    /// Adds a line that the player sent to a private chat.
    void UpdatePrivateData(const std::string& channel, Ptr<ChatData> line);
    /// Tells the server which private chats the player has read.
    void SaveRedRecord();
    bool IsShowRed() const;
    /// Loads private chats into the tables by channel.
    void SetPrivate(const json::value& data);
    /// Stores the other player of a private chat.
    void SavePrivateUser(const std::string& channel, const ChatUserData& user);
    /// Stores a line of a private chat, and counts it if it is unread. At most twenty lines are kept.
    void SavePrivate(const std::string& name, const std::string& msg, ChatMsgType type, const std::string& channel);
    void removePrivateChat(const std::string& channel);
    /// Opens the page of the social screen to which a line of a private chat leads.
    void ChatJump(SocialFlowerJumpType page);
    // Lists of uids in a text, as player records contain them: find a player, and remove one.
    static bool HasPlayer(std::string_view uids, std::string_view uid);
    static std::string WithoutPlayer(std::string uids, std::string_view uid);

    /// Returns the number of unread private lines.
    int32_t privateNum() const;
    bool IsTipOnBaseCamp() const { return privateNum() > 0; }
    bool isShowRed() const { return HaveWorldNew || HaveSysNew || privateNum() > 0; }
    void Destroy() override;

    /// A new line in any channel, which open screens add to their lists. Also sent for the player's own lines.
    Signal<ChatMsgType, Ptr<ChatData>> onLine;

    Signal<std::string, std::string, int32_t, std::string> onReceivedWorld, onReceivedGuild, onReceivedGuildMain;
    Signal<std::string, std::string> onReceivedSys, onReceivedSysMain;
    Signal<std::string, std::string, std::string> onReceivedPrivate;
    /// Sent when a private line says that the player has received flowers. The text is the page of the social screen to open, "1" or "2".
    Signal<std::string> onReceivedFlower;
    Signal<std::string> MyReceived;
    /// A loudspeaker's line, which all players see: the sender's name and the text.
    Signal<std::string, std::string> onHorn;
    /// Asks the open chat window to turn to a page.
    Signal<ChatJumpType> onJump;
    Signal<std::string, json::object> OnReceivedChat;
    Signal<Ptr<ChatUserPrivateData>> OnChatUserPrivateDataNew;

    Lines worldChat, guildChat, sysChat;
    std::vector<Ptr<ChatAllMsgData>> allChat;
    bool HaveWorldNew = false, HaveSysNew = false;
    /// When the player last spoke in the world chat, in seconds since the program's start.
    double lastWorldChatTime = -10;

    /// Whether the list of private chats was requested.
    bool isInitPrivate = false;
    Conversations ListChatUserPrivate;
    /// The private chat with the channel "0".
    Ptr<ChatUserPrivateData> chatUserPrivate;
    /// The chat that AddPrivateChat has opened, until the chat screen shows it.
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
