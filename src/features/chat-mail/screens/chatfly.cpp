#include "features/chat-mail/screens/chatfly.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/chat-mail/chatsender.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/ui/fonts.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(ChatFly)
DESCRIBE(ChatWorldScroll, txtName, txtContent, window)
DESCRIBE(ChatWorldTalk, count, curFontNum, info, btnSend, refreshTextNum, Buy, Send)

using M::Language;

namespace {

constexpr int32_t hornItem = 1043;
constexpr float rate = 30; // speeds are given for a thirtieth of a second

}

void TellChatErr(const json::object& reply)
{
    // Other values than these two aren't errors.
    if (const std::string reason = values::TextForm(reply.at("ChatErr")); reason == "0" || reason == "1")
        TipPort::ViewSys(Language::DebugGet(21507)); // "You are writing too fast. Please wait a moment."
}

void SendToWorld(const std::string& msg, bool isHorn, std::function<void(bool hasArrived)> ended)
{
    constexpr double leastPause = 5; // in seconds
    if (!isHorn && TheWorld().clock.RealNow() - DataPort::chat->lastWorldChatTime < leastPause) {
        TipPort::ViewSys(Language::DebugGet(21507)); // "You are writing too fast. Please wait a moment."
        return ended(false);
    }
    const std::string sender = ChatSender::OfPlayer(ChatMsgType::WorldMsg);
    SocketController::api(
        "Chat.worldChat", { { "name", sender }, { "msg", msg }, { "isWorldTalk", int32_t(isHorn) } },
        [=](const json::object& reply) {
            if (reply.contains("ChatErr")) {
                TellChatErr(reply);
                return ended(false);
            }
            DataPort::chat->lastWorldChatTime = TheWorld().clock.RealNow();
            const std::string said = values::TextIn(reply, "msg", msg);
            DataPort::chat->SaveWorld(sender, said, ChatMsgType::MyMsg, 0, ""); // 0 and "": the line has no link
            if (isHorn)
                DataPort::chat->onHorn(sender, said);
            ended(true);
        },
        [ended](const json::object&, const std::string&) { ended(false); },
        // The screen isn't blocked, since the server may need a moment to send the line to all players of a crowded world.
        Curtain::Hide);
    SocketServer::ShowIfLate("Chat.worldChat");
}

// ---- Lines that fly across the screen ----

float ChatFly::getFontSpeed(std::string_view msg) { return msg.size() <= 10 ? 3 : msg.size() <= 20 ? 5 : 7; }

/// Returns a random font size. Medium sizes are the most frequent.
float ChatFly::getFontSize() const
{
    constexpr std::array sizes { 24, 26, 28, 30, 32, 34, 36 }, weights { 5, 10, 20, 30, 20, 10, 5 };
    int64_t drawn = int64_t(world.random.Below(100));
    for (size_t i = 0; i < sizes.size(); ++i)
        if ((drawn -= weights[i]) < 0)
            return float(sizes[i]);
    return 30;
}

void ChatFly::sendChatFly(const std::string& msg)
{
    constexpr size_t most = 30;
    const std::string words = ChatWords(msg);
    if (words.empty() || ShowCells.size() >= most)
        return;
    Ref<Label> line;
    if (unShowCells.empty()) {
        line = templates.Make<Label>("ChatFlyCell", *this);
    } else {
        line = unShowCells.front();
        unShowCells.erase(unShowCells.begin());
    }
    line->text = fmt::format("<size={}>{}</size>", getFontSize(), words);
    line->Shown(true);
    line->x = Place().w - float(world.random.Below(50));
    line->y = float(world.random.Below(size_t(std::max(1.f, Place().h - 50))));
    line->w = line->Wanted().x;
    line->shift.x = 0;
    ShowCells.push_back({ line, getFontSpeed(words) });
}

/// Moves the flying lines. Those that have left the screen are hidden, and used again for later ones.
void ChatFly::OnFrame()
{
    std::erase_if(ShowCells, [this](const Flying& flying) {
        const auto& [line, speed] = flying;
        line->shift.x -= speed * rate * world.clock.Delta();
        const bool isOut = line->x + line->shift.x + line->w.points < 0;
        if (isOut) {
            line->Shown(false);
            unShowCells.push_back(line);
        }
        return isOut;
    });
}

// ---- The line on the main screen ----

namespace {

constexpr double scrollTime = 5; // the time in seconds for which each line is visible

}

void ChatWorldScroll::OnCreate()
{
    DataPort::chat->onLine.Add(*this, &ChatWorldScroll::OnLine);
    DataPort::chat->onHorn.Add(*this, &ChatWorldScroll::SetHorn);
    alpha = 0;
}

