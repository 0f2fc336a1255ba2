#include "features/chat-mail/screens/chatall.h"

#include "battle/modes/room/roombattle.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/social/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "features/chat-mail/screens/chatfly.h"
#include "features/chat-mail/screens/chatprivate.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "net/socketserver.h"
#include "platform/text/terms.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(ChatFaceButton)
DESCRIBE(ChatPhraseCell, txtPhrase)
DESCRIBE(ChatAll, tabController, worldChannel, guildChannel, sysChannel, privateChannel, chatFly, input, joinGuild, inputRow, control,
    expressionPanel, phrasePanel, flyRow, faces, phrases, KeyChatFly, btnGuildDics, guildBossButton, btnFaces, btnPhrases, newMsg, newWorld,
    newSys, TxtOnlineNum, clickBtn, OnClickSend, OnClickFaces, OnClickFace, OnClickPhrases, OnPhrase, SendGuildDice, onClickWorldTalk,
    OnClickGuildBoss, OnClickJoinGuild, updateKeyChatFly, autoChatFly)

using M::Language;

namespace {

constexpr int32_t diceCD = 3;
constexpr char diceKey[] = "curChatServerTime";

/// Returns whether the player has thrown the dice too recently. A stored time that is too far in the future comes from a server with
/// another clock, and is ignored.
bool MustWaitForDice()
{
    const int32_t left = Prefs().Get(diceKey, 0) - Singleton::Instance()->curServerTime();
    return left > 0 && left <= diceCD;
}

void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }

/// Returns the level from which on players can write in the world chat.
int32_t TalkLevel()
{
    constexpr int32_t worldChat = 351;
    const auto rule = OpenFunc::OpenDB(worldChat);
    return rule ? rule->lv : 0;
}

}

void ChatPhraseCell::UpdateUI() { txtPhrase->text = data->content; }

void ChatAll::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::chat->onLine.Add(*this, &ChatAll::OnLine);
    DataPort::chat->onJump.Add(*this, &ChatAll::JumpType);
    DataPort::chat->OnReceivedChat.Add(*this, &ChatAll::OnReceivedChat);
    DataPort::redV2->onUpdated.Add(*this, &ChatAll::ShowBadges);
    DataPort::user->onValueChanged.Add(*this, &ChatAll::OnUser);
    DataPort::social->onValueChanged.Add(*this, &ChatAll::OnSocial);
    DataPort::social->onValueChangedBlack.Add(*this, &ChatAll::OnSocial);
    privateChannel->onRead.Add(*this, &ChatAll::ShowBadges);
    SocketServer::AddHandle("local_connect", *this, &ChatAll::RequestPrivateChats); // some lines may have been lost with the old connection
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->pressEnded.Add(*this, &ChatAll::OnPressEnded);
    FillFaces(*this, *faces);
    phrases->Rows(Rows<Base_chatTip>().All());
    tabController->Kids().at(Guild)->Shown(OpenFunc::isOpenServer(g公会聊天) != 0); // 0: switched off, as without the feature for guilds
}

/// Shows the chat at once with the known lines. Only the private chats wait for the server's reply.
void ChatAll::OnBeforeShow()
{
    worldChannel->Fill(DataPort::chat->worldChat);
    sysChannel->Fill(DataPort::chat->sysChat);
    ShowReminder();
    const Any data = GetPinelineData();
    const auto* page = data.Value<ChatJumpType>();
    JumpType(page ? *page : ChatJumpType::NOT);
    RequestPrivateChats();
    Repeat(1, 1, "autoChatFly");
}

/// Requests the private chats, and shows them when they have arrived.
void ChatAll::RequestPrivateChats()
{
    DataPort::chat->GetPrivateData([there = Ref<ChatAll>(*this)] {
        if (there)
            there->OnPrivateData();
    });
}

/// Shows a button to the guild's boss if a leader of the guild has sent a reminder, and the player hasn't fought the boss today.
void ChatAll::ShowReminder() { guildBossButton->Shown(DataPort::guild->IsRemindedOfBoss()); }

/// Updates the screen, since the player may join or leave a guild while its chat is open.
void ChatAll::OnUser()
{
    ShowReminder();
    if (curChannel_ == Guild && joinGuild->Shown() == IsInGuild())
        clickBtn(Guild);
}

void ChatAll::OnDestroy()
{
    if (!DataPort::chat)
        return;
    DataPort::redV2->UpdateAllNode("root/chat");
    DataPort::chat->SaveRedRecord();
}

