#include "features/chat-mail/screens/msgsender.h"

#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/chat-mail/screens/chatall.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "features/chat-mail/screens/chatfly.h"
#include "features/chat-mail/screens/chatmain.h"
#include "features/chat-mail/screens/chatnametip.h"
#include "game/uiviewname.h"
#include "platform/ui/ui.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(MsgPanel, name, txtMsg)
DESCRIBE(MsgSender, wordList, wordOfReplace, canDisappear, disappearTime, minAlpha, senderMinHeight, senderMaxHeight, openWidth, openHeight,
    world_, system_, tabs, input, body, handle, control, inputRow, btnEnter, hint, expressionPanel, newWorld, newSys, btnFaces, faces,
    KeyChatFly, chatFly, btnSend, OnClickTab, ControllerChatUI, OnInputExpressionClick, OnClickFace, onClickWorldTalk, OnClickChat,
    OnResize, ActivateMsgSender)

void MsgPanel::UpdateUI()
{
    const ChatSender sender = ChatSender::Read(data->name);
    const bool isMine = data->type == ChatMsgType::MyMsg;
    name->Shown(data->type != ChatMsgType::SysMsg);
    name->text = Escaped(sender.name) + ":";
    name->color = isMine ? "#ff9191" : "white";
    name->uid = sender.uid ? std::to_string(sender.uid) : "";
    txtMsg->text = ChatText(data->msg);
    txtMsg->color = data->type == ChatMsgType::SysMsg ? "red" : isMine ? "#ffd0ff" : "white";
}

void MsgSender::OnCreate()
{
    world_->Fill(DataPort::chat->worldChat);
    system_->Fill(DataPort::chat->sysChat);
    for (const auto& list : { world_, system_ })
        list->pulled.Add(*this, &MsgSender::ActivateMsgSender);
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->pressEnded.Add(*this, &MsgSender::OnPressEnded);
    DataPort::chat->onLine.Add(*this, &MsgSender::OnLine);
    FillFaces(*this, *faces);
    for (const auto& mark : { newWorld, newSys, expressionPanel })
        mark->Shown(false);
    foldedW_ = w;
    foldedH_ = h;
}

void MsgSender::OnStart() { Fold(true); }
void MsgSender::OnEnable() { ChatMain::ShowStrip(false); }
void MsgSender::OnDisable() { ChatMain::ShowStrip(true); }

void MsgSender::OnLine(ChatMsgType kind, const Ptr<ChatData>& line)
{
    const bool isSystem = kind == ChatMsgType::SysMsg;
    if (kind != ChatMsgType::WorldMsg && !isSystem)
        return;
    (isSystem ? system_ : world_)->SendMsg(line);
    if (isSystem != (tabs->Chosen() == 1)) // The other tab is open; 1 is the one for the system's messages.
        (isSystem ? newSys : newWorld)->Shown(true);
    if (!isSystem && KeyChatFly->On())
        chatFly->sendChatFly(line->msg);
}

void MsgSender::OnClickTab(int32_t tab)
{
    world_->Shown(tab == 0);
    system_->Shown(tab != 0);
    inputRow->Shown(!isClose && tab == 0);
    (tab == 0 ? newWorld : newSys)->Shown(false);
    ActivateMsgSender();
}

/// Folds the chat, so that it shows only the latest lines, or opens it.
void MsgSender::Fold(bool isFolded)
{
    isClose = isFolded;
    w = isFolded ? foldedW_ : layout::Size(openWidth);
    h = isFolded ? foldedH_ : layout::Size(openHeight);
    btnEnter->Shown(isFolded);
    for (const auto& part : { handle, control })
        part->Shown(!isFolded);
    expressionPanel->Shown(false);
    body->frame = isFolded ? "panel" : "window";
    body->pad = isFolded ? layout::Edges { 12, 8, 12, 8 } : layout::Edges { 18, 8, 18, 18 }; // a window has notches at its corners
    tabs->OnSwitchTab(isFolded ? 0 : tabs->Chosen());
    world_->GoToBottom();
}

/// Handles the button and the Enter key. If the chat is folded, opens it for writing. If the input is empty, folds the chat. Otherwise
/// sends the text.
void MsgSender::ControllerChatUI()
{
    if (isClose) {
        Fold(false);
        world.Find<Ui>()->GiveKeys(input.Get());
    } else if (input->text.empty()) {
        Fold(true);
    } else {
        OnSendClick();
    }
}

/// Lets the chat fade out while it isn't used. When it is used again, it is fully visible at once.
void MsgSender::OnFrame()
{
    const bool isUsed = isClose || input->HasKeys() || !canDisappear;
    timer = isUsed ? 0 : timer + world.clock.Delta();
    const bool isFaded = timer >= disappearTime;
    body->alpha = isFaded ? body->alpha + (minAlpha - body->alpha) * std::min(1.f, 5 * world.clock.Delta()) : 1;
    hint->Shown(isClose && DataPort::chat->worldChat.empty());
    btnSend->icon = input->text.empty() ? "ui/down" : "ui/next";
}

std::string MsgSender::Masked(std::string text, const std::vector<std::string>& words, std::string_view mask)
{
    for (const std::string& word : words)
        for (size_t at = word.empty() ? text.npos : text.find(word); at != text.npos; at = text.find(word, at + mask.size()))
            text.replace(at, word.size(), mask);
    return text;
}

void MsgSender::OnSendClick()
{
    constexpr int32_t least = 15; // the level from which players may write here; for the page "Chat", base_openfunc has another one
    if (DataPort::user->Lv() < least)
        return TipPort::ViewSys(M::Language::DebugGet(21506, { least })); // "You can write here from level {0}."
    if (SaysNothing(input->text))
        return TipPort::ViewSys(M::Language::DebugGet(21501)); // "Write something first."
    if (!sending_.Begin(input->text))
        return;
    SendToWorld(Masked(input->text, wordList, wordOfReplace), /*isHorn=*/false, [there = Ref<MsgSender>(*this)](bool hasArrived) {
        if (!there)
            return;
        if (!hasArrived)
            return there->sending_.Refused();
        there->sending_.Arrived(*there->input);
        there->world_->GoToBottom();
        RefocusInput(*there->input);
    });
}

void MsgSender::OnPressEnded(Ref<Widget> pressed, bool) { HideUnlessPressed(*expressionPanel, *btnFaces, pressed); }

void MsgSender::OnInputExpressionClick()
{
    expressionPanel->Shown(!expressionPanel->Shown());
    ActivateMsgSender();
}

void MsgSender::OnClickFace(const std::string& code)
{
    WriteFace(*input, *expressionPanel, code);
    ActivateMsgSender();
}

void MsgSender::onClickWorldTalk() { MainController::OpenUI("WorldTalk", { .parent = MainController::ContainerFrontTop() }); }
void MsgSender::OnClickChat() { MainController::OpenUI(UIViewName::CHAT); }

void MsgSender::OnResize(Touch touch)
{
    h = std::clamp(Place().h - touch.moved.y, senderMinHeight, senderMaxHeight);
    ActivateMsgSender();
}
