#include "notice.h"

#include "core/prefs.h"
#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "net/replykeys.h"
#include "platform/values/numbers.h"
#include "ui/framework/uicontroller.h"
#include "ui/framework/uiviewswitcher.h"

DESCRIBE(Notice, titleText, txtContent, showToggle, onClickHide)
DESCRIBE(NoticeBtn)

static const bool isPort = DataPort::notice.Register();
static const bool isLoaded = OnReplyKey("notice", [](const json::value& notice, auto&) { DataPort::notice->Load(notice); });
static const bool isReset = OnFreshStart([] { NoticeBtn::isShowNotes = false; });

namespace {

constexpr auto noticeView = "Notice";

void Replace(std::string& text, std::string_view old, std::string_view now)
{
    for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += now.size())
        text.replace(at, old.size(), now);
}

/// Sizes were written for another screen: 24px there are 45 here. Only those of two digits are meant.
void Resize(std::string& text)
{
    for (size_t at = 0; (at = text.find("px", at)) != text.npos; at += 2) {
        const auto isDigit = [&](size_t place) { return std::isdigit(static_cast<unsigned char>(text[place])); };
        if (at < 2 || !isDigit(at - 1) || !isDigit(at - 2) || (at > 2 && isDigit(at - 3)))
            continue;
        text.replace(at - 2, 2, std::to_string(values::ToWhole(values::ParseInt(text.substr(at - 2, 2)) / 0.525)));
    }
}

}

void NoticePort::Load(const json::value& notice)
{
    if (!notice.is_object() || !notice.as_object().contains("baseNotice"))
        return;
    baseNotice = New<Base_notice>();
    FromJson(*baseNotice, notice.at("baseNotice"));
}

void Notice::Open() { UIViewSwitcher::LoadToState(UIController::Canvas(), noticeView, ViewState::Show, {}, { .additional = true }); }

std::string Notice::Rich(std::string text)
{
    for (const char* tag : { "<p>", "</p>", "<br />" })
        Replace(text, tag, "");
    Replace(text, "[", "<");
    Replace(text, "]", ">");
    Resize(text);
    Replace(text, "<u>", "");
    Replace(text, "</u>", "");
    return text;
}

void Notice::OnBeforeShow()
{
    showToggle->On(true);
    const auto notice = DataPort::notice ? DataPort::notice->baseNotice : nullptr;
    titleText->text = notice ? notice->title : "";
    txtContent->text = notice ? Rich(notice->content) : "";
}

void Notice::onClickHide()
{
    if (Prefs().Get("NoticeShow", 0) != int32_t(showToggle->On()))
        Prefs().Set("NoticeShow", int32_t(showToggle->On()));
    UIViewSwitcher::SetState(noticeView, ViewState::Hide);
}

void NoticeBtn::OnStart()
{
    if (std::exchange(isShowNotes, false) && DataPort::notice && DataPort::notice->baseNotice)
        Notice::Open();
}