/// Called when the private chats have been loaded.
void ChatAll::OnPrivateData()
{
    DataPort::chat->privateNumForLogin = 0;
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Chat);
    DataPort::redV2->UpdateAllNode("root/chat");
    privateChannel->UpdateUI();
    ShowBadges();
}

/// Updates the private chats, as their buttons depend on the list of friends.
void ChatAll::OnSocial()
{
    if (curChannel_ == Private)
        privateChannel->UpdateUI();
}

void ChatAll::JumpType(ChatJumpType page) { tabController->OnSwitchTab(int32_t(page)); }

// ---- Lines ----

/// Shows a new message in its channel.
void ChatAll::OnLine(ChatMsgType kind, const Ptr<ChatData>& line)
{
    if (kind == ChatMsgType::WorldMsg) {
        worldChannel->SendMsg(line);
        if (KeyChatFly->On())
            chatFly->sendChatFly(line->msg);
        autoFlyShowTime = 30; // seconds until an older line flies across the screen
    } else if (kind == ChatMsgType::GuildMsg) {
        guildChannel->SendMsg(line);
    } else if (kind == ChatMsgType::SysMsg) {
        sysChannel->SendMsg(line);
    } else {
        privateChannel->UpdateUI();
    }
    ShowBadges();
}

/// Called after the red dots were updated, so that the dot for a line that is visible already can be removed.
void ChatAll::OnReceivedChat(std::string type, json::object)
{
    if (type == "guildChat")
        SeeGuildLines();
    if (type != "privateChat")
        return;
    privateChannel->UpdateUI();
    ShowBadges();
}

/// Shows on the tabs which channels have new lines, and how many private ones are unread.
void ChatAll::ShowBadges()
{
    constexpr int32_t most = 99;
    int64_t unread = DataPort::chat->privateNum();
    for (const auto& talk : DataPort::chat->ListChatUserPrivate)
        unread += talk->UnreadLines();
    newMsg->Shown(unread > 0);
    newMsg->text = unread > most ? "99+" : std::to_string(unread);
    if (curChannel_ == World)
        DataPort::chat->HaveWorldNew = false;
    if (curChannel_ == System)
        DataPort::chat->HaveSysNew = false;
    newWorld->Shown(DataPort::chat->HaveWorldNew);
    newSys->Shown(DataPort::chat->HaveSysNew);
}

// ---- Channels ----

bool ChatAll::IsInGuild() const { return DataPort::user->data && DataPort::user->data->gid > 0; }

/// Switches to another channel.
void ChatAll::clickBtn(int32_t channel)
{
    curChannel_ = Channel(channel);
    const bool isGuild = channel == Guild;
    worldChannel->Shown(channel == World);
    guildChannel->Shown(isGuild && IsInGuild());
    sysChannel->Shown(channel == System);
    joinGuild->Shown(isGuild && !IsInGuild());
    inputRow->Shown(channel != System && (!isGuild || IsInGuild()));
    control->Shown(channel == World);
    flyRow->Shown(channel == World);
    btnGuildDics->Shown(isGuild);
    TxtOnlineNum->Shown(isGuild && IsInGuild());
    expressionPanel->Shown(false);
    phrasePanel->Shown(false);
    privateChannel->IsPrivateChoose(channel == Private);
    if (isGuild && IsInGuild())
        GetGuildChat();
    SeeGuildLines();
    ShowBadges();
}

/// Removes the red dot of the guild's chat if the chat is visible.
void ChatAll::SeeGuildLines()
{
    if (curChannel_ == Guild && object->ActiveInScene())
        DataPort::redMessage->OnRedNodeClick("guild/chat/gline");
}

/// Shows the known lines of the guild's chat, then requests the latest ones from the server.
void ChatAll::GetGuildChat()
{
    guildChannel->Fill(DataPort::chat->guildChat);
    Request("Chat.getGuildChat").Quietly().Send(*this, [](ChatAll& chat, const json::object& reply) {
        if (const json::value* here = reply.if_contains("num"))
            chat.TxtOnlineNum->text = Language::DebugGet(21511, { values::TextForm(*here) }); // "Online: {0}"
        const json::value* list = reply.if_contains("list");
        if (!list)
            return;
        DataPort::chat->guildChat.clear();
        DataPort::chat->LoadGuildChatData(*list, /*addMain=*/false);
        chat.guildChannel->Fill(DataPort::chat->guildChat);
    });
}

