#pragma once

#include "data/chat-mail/chatdata.h"

/// The sender of a chat line. In messages, the sender is a text of items separated by commas, whose order depends on the channel:
///
///     world     name, level, time, uid, head, VIP level, name, costume (if there is one)
///     guild     name, level, time, uid, head, VIP level
///     private   name, time, head, VIP level
///     system    name, 1, time
struct ChatSender {
    /// Reads the sender from a line in any of these formats. Colours are removed, and invalid items stay empty.
    static ChatSender Read(std::string_view field);
    /// Returns the text for a channel: GuildMsg, PrivateMsg, or WorldMsg, which contains all items.
    std::string Write(ChatMsgType channel = ChatMsgType::WorldMsg) const;
    /// Returns the player as the sender of a line, without a time.
    static ChatSender Own();
    /// Returns the player as the sender of a new line, in the format of that channel: WorldMsg, GuildMsg or PrivateMsg.
    static std::string OfPlayer(ChatMsgType channel);

    /// Returns the id of the hero in the sender's picture, or 0.
    int32_t HeroId() const;

    std::string name, time;
    int32_t lv = 0, uid = 0, vip = 0;
    int32_t coat = 0; // the number of the costume in the sender's picture
    std::string head; // the hero in the sender's picture, as an award code: "p_1001:0", or "p_1001_2:0" for the hero's second phase
};

/// The greatest length of a line in UTF-16 units, also for the game's own lines. Longer ones would push all others out of the list. Players
/// can type half as many characters (`ChatInput` in Chat.xml), as some consist of two units.
constexpr size_t LongestChatLine = 200;

/// Returns a line written by a player as text for a label. Emoticon codes are replaced by pictures; colours and line breaks are removed.
std::string ChatText(std::string_view msg);
/// Returns the same as ChatText, but without the pictures.
std::string ChatWords(std::string_view msg);
/// Returns whether the line would be invisible, for example because it consists of spaces.
bool SaysNothing(std::string_view msg);
/// Returns the names of the emoticons' pictures. The code "/0003" in a line stands for the fourth one.
const std::vector<std::string>& ChatFaces();
