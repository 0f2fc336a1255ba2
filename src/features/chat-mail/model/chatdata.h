#pragma once

#include "data/base/record.h"

/// Who says a line, or in which channel it stands.
enum class ChatMsgType : int32_t { MyMsg, OtherMsg, SysMsg, WorldMsg, PrivateMsg, GuildMsg };

/// A line of a chat. Players' names come with commas: name, level, time, uid, head icon, VIP level.
struct ChatData : Record<ChatData> {
    std::string name, msg;
    ChatMsgType type = ChatMsgType::OtherMsg;
    std::string channel;
    int32_t chatTime = 0, jump = 0;
    bool isread = false;
    std::string uid, prote;
};

/// The other player of a private chat.
struct ChatUserData {
    std::string name, lv, vip;
    int32_t state = 0, pet = 0;
    int32_t coat = 0; // the costume that the face wears
};

/// A private conversation: the other player, and the newest lines.
struct ChatUserPrivateData : Record<ChatUserPrivateData> {
    /// From the list of conversations, with all lines; or a pushed line, with the other player as they are now.
    void Update(const json::object& row);
    void UpdateData(Ptr<ChatData> line);

    /// Whether the other player said something that wasn't read.
    bool CheckShowRed();
    /// How many lines of the other player weren't read.
    int32_t UnreadLines() const;
    /// The player has read all that was said so far.
    void UpdateRead();
    enum Check : int32_t { Unknown, Unread, Read };

    std::string name, lv, vip;
    int32_t state = 0, pet = 0, phase = 1;
    std::string channel; // the other player's uid; "0" is the game's own
    std::vector<Ptr<ChatData>> chatData; // the oldest first
    int32_t isCheck = Unknown;
    std::string dressid;
    int32_t fid = 0;

private:
    void SortByTime();
};