void ChatAll::OnClickJoinGuild()
{
    if (RoomBattle::KeepsPlayer())
        return;
    int32_t lv = 0;
    if (!OpenFunc::IsOpen(g公会, &lv))
        return TipPort::ViewSys(Language::DebugGet(67, { lv })); // "Opens at level {0}."
    MainController::OpenUI(UIViewName::GUILD_MAIN);
    OnBackKey();
}

/// Asks the player whether to go to the guild's boss, after a leader of the guild has sent a reminder.
void ChatAll::OnClickGuildBoss()
{
    if (RoomBattle::KeepsPlayer())
        return;
    Request("GuildBoss.checkRemind").Send(*this, [](ChatAll& chat) {
        chat.guildBossButton->Shown(false);
        TipPort::ViewDialog({ .content = Language::DebugGet(21505, { Escaped(DataPort::user->data->name) }), // "{0}, the guild boss is…"
            .isAnswer = true,
            .enterBtnName = Language::DebugGet(2027), // "Go"
            .onEnter = [] {
                MainController::CloseUI(UIViewName::CHAT);
                MainController::Reopen(UIViewName::GUILD_MAIN, { .data = New<GuildJumpVo>(GuildJumpVo { UIViewName::GUILD_BOSS, {} }) });
            } });
    });
}

// ---- Sending ----

bool MayTalk()
{
    const int32_t least = TalkLevel();
    const bool hasLevel = DataPort::user->Lv() >= least;
    if (!hasLevel)
        TipPort::ViewSys(Language::DebugGet(21506, { least })); // "You can write here from level {0}."
    return hasLevel;
}

void HideUnlessPressed(Widget& picker, const Widget& opener, const Ref<Widget>& pressed)
{
    for (Ref<Widget> each = pressed; each; each = each->Parent())
        if (each.Get() == &picker || each.Get() == &opener)
            return;
    picker.Shown(false);
}

void RefocusInput(Input& input)
{
    if (!input.world.Get<text::Terms>().isTouched)
        input.world.Find<Ui>()->GiveKeys(&input);
}

void FillFaces(Object& screen, Grid& faces)
{
    for (size_t i = 0; i < ChatFaces().size(); ++i) {
        const auto button = templates.Make<Button>("ChatFaceButton", faces);
        button->icon = "chat/" + ChatFaces()[i];
        button->click.Bind(screen, "OnClickFace", { json::value(fmt::format("/{:04}", i)) });
    }
}

void WriteFace(Input& input, Widget& picker, const std::string& code)
{
    if (int32_t(values::Utf16Length(input.text) + code.size()) <= input.longest)
        input.Type(code);
    picker.Shown(false);
    RefocusInput(input);
}

/// Sends the text to the open channel. The text stays in the input until the server has confirmed it.
void ChatAll::OnClickSend()
{
    const std::string msg = input->text;
    if (curChannel_ != Guild && !MayTalk())
        return;
    if (SaysNothing(msg))
        return Tell(21501); // "Write something first."
    if ((curChannel_ == Private && privateChannel->Channel().empty()) || !sending_.Begin(msg))
        return;
    if (curChannel_ == World)
        SendWorld(msg);
    else if (curChannel_ == Guild)
        SendGuild(msg, /*isDice=*/false);
    else if (curChannel_ == Private)
        SendPrivate(msg);
}

/// Removes the sent line from the input, once the server has accepted it.
void ChatAll::Sent()
{
    sending_.Arrived(*input);
    expressionPanel->Shown(false);
}

void ChatAll::SendWorld(const std::string& msg)
{
    SendToWorld(msg, /*isHorn=*/false, [there = Ref<ChatAll>(*this)](bool hasArrived) {
        if (!there)
            return;
        if (!hasArrived)
            return there->sending_.Refused();
        there->Sent();
        there->worldChannel->GoToBottom();
    });
}

/// Sends a line to the guild's chat, or throws the dice there. The server decides what the dice show.
void ChatAll::SendGuild(const std::string& msg, bool isDice)
{
    const std::string sender = isDice ? "" : ChatSender::OfPlayer(ChatMsgType::GuildMsg);
    Request("Chat.guildChat", { { "name", sender }, { "msg", isDice ? "" : msg }, { "isGuildTalk", int32_t(isDice) } })
        .Send(
            *this, [sender](ChatAll& chat, const json::object& reply) { chat.OnGuildSent(reply, sender); },
            [](ChatAll& chat) { chat.sending_.Refused(); });
}

