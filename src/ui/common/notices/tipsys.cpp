#include "ui/common/notices/tipsys.h"

#include "core/theworld.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <deque>

DESCRIBE(TipSysLine, txtContent)
DESCRIBE(TipSys, lines)

namespace {

constexpr double stay = 2; // in real time, as a line must disappear even while the game is paused
constexpr float widest = 1000; // points; longer texts are wrapped

std::deque<std::pair<std::string, float>> waiting; // lines with their duration in seconds, since several may come before the window is open
std::string lastContent;
double timeSys = -stay;
const bool isFresh = OnFreshStart([] {
    waiting.clear();
    lastContent.clear();
    timeSys = -stay;
});

}

void TipSysLine::Show(const std::string& text, double seconds)
{
    txtContent->text = text;
    if (Wanted().x > widest) {
        txtContent->wrap = true;
        w = widest;
    }
    shift.y = 60;
    alpha = 0;
    world.tweens.To(*this, &Widget::alpha, 1.f, 0.15).Real();
    world.tweens.To(*this, &Widget::shift, glm::vec2(0), 0.3).Real().Id("way");
    world.tweens.To(*this, &Widget::alpha, 0.f, 0.3).Delay(seconds).Real().Then(*this, [line = Ref<TipSysLine>(*this)] {
        line->object->Destroy();
    });
}

void TipSysLine::Rise(float way)
{
    shift.y += way;
    world.tweens.Kill(*this, "way");
    world.tweens.To(*this, &Widget::shift, glm::vec2(0), 0.2).Real().Id("way");
}

void TipSys::Say(const std::string& text, bool isWait, float seconds)
{
    const double now = TheWorld().clock.StepNow();
    if (isWait && now - timeSys < stay && text == lastContent)
        return;
    timeSys = now;
    lastContent = text;
    if (!TipPort::tipCanvasTf())
        return;
    waiting.emplace_back(text, seconds);
    if (!IsTipStanding(UIViewName::TIP_SYS))
        OpenTip(UIViewName::TIP_SYS, {}, TipPort::tipCanvasTf());
}

/// Shows the waiting lines, one in each frame, and closes the window after the last one has disappeared.
void TipSys::OnFrame()
{
    if (!IsTipStanding(object->name))
        return; // this window is closing; the next one shows the new lines
    const Ref<Ui> ui = world.Find<Ui>();
    if (ui && ui->Find(UIViewName::TIP_POWER_UP))
        lines->y = 74; // below the tip about increased power
    else if (lines->Kids().empty())
        lines->y = 10; // hides the numbers of the title bar, and ends above the letters in the titles of dialogs
    if (!waiting.empty()) {
        Add(waiting.front().first, waiting.front().second);
        waiting.pop_front();
    } else if (lines->Kids().empty() && view->viewState == ViewState::Show) {
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
    }
}

/// Adds a line below the others. If there are too many, the oldest one disappears.
void TipSys::Add(const std::string& text, float seconds)
{
    const auto above = lines->object->FindAll<TipSysLine>();
    if (above.size() >= Most)
        above.front()->object->Destroy(When::Now);
    const auto line = templates.Make<TipSysLine>("TipSysLine", *lines);
    line->Show(text, seconds > 0 ? double(seconds) : stay);
    for (const auto& each : above)
        if (each)
            each->Rise(line->Wanted().y + lines->gap);
}
