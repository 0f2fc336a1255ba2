#pragma once

#include "data/base/record.h"

/// The sender or the channel of a chat line.
enum class ChatMsgType : int32_t { MyMsg, OtherMsg, SysMsg, WorldMsg, PrivateMsg, GuildMsg };

/// A line of a chat. `name` describes the sender in the format of ChatSender.
struct ChatData : Record<ChatData> {
    std::string name, msg;
    ChatMsgType type = ChatMsgType::OtherMsg;
    std::string channel;
    int32_t chatTime = 0, jump = 0; // `jump` is the kind of screen to which the line links, or 0
    bool isread = false;
    std::string uid, prote; // `prote` is the data of the link, such as the name of a room
};

/// The data of the other player in a private chat.
struct ChatUserData {
    std::string name, lv, vip;
    int32_t state = 0, pet = 0; // `state` is 1 while the other player is online; `pet` is the hero in the picture
    int32_t coat = 0; // the number of the costume in the player's picture
};

/// A private conversation: the data of the other player, and the latest lines.
struct ChatUserPrivateData : Record<ChatUserPrivateData> {
    /// Loads a row from the list of conversations, with all its lines; or a single new line that the server has sent, together with the
    /// other player's current data.
    void Update(const json::object& row);
    /// Adds a line, and removes the oldest one if there are too many.
    void UpdateData(Ptr<ChatData> line);

    /// Returns whether the other player has written something that the player hasn't read.
    bool CheckShowRed();
    /// Returns how many lines of the other player are unread.
    int32_t UnreadLines() const;
    /// Marks all lines as read.
    void UpdateRead();
    /// Whether the conversation has unread lines. While it is Unknown, CheckShowRed looks for them.
    enum Check : int32_t { Unknown, Unread, Read };

    std::string name, lv, vip;
    int32_t state = 0, pet = 0, phase = 1;
    std::string channel; // the other player's id; "0" for messages of the game itself
    std::vector<Ptr<ChatData>> chatData; // sorted by time, the oldest line first
    int32_t isCheck = Unknown;
    std::string dressid;
    int32_t fid = 0;

private:
    void SortByTime();
};