/// Shows the player's own message or throw of the dice in the guild channel, once the server has accepted it.
void ChatAll::OnGuildSent(const json::object& reply, const std::string& sender)
{
    if (reply.contains("ChatErr")) {
        sending_.Refused();
        return TellChatErr(reply);
    }
    const bool isDice = reply.contains("guildDice");
    const std::string msg = values::TextIn(reply, "msg"), name = isDice ? values::TextIn(reply, "name") : sender;
    const auto line = DataPort::chat->SaveGuild(
        name, isDice ? Port_chat::GetChatString(ChatStringType::GuildDice, msg) : msg, ChatMsgType::MyMsg, /*jump=*/0, "");
    DataPort::chat->onLine(ChatMsgType::GuildMsg, line);
    guildChannel->GoToBottom();
    if (!isDice)
        return Sent();
    Prefs().Set(diceKey, Singleton::Instance()->curServerTime() + diceCD);
    btnGuildDics->grey = true;
}

void ChatAll::SendGuildDice()
{
    if (!MustWaitForDice())
        SendGuild("1", /*isDice=*/true); // for the dice, the text isn't sent
}

/// Sends a line to the open private chat, and shows it as soon as the server has accepted it.
void ChatAll::SendPrivate(const std::string& msg)
{
    const std::string channel = privateChannel->Channel();
    const std::string sender = ChatSender::OfPlayer(ChatMsgType::PrivateMsg);
    Request("Chat.privateChat", { { "name", sender }, { "msg", msg }, { "fid", channel } })
        .Send(
            *this,
            [=](ChatAll& chat, const json::object& reply) {
                if (reply.contains("noUser"))
                    return chat.sending_.Refused();
                const auto line = New<ChatData>();
                line->name = sender;
                line->msg = msg;
                line->type = ChatMsgType::MyMsg;
                line->channel = channel;
                line->chatTime = values::IntIn(reply, "time", Singleton::Instance()->curServerTime());
                line->uid = std::to_string(DataPort::user->Uid());
                DataPort::chat->UpdatePrivateData(channel, line);
                if (const auto& social = DataPort::social->uSocial) // the server has opened the conversation again, if it was closed
                    social->fchat = Port_chat::WithoutPlayer(social->fchat, channel);
                chat.Sent();
                DataPort::chat->onLine(ChatMsgType::PrivateMsg, line);
            },
            [](ChatAll& chat) { chat.sending_.Refused(); });
}

// ---- Panels next to the input ----

void ChatAll::OnPressEnded(Ref<Widget> pressed, bool)
{
    HideUnlessPressed(*expressionPanel, *btnFaces, pressed);
    HideUnlessPressed(*phrasePanel, *btnPhrases, pressed);
}

void ChatAll::OnClickFaces()
{
    expressionPanel->Shown(!expressionPanel->Shown());
    phrasePanel->Shown(false);
}

void ChatAll::OnClickFace(const std::string& code) { WriteFace(*input, *expressionPanel, code); }

void ChatAll::OnClickPhrases()
{
    phrasePanel->Shown(!phrasePanel->Shown());
    expressionPanel->Shown(false);
}

/// Replaces the text in the input by a phrase from the list.
void ChatAll::OnPhrase(int32_t row)
{
    const auto& all = Rows<Base_chatTip>().All();
    if (row >= 0 && row < std::ssize(all) && inputRow->Shown())
        input->text = all[size_t(row)]->content;
    phrasePanel->Shown(false);
    RefocusInput(*input);
    input->Press(Key::End);
}

/// Opens the window for an announcement to all players, which costs a horn.
void ChatAll::onClickWorldTalk() { MainController::OpenUI("WorldTalk", { .parent = MainController::ContainerFrontTop() }); }

/// Stores whether lines of the world chat fly across the screen.
void ChatAll::updateKeyChatFly(bool isOn) { Prefs().Set("isChatFly", isOn ? "1" : "0"); }

/// Called once a second. If nobody has written for a while, an older line flies across the screen.
void ChatAll::autoChatFly()
{
    btnGuildDics->grey = MustWaitForDice();
    const auto& lines = DataPort::chat->worldChat;
    if (!KeyChatFly->On() || lines.size() < 2)
        return;
    if (autoFlyShowTime < 1) {
        const ChatData& line = *lines[world.random.Below(lines.size())]; // the sender may have been blocked since
        if (!DataPort::chat->HaseUIDChatBlack(std::to_string(ChatSender::Read(line.name).uid)))
            chatFly->sendChatFly(line.msg);
        autoFlyShowTime = 30; // seconds until an older line flies across the screen
    }
    --autoFlyShowTime;
}