/// Ends the current text, so that it isn't continued when the main screen is shown again.
void ChatWorldScroll::OnDisable()
{
    isHorn = isShown_ = false;
    newest_ = nullptr;
    scrollNum = 0;
    alpha = 0;
}

void ChatWorldScroll::OnLine(ChatMsgType kind, const Ptr<ChatData>& line)
{
    // While the main screen is hidden, lines are ignored, as they would be outdated later.
    if (kind == ChatMsgType::WorldMsg && !isHorn && object->ActiveInScene())
        newest_ = line;
}

void ChatWorldScroll::SetHorn(const std::string& name, const std::string& msg) { Show(name, msg, /*isHorn=*/true); }

/// Shows a line of the world chat with its sender. If it comes from a horn, the text is golden, and other lines can't interrupt it.
void ChatWorldScroll::Show(const std::string& name, const std::string& msg, bool isFromHorn)
{
    if (!Shown() || !OpenFunc::IsOpen(l聊天))
        return;
    isHorn = isFromHorn;
    txtName->text = Escaped(ChatSender::Read(name).name) + ":";
    txtContent->text = isHorn ? "<color=#ffff3a>" + ChatText(msg) + "</color>" : ChatText(msg);
    txtContent->shift.y = positionY = 0;
    scrollNum = 0;
    isShown_ = true;
    next_ = world.clock.Now() + scrollTime;
    world.tweens.Kill(*this); // the previous text may still be fading out
    alpha = 1;
}

/// Shows the newest line. A longer text scrolls line by line, and fades out at its end.
void ChatWorldScroll::OnFrame()
{
    if (const auto line = std::exchange(newest_, nullptr); line && !isHorn) // only the latest of all lines since the last frame
        Show(line->name, line->msg, /*isHorn=*/false);
    if (!isShown_)
        return;
    const float lineHeight = theme::LineHeight(txtContent->font->size);
    const auto lineCount = int32_t(std::round(txtContent->Place().h / lineHeight));
    // A single line needs more room, so that the lower parts of its letters aren't cut off.
    window->h = lineHeight + (lineCount > 1 ? 0 : 5);
    window->shift.y = lineCount > 1 ? 0 : 2.5f; // keeps it at the height of the name
    txtContent->shift.y += (positionY - txtContent->shift.y) * std::min(1.f, world.clock.Delta() * 2);
    if (world.clock.Now() < next_)
        return;
    next_ = world.clock.Now() + scrollTime;
    if (scrollNum + 1 < lineCount) {
        positionY = -lineHeight * float(++scrollNum) - 1; // one more point hides the lower parts of the letters in the line above
    } else {
        isHorn = isShown_ = false;
        world.tweens.To(*this, &Widget::alpha, 0.f, 0.25);
    }
}

// ---- The horn ----

void ChatWorldTalk::OnBeforeShow()
{
    OnRecordsChanged();
    refreshTextNum();
}

int32_t ChatWorldTalk::Horns() const { return DataPort::item->CountInBag(hornItem); }

void ChatWorldTalk::refreshTextNum() { curFontNum->text = fmt::format("({}/{})", values::Utf16Length(info->text), info->longest); }

/// Offers the player a horn, if the shop sells any.
void ChatWorldTalk::Buy()
{
    const auto good = DataPort::exchange->GetBuyAwardID(fmt::format("i_{}", hornItem));
    const auto item = DataPort::item->ListBaseItem.Find(hornItem);
    if (!good || !item)
        return TipPort::ViewSys(Language::DebugGet(21502)); // "Horns are sold out."
    TipPort::ViewBuy(New<TipBuyVo>(TipBuyVo { .name = item->name,
        .info = item->info,
        .price = float(good->price),
        .moneyType = good->payType,
        .onSuccess = [] { TipPort::ViewSys(Language::DebugGet(17)); }, // "Bought."
        .originData = item,
        .baseId = good->id }));
}

void ChatWorldTalk::Send()
{
    if (SaysNothing(info->text))
        return TipPort::ViewSys(Language::DebugGet(21501)); // "Write something first."
    if (Horns() < 1)
        return TipPort::ViewSys(Language::DebugGet(21503)); // "You have no horn."
    if (!sending_.Begin(info->text))
        return;
    SendToWorld(info->text, /*isHorn=*/true, [there = Ref<ChatWorldTalk>(*this)](bool hasArrived) {
        if (!there)
            return;
        if (!hasArrived)
            return there->sending_.Refused();
        there->sending_.Arrived(*there->info);
        there->OnBackKey();
    });
}
