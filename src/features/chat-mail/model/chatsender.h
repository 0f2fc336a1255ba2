#pragma once

#include "features/chat-mail/model/chatdata.h"

/// Who said a line. On the wire that is one text of items parted by commas, and each channel orders them in its own way:
///
///     world     name, level, time, uid, head, VIP level, name, costume (if there is one)
///     guild     name, level, time, uid, head, VIP level
///     private   name, time, head, VIP level
///     system    name, 1, time
struct ChatSender {
    /// Reads what came with a line. Colours are dropped, and items that don't fit stay empty.
    static ChatSender Read(std::string_view field);
    /// Returns the text for a channel: GuildMsg or PrivateMsg, or WorldMsg, which holds everything.
    std::string Write(ChatMsgType channel = ChatMsgType::WorldMsg) const;
    /// Returns the player as sender, without a time.
    static ChatSender Own();
    /// The player, for a line that is about to be sent to that channel: WorldMsg, GuildMsg or PrivateMsg.
    static std::string OfPlayer(ChatMsgType channel);

    /// The hero whose face it shows, or 0.
    int32_t HeroId() const;

    std::string name, time;
    int32_t lv = 0, uid = 0, vip = 0;
    int32_t coat = 0; // the costume that the face wears
    std::string head; // an award code: "p_1001:0", with the phase "p_1001_2:0"
};

/// What a player wrote, for a label: a run of plain text with the pictures that its codes name. Colours and line breaks are dropped.
std::string ChatText(std::string_view msg);
/// Returns the text of ChatText without pictures.
std::string ChatWords(std::string_view msg);
/// Whether nobody would see anything of it, such as of blanks.
bool SaysNothing(std::string_view msg);
/// The pictures for lines. "/0003" in a line stands for the fourth.
const std::vector<std::string>& ChatFaces();
