#include "features/chat-mail/screens/msgsender.h"

#include "core/log.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "features/chat-mail/screens/chatfly.h"
#include "features/chat-mail/screens/chatnametip.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(MsgPanel, name, txtMsg)
DESCRIBE(MsgSender, wordList, wordOfReplace, canDisappear, disappearTime, minAlpha, senderMinHeight, senderMaxHeight, world_, system_, tabs,
    input, handle, OnClickTab, OnSendClick, OnResize)

void MsgPanel::UpdateUI()
{
    const ChatSender sender = ChatSender::Read(data->name);
    name->text = Escaped(sender.name) + ":";
    name->uid = sender.uid ? std::to_string(sender.uid) : "";
    txtMsg->text = ChatText(data->msg);
    txtMsg->color = data->type == ChatMsgType::SysMsg ? "red" : data->type == ChatMsgType::MyMsg ? "#ffd0ff" : "white";
}

void MsgSender::OnCreate()
{
    for (const auto& list : { world_, system_ }) {
        list->cell = "MsgPanel";
        list->cellFor = {};
    }
    world_->Fill(DataPort::chat->worldChat);
    system_->Fill(DataPort::chat->sysChat);
    DataPort::chat->onLine.Add(*this, &MsgSender::OnLine);
}

void MsgSender::OnLine(ChatMsgType kind, const Ptr<ChatData>& line)
{
    if (kind == ChatMsgType::WorldMsg)
        world_->SendMsg(line);
    else if (kind == ChatMsgType::SysMsg)
        system_->SendMsg(line);
}

void MsgSender::OnClickTab(int32_t tab)
{
    world_->Shown(tab == 0);
    system_->Shown(tab != 0);
    input->Widget::Shown(tab == 0);
    ActivateMsgSender();
}

/// It fades slowly, and is back at once.
void MsgSender::OnFrame()
{
    timer = input->HasKeys() || IsPressed() || !canDisappear ? 0 : timer + world.clock.Delta();
    const bool isFaded = timer >= disappearTime;
    alpha = isFaded ? alpha + (minAlpha - alpha) * std::min(1.f, 5 * world.clock.Delta()) : 1;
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
    constexpr int32_t least = 15;
    if (DataPort::user->Lv() < least)
        return spdlog::info("团队达15级后才可发言");
    if (input->text.empty())
        return spdlog::info("不能发送空信息");
    SendToWorld(Masked(input->text, wordList, wordOfReplace), false, [there = Ref<MsgSender>(*this)] {
        if (there)
            there->input->text.clear();
    });
}

void MsgSender::OnResize(Touch touch)
{
    h = std::clamp(Place().h - touch.moved.y, senderMinHeight, senderMaxHeight);
    ActivateMsgSender();
}
