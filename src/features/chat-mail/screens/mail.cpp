#include "features/chat-mail/screens/mail.h"

#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/chat-mail/mailport.h"
#include "data/chat-mail/records.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/device/device.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/reddot.h"

#include <fmt/format.h>

DESCRIBE(MailItem, txt_Title, txt_Time, seal, redController)
DESCRIBE(MailScreen, list, noMail, detail, imgIsGet, scroll, txt_Title, txt_Content, txt_Time, itemCells, Btn_GetMail, Btn_Del, Btn_Jump,
    btn_AllGet, btn_AllDelect, OnPick, OnclickGetBtn, Del, OnClickUrl, OneKeyGet, OnClickOneKeyDelete, OnNews, updateTime)

using M::Language;

namespace {

constexpr int32_t day = 86'400;

int32_t Left(const User_mail& mail) { return mail.endtime - Singleton::Instance()->curServerTime(); }
std::string ClockText(int32_t seconds) { return Func::dateFormat("xx:xx:xx", seconds, /*onlyShowDay=*/true); }
/// Returns the name of the preference that stores whether to ask before all mails are deleted.
std::string AskKey() { return fmt::format("{}deleteMail", DataPort::user->Uid()); }

/// Returns whether the button "delete all" deletes this mail: it has been read, and contains no unclaimed prizes.
bool IsSpent(const User_mail& mail) { return (mail.status == MailBLL::Read || mail.status == MailBLL::Taken) && !MailBLL::HasPrizes(mail); }

}

void MailItem::UpdateUI()
{
    frame = isChosen ? "cardon" : "card";
    const bool isOver = MailBLL::IsOver(*data);
    txt_Title->text = Escaped(data->title);
    txt_Title->color = data->status == MailBLL::Unread ? "#d8ff00" : "white";
    seal->src = MailBLL::HasPrizes(*data) ? "ui/gift" : data->status == MailBLL::Unread ? "ui/mail" : "ui/check";
    seal->grey = isOver;
    redController->SetNodeName(fmt::format("root/mail/m_{}/mgetPrize", data->id));
    setTxtInfo();
}

void MailItem::setTxtInfo()
{
    // The list doesn't show the remaining time of mails that were read but may still contain prizes. The open mail shows it.
    txt_Time->Shown(MailBLL::IsOver(*data) || data->status == MailBLL::Unread || (data->status == MailBLL::Taken && data->prizes.empty()));
    const int32_t left = Left(*data);
    txt_Time->text = left < 0 ? Language::DebugGet(1530) // "Expired"
        : left < day          ? Language::DebugGet(12011, { ClockText(left) }) // "{0} left"
                              : Language::DebugGet(12012, { left / day }); // "Days left: {0}"
}

void MailScreen::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::redV2->onUpdated.Add(*this, &MailScreen::OnNews);
}

/// Loads the mails again when new ones have arrived. The open mail stays open.
void MailScreen::OnNews()
{
    if (!object->ActiveInScene() || !DataPort::redV2->HasServerData(RedMessage::RedNodeType::Mail) || !pace_.IsTime(*this, "OnNews"))
        return;
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Mail);
    const auto show = [there = Ref<MailScreen>(*this)] {
        if (!there)
            return;
        const int32_t id = there->open_ ? there->open_->id : 0;
        there->open_ = First(DataPort::mail->queue.All(), [id](const User_mail& mail) { return mail.id == id; });
        there->resetMail();
    };
    DataPort::mail->GetMails(show, Curtain::Hide);
}

void MailScreen::OnBeforeShow()
{
    detail->Shown(false);
    btn_AllGet->Shown(false);
    btn_AllDelect->Shown(false);
    DataPort::mail->GetMails([there = Ref<MailScreen>(*this)] {
        if (there)
            there->initUI();
    });
    Repeat(1, 1, "updateTime");
}

/// Shows the list of mails, with the first one open.
void MailScreen::initUI()
{
    open_ = nullptr;
    resetMail();
}

/// Updates the list without deleted mails. The open mail stays open; if it was deleted, the first one is opened.
void MailScreen::resetMail()
{
    DataPort::mail->sortUserMailList();
    mails_ = Where(DataPort::mail->queue.All(), [](const User_mail& mail) { return mail.status < MailBLL::Deleted; });
    list->Rows(mails_);
    const auto found = std::ranges::find(mails_, open_);
    const auto row = found == mails_.end() ? 0 : int32_t(found - mails_.begin());
    noMail->Shown(mails_.empty());
    open_ = mails_.empty() ? nullptr : mails_[size_t(row)];
    if (open_)
        list->Chosen(row);
    ShowDetail();
    ShowButtons();
}

