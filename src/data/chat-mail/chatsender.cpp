#include "data/chat-mail/chatsender.h"

#include "core/stringextensions.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>

namespace {

/// Returns the number in a text, or 0 if the text is no number. The texts come from other players.
int32_t Number(std::string_view text) { return values::FindNumber<int32_t>(text).value_or(0); }

/// Returns a text in a form that can be an item of the list. An empty item would be lost when the list is read, and a comma would begin
/// another item. Texts that look like tags would be removed: "<b>Wren" could pretend to be Wren, and a player whose name consists only of
/// tags couldn't be blocked.
std::string Item(const std::string& text) { return text.empty() ? " " : values::Widened(text, ",<"); }

/// Returns the hero in the sender's picture as an award code, such as "p_1001:0", or "p_1001_2:0" in its second phase.
std::string Head(const User_pet& role)
{
    return role.curPhase() >= 2 ? fmt::format("p_{}_{}:0", role.pid, role.curPhase()) : fmt::format("p_{}:0", role.pid);
}

}

ChatSender ChatSender::Read(std::string_view field)
{
    const std::vector<std::string> items = values::Split(StringExtensions::CleanRichText(std::string(field)));
    const auto item = [&](size_t index) { return index < items.size() ? items[index] : std::string(); };
    std::string name = item(0);
    name.erase(0, name.find_first_not_of(' ')); // In lines of the game itself, the name begins with a space.
    return { .name = std::move(name),
        .time = item(2),
        .lv = Number(item(1)),
        .uid = Number(item(3)),
        .vip = Number(item(5)),
        .coat = Number(item(7)),
        .head = item(4) };
}

std::string ChatSender::Write(ChatMsgType channel) const
{
    if (channel == ChatMsgType::PrivateMsg)
        return fmt::format("{},{},{},{}", Item(name), Item(time), Item(head), vip);
    const std::string field = fmt::format("{},{},<color=#D2B87DFF>{}</color>,{},{},{}", Item(name), lv, Item(time), uid, Item(head), vip);
    if (channel == ChatMsgType::GuildMsg)
        return field;
    return coat == 0 ? fmt::format("{},{}", field, Item(name)) : fmt::format("{},{},{}", field, Item(name), coat);
}

ChatSender ChatSender::Own()
{
    const auto user = DataPort::user->GetUser();
    const auto role = DataPort::user->Role();
    if (!user || !role)
        return {};
    return { .name = user->name, .lv = user->lv, .uid = user->uid, .vip = user->vip, .head = Head(*role) };
}

std::string ChatSender::OfPlayer(ChatMsgType channel)
{
    ChatSender sender = Own();
    if (sender.uid == 0)
        return "";
    const DateTime now = Func::GetTime(Singleton::Instance()->curServerTime());
    sender.time = fmt::format("{:02}:{:02}", now.hour, now.minute);
    return sender.Write(channel);
}

int32_t ChatSender::HeroId() const
{
    if (!head.starts_with("p_"))
        return 0;
    const std::string_view rest = std::string_view(head).substr(2);
    return Number(rest.substr(0, rest.find_first_of("_:|")));
}

// ---- Texts ----

const std::vector<std::string>& ChatFaces()
{
    static const std::vector<std::string> faces { "smileface", "laughface", "winkface", "loveface", "coolface", "wowface", "sadface",
        "cryface", "angryface", "sleepyface", "heart", "petal", "star", "lantern", "flame", "trophy" };
    return faces;
}

namespace {

/// Returns the length of the tag at the beginning of the text, if it must not be displayed, otherwise 0. That applies to colours and to all
/// closing tags. A tag without ">" reaches to the end of the text. "</3", a broken heart, is no tag.
size_t HiddenTag(std::string_view text)
{
    const bool isEnd = text.starts_with("</") && (text.size() == 2 || !std::isdigit(static_cast<unsigned char>(text[2])));
    if (!isEnd && !text.starts_with("<c"))
        return 0;
    const size_t end = text.find('>');
    return end == text.npos ? text.size() : end + 1;
}

/// Returns the name of the picture for an emoticon code at the beginning of the text, or null.
const std::string* FaceOf(std::string_view text)
{
    constexpr size_t digits = 4;
    if (text.size() <= digits || text[0] != '/' || text.substr(1, digits).find_first_not_of("0123456789") != text.npos)
        return nullptr;
    const auto index = size_t(Number(text.substr(1, digits)));
    return index < ChatFaces().size() ? &ChatFaces()[index] : nullptr;
}

/// Converts a message for display: `picture` replaces the codes of faces, and hidden tags are removed.
template <class Picture>
std::string Read(std::string_view msg, Picture picture)
{
    std::string shown;
    for (size_t i = 0; i < msg.size() && shown.size() < 4 * LongestChatLine;) {
        if (const size_t tag = HiddenTag(msg.substr(i))) {
            i += tag;
        } else if (const std::string* face = FaceOf(msg.substr(i))) {
            shown += picture(*face);
            i += 5; // the length of a code such as "/0003"
        } else {
            if (static_cast<unsigned char>(msg[i]) >= ' ')
                shown += Escaped(std::string(1, msg[i]));
            ++i;
        }
    }
    return shown;
}

}

std::string ChatText(std::string_view msg)
{
    return Read(
        values::Utf16Prefix(msg, LongestChatLine), [](const std::string& face) { return fmt::format("<sprite name=chat/{}>", face); });
}

std::string ChatWords(std::string_view msg)
{
    return Read(values::Utf16Prefix(msg, LongestChatLine), [](const std::string&) { return std::string(); });
}

bool SaysNothing(std::string_view msg) { return values::Trimmed(ChatText(msg)).empty(); }
