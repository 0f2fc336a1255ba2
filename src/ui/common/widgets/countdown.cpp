#include "ui/common/widgets/countdown.h"

#include "game/func.h"
#include "game/singleton.h"
#include "platform/ui/widgets.h"
#include "platform/values/format.h"

DESCRIBE(Countdown, format, pattern, over)

void Countdown::Until(int32_t serverTime)
{
    until_ = serverTime;
    Show();
    if (Singleton::Instance()->curServerTime() > until_)
        until_ = 0; // a time that has already passed doesn't emit `over`
}

int32_t Countdown::Left() const { return std::max(0, until_ - Singleton::Instance()->curServerTime()); }

void Countdown::Show()
{
    shown_ = Left();
    constexpr int32_t day = 86'400;
    const bool isTwo = format == "two" || (format == "long" && shown_ > day); // the two largest units, such as days and hours
    const std::string time = isTwo ? Func::dateFormatDay(shown_) : Func::dateFormat(format == "long" ? "h:m:s" : format, shown_);
    object->Find<Label>()->text = pattern.empty() ? time : values::Format(pattern, { time });
}

void Countdown::OnFrame()
{
    if (until_ == 0)
        return;
    if (Left() != shown_)
        Show();
    if (Singleton::Instance()->curServerTime() > until_) { // a second late, as the server's clock may be behind
        until_ = 0; // reset first, as the handler may set the next time
        over();
    }
}