void MailScreen::OnPick(int32_t row)
{
    if (row < 0 || row >= std::ssize(mails_))
        return;
    open_ = mails_[size_t(row)];
    ShowDetail();
    ShowButtons();
}

/// Called when the server has marked the open mail as read.
void MailScreen::OnRead()
{
    list->Refresh();
    ShowButtons();
}

/// Shows the open mail. If it is unread, the server marks it as read.
void MailScreen::ShowDetail()
{
    detail->Shown(bool(open_));
    if (!open_)
        return;
    if (std::exchange(shown_, open_->id) != open_->id)
        scroll->Offset(0);
    txt_Time->Shown(open_->status == MailBLL::Unread || MailBLL::HasPrizes(*open_));
    txt_Title->text = Escaped(open_->title);
    txt_Content->text = open_->content;
    itemCells->setData(open_->prizes);
    itemCells->Shown(!open_->prizes.empty());
    updateTime();
    if (open_->status == MailBLL::Unread)
        DataPort::mail->ReadMail(open_->id, [there = Ref<MailScreen>(*this)] {
            if (there)
                there->OnRead();
        });
}

void MailScreen::ShowButtons()
{
    const bool isLive = open_ && !MailBLL::IsOver(*open_), hasPrizes = open_ && MailBLL::HasPrizes(*open_);
    const bool isTaken = open_ && open_->status == MailBLL::Taken;
    Btn_GetMail->Shown(hasPrizes && isLive);
    Btn_Del->Shown(open_ && (!hasPrizes || !isLive));
    Btn_Jump->Shown(open_ && open_->url.size() > 1); // a text of one character, such as "0", is no address
    imgIsGet->Shown(isTaken && !open_->prizes.empty());
    itemCells->setGrey(isTaken);
    btn_AllGet->Shown(AnyOf(mails_, [](const User_mail& mail) { return !MailBLL::IsOver(mail) && MailBLL::HasPrizes(mail); }));
    btn_AllDelect->Shown(AnyOf(mails_, IsSpent));
}

void MailScreen::updateTime()
{
    if (open_)
        // "Expired", "Time left: {0}"
        txt_Time->text = Left(*open_) < 0 ? Language::DebugGet(1530) : Language::DebugGet(12013, { ClockText(Left(*open_)) });
    if (!mails_.empty())
        list->Refresh();
}

void MailScreen::OnclickGetBtn()
{
    if (open_)
        DataPort::mail->GetMailPrize(open_->id, [there = Ref<MailScreen>(*this)] {
            if (there)
                there->resetMail();
        });
}

void MailScreen::Del()
{
    if (open_)
        DataPort::mail->DelMail(std::to_string(open_->id), [there = Ref<MailScreen>(*this)] {
            if (there)
                there->resetMail();
        });
}

void MailScreen::OnClickUrl()
{
    if (open_)
        device::OpenAddress(open_->url);
}

/// Claims the prizes of all mails.
void MailScreen::OneKeyGet()
{
    DataPort::mail->OneKeyGetMail([there = Ref<MailScreen>(*this)] {
        if (there)
            there->resetMail();
    });
}

/// Deletes all read mails, after a question that the player can switch off.
void MailScreen::OnClickOneKeyDelete()
{
    if (Prefs().Get(AskKey(), 1) != 1)
        return OneKeyDelete();
    TipPort::ViewAnswerVO({ .content = Language::DebugGet(12008), // "Delete all letters that you have read? Those with unclaimed rewards…"
        .isAnswer = true,
        .onEnter =
            [there = Ref<MailScreen>(*this)] {
                if (there)
                    there->OneKeyDelete();
            },
        .isShowToggle = true,
        .toggleStr = Language::DebugGet("mail/noask"),
        .toggleChange = [](bool isOn) { Prefs().Set(AskKey(), isOn ? 0 : 1); } });
}

/// Deletes all mails that were read and contain no unclaimed prizes.
void MailScreen::OneKeyDelete()
{
    std::vector<std::string> ids;
    for (const auto& mail : mails_)
        if (IsSpent(*mail))
            ids.push_back(std::to_string(mail->id));
    if (ids.empty())
        return TipPort::ViewSys(Language::DebugGet(12010)); // "There is nothing to delete."
    DataPort::mail->DelMail(values::Join(ids), [there = Ref<MailScreen>(*this)] {
        if (there)
            there->resetMail();
    });
}
