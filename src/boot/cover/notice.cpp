#include "boot/cover/notice.h"

#include "core/prefs.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "net/replykeys.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <boost/algorithm/string/replace.hpp>

DESCRIBE(Notice, titleText, cellParent, showToggle, onClickHide)
DESCRIBE(NoticeBtn)
DESCRIBE(NoticeTip, infoText, onClickClose)

static const bool isPort = DataPort::notice.Register();
static const bool isLoaded = OnReplyKey("notice", [](const json::value& notice, auto&) { DataPort::notice->Load(notice); });
static const bool isReset = OnFreshStart([] {
    NoticeBtn::isShowNotes = false;
    NoticeTip::func = nullptr;
});

constexpr auto noticeView = "Notice";

void NoticePort::Load(const json::value& notice)
{
    if (!notice.is_object() || !notice.as_object().contains("baseNotice"))
        return;
    baseNotice = New<Base_notice>();
    FromJson(*baseNotice, notice.at("baseNotice"));
}

void Notice::Open() { UIViewSwitcher::LoadToState(UIController::Canvas(), noticeView, ViewState::Show, {}, { .additional = true }); }

void Notice::OnBeforeShow()
{
    showToggle->On(true);
    ShowNotice();
}

void Notice::ShowNotice()
{
    const auto notice = DataPort::notice ? DataPort::notice->baseNotice : nullptr;
    titleText->text = notice ? notice->title : "";
    for (Widget* cell : std::vector(cellParent->Kids()))
        cell->object->Destroy(When::Now);
    if (!notice)
        return;
    std::string body = notice->content;
    for (const char* tag : { "<p>", "</p>", "<br />" })
        boost::replace_all(body, tag, "");
    CreateNoticeCell(body, /*isTitle=*/false);
}

void Notice::CreateNoticeCell(const std::string& val, bool isTitle)
{
    templates.Make<NoticeCell>("NoticeCell", *cellParent->transform)->Show(val, isTitle);
}

void Notice::onClickHide()
{
    if (Prefs().Get("NoticeShow", 0) != int32_t(showToggle->On()))
        Prefs().Set("NoticeShow", int32_t(showToggle->On()));
    UIViewSwitcher::SetState(noticeView, ViewState::Hide);
}

void NoticeBtn::OpenOnce()
{
    if (std::exchange(isShowNotes, false) && DataPort::notice && DataPort::notice->baseNotice)
        Notice::Open();
}

// ---- Single messages ----

std::function<void()> NoticeTip::func;

void NoticeTip::onClickClose()
{
    object->Destroy();
    const auto then = std::exchange(func, nullptr);
    if (!then)
        return;
    then();
    world.Get<audio::Mixer>().Play("Click");
}
