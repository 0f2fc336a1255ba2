#include "ui/common/awards/tipup.h"

#include "core/awards.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

#include <deque>

DESCRIBE(Tip, cell, image, txtNum)
DESCRIBE(TipManage, lines, besideMissions)

namespace {

constexpr double apart = 0.4, rising = 2.2, fading = 0.5; // seconds
constexpr float way = 360; // how far a line rises while it is visible
constexpr size_t mostOfOneText = 10; // the most awards of one text that are shown

std::deque<Any> waiting;
const bool forgets = DataPort::OfAccount([] { waiting.clear(); });

/// Returns whether an award can be shown. Some have no name, such as the water of the spirit spring.
bool HasLine(const std::string& award) { return !New<CommonCellData>(award)->name.empty(); }

int64_t CountOf(const std::string& award)
{
    const size_t colon = award.find(':');
    return colon == award.npos ? 1 : values::ParseLong(award.substr(colon + 1));
}

/// Adds an award to the queue. If the same thing is among the first `before` entries, it is added to that one, so that the lines for many
/// opened boxes don't take minutes.
void Await(const std::string& award, size_t before)
{
    const std::string key = award.substr(0, award.find(':'));
    for (size_t i = 0; i < before; ++i)
        if (const std::string* known = waiting[i].Value<std::string>(); known && known->substr(0, known->find(':')) == key)
            return void(waiting[i] = fmt::format("{}:{}", key, CountOf(*known) + CountOf(award)));
    waiting.emplace_back(award);
}

}

void Tip::setData(const std::string& award)
{
    const auto data = New<CommonCellData>(award);
    data->hideNum = data->hideLv = true;
    cell->Data(data);
    image->Shown(false);
    txtNum->text = fmt::format("{} x{}", data->name, data->num);
}

void Tip::setData(const GoodTipVO& news)
{
    cell->Shown(false);
    image->Shown(!news.url.empty());
    image->src = "icon/head/" + news.url;
    txtNum->text = news.info;
}

void Tip::moveup(float up)
{
    scale = glm::vec2(0.7f);
    world.tweens.To(*this, &Widget::scale, glm::vec2(1), 0.2).With(Ease::BackOut);
    world.tweens.To(*this, &Widget::shift, glm::vec2(0, -up), rising).With(Ease::Linear);
    world.tweens.To(*this, &Widget::alpha, 0.f, fading).Delay(rising).Then(*this, [line = Ref<Tip>(*this)] { line->object->Destroy(); });
}

void TipManage::SetData(Any data)
{
    if (!TipPort::tipCanvasTf())
        return;
    if (const std::string* awards = data.Value<std::string>()) {
        std::vector<std::string> all = values::Split(*awards);
        std::erase_if(all, [](const std::string& award) { return !HasLine(award); });
        if (all.empty())
            return;
        if (all.size() > mostOfOneText)
            all = values::Split(SumAwards(values::Join(all))); // several missions may bring gold, for example
        if (all.size() > mostOfOneText) // the best ones are shown
            std::ranges::stable_sort(all, std::greater(), [](const std::string& award) { return CommonCellData(award).quality; });
        const size_t before = waiting.size();
        for (size_t i = 0; i < std::min(all.size(), mostOfOneText); ++i)
            Await(all[i], before);
        audio::Mixer& mixer = TheWorld().Get<audio::Mixer>();
        mixer.Play("GetPrizeTip", { .delay = mixer.IsPlaying("LevelUp") ? 1.2 : 0 }); // a new level is celebrated first
    } else if (data.Record<GoodTipVO>()) {
        waiting.push_back(std::move(data));
    }
    if (!IsTipStanding(UIViewName::TIP_UP))
        OpenTip(UIViewName::TIP_UP, {}, TipPort::tipCanvasTf());
}

/// When the scene ends together with this window, drops the lines that are still waiting.
void TipManage::OnDestroy()
{
    if (view && view->viewState == ViewState::Show)
        waiting.clear();
}

/// Shows the waiting lines one after the other, and closes the window after the last.
void TipManage::OnFrame()
{
    if (!IsTipStanding(object->name))
        return; // this window is closing, and the next one shows what is won now
    lines->x = IsTownOpen() ? besideMissions : 0;
    if (waiting.empty()) {
        if (lines->Kids().empty() && view->viewState == ViewState::Show)
            UIViewSwitcher::SetState(object->name, ViewState::Hide);
    } else if (world.clock.Now() >= next_ && !IsTipStanding(UIViewName::TIP_ITEM)) { // a line mustn't cover the tip about an item
        next_ = world.clock.Now() + apart;
        const Any data = std::move(waiting.front());
        waiting.pop_front();
        Rise(data);
    }
}

/// Creates the line for an award or a piece of news, and lets it rise.
void TipManage::Rise(const Any& data)
{
    const auto line = templates.Make<Tip>("Tip", *lines);
    if (const std::string* award = data.Value<std::string>())
        line->setData(*award);
    else
        line->setData(*data.Record<GoodTipVO>());
    line->moveup(way);
}

/// Returns whether no screen covers the main screen. Views that let touches through don't count, as they are notices like this one.
bool TipManage::IsTownOpen() const
{
    const auto views = world.Find<Ui>()->object->FindAll<UIView>();
    const auto top = std::find_if(views.rbegin(), views.rend(), [](const auto& each) { return each->touch != Touchable::Through; });
    return top != views.rend() && (*top)->object->name == "Main";
}
