#include "features/dungeons/screens/raidsv2.h"

#include "core/awards.h"
#include "core/theworld.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sweepneed.h"
#include "data/dungeons/sweepport.h"
#include "data/dungeons/sweepstatus.h"
#include "data/gems-items/port.h"
#include "data/gems-items/runeport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "features/dungeons/screens/tipresetfight.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(RaidsV2, tbView, objGetWayPanel, objGetAward, objSweepEnd, txtName, txtFightNum, txtAction, txtTick, txtGetExp, txtGetGold,
    txtRecovery, txt_tip, btnReset, btnSweepOne, btnSweepMax, itemListGet, total, recovery, OnClickSweepOne, OnClickSweepMax, OnClickReset,
    OnClickAction, OnClickTick, Reveal)
DESCRIBE(RaidsCellV2, txtNum, listCell)
DESCRIBE(RaidsInfoCell, numText, goldExp, listCell)

static const bool isFresh = OnFreshStart([] { SweepNeed::award.clear(); }); // a new login must not inherit the wanted item

namespace {

enum Text : int32_t { Tries = 7023, Times = 7027, Nth = 7028 };

constexpr double apart = 0.5; // seconds between the awards of two sweeps

/// Returns the progress towards the wanted item, such as "Rune 3/5" for "f_102:5", in red if the player needs more. Only runes and items
/// are supported; otherwise the text is empty.
std::string Progress(const std::string& need)
{
    const size_t colon = need.find(':');
    if (colon == need.npos || !(need.starts_with("f_") || need.starts_with("i_")))
        return "";
    const CommonCellData thing(need);
    const int64_t held = DataPort::item->GetUserHasNum(need), wanted = values::ParseInt(need.substr(colon + 1));
    return fmt::format("{} <color=#{}>{}/{}</color>", thing.name, held < wanted ? "FA3D16" : "00FF16", held, wanted);
}

/// Returns the rank by which the awards of a sweep are sorted: those with the highest rank come first.
int32_t RankOf(const std::string& award)
{
    // "pf" are cards of heroes, "f_" runes and other fragments, and "g_" gems.
    constexpr std::pair<std::string_view, int32_t> ranks[] { { "exp", 9 }, { "gold", 8 }, { "pf", 7 }, { "f_", 6 }, { "g_", 5 } };
    const auto rank = std::ranges::find_if(ranks, [&](const auto& each) { return award.find(each.first) != award.npos; });
    return rank == std::end(ranks) ? 0 : rank->second;
}

}

void RaidsV2::ShowResults(std::string name, std::vector<std::string> awards)
{
    if (awards.empty())
        return;
    const auto results = New<RaidsV2VO>();
    results->name = std::move(name);
    results->awardShowArr = std::move(awards);
    MainController::OpenUI("RaidsV2", { .data = results });
}

void RaidsV2::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::item->OnItemValueChange.Add(*this, &RaidsV2::DrawPanel);
    DataPort::user->onValueChanged.Add(*this, &RaidsV2::DrawPanel);
    DataPort::raids->onValueChanged.Add(*this, &RaidsV2::DrawPanel);
}

/// If the experience from sweeping has raised the player's level, the notice about it opens when this screen closes.
void RaidsV2::OnAfterHide()
{
    SweepNeed::award.clear();
    Tip_TeamLvUp::CheckOldLvUp();
}

/// Shows the awards of a sweep that was made already, or the panel with which the player sweeps the stage.
void RaidsV2::UpdateUI()
{
    txtName->text = Data()->name;
    objSweepEnd->Shown(false);
    total->Shown(false);
    txt_tip->Shown(false);
    objGetWayPanel->Shown(Data()->openType == RaidsV2VO::Panel);
    if (Data()->openType == RaidsV2VO::Results)
        return Play(Data()->awardShowArr);
    txtGetExp->text = std::to_string(Data()->exp);
    txtGetGold->text = std::to_string(Data()->gold);
    itemListGet->setData(Data()->award);
    DrawPanel();
}

/// Shows how many of the wanted item the player has now, and how many he needs.
void RaidsV2::ShowNeed()
{
    txt_tip->text = Progress(Data()->awardNeed);
    txt_tip->Shown(!txt_tip->text.empty());
}

CopySweepBtnStatusVO RaidsV2::Status() const { return { Data()->cid, Data()->dataType == 0 }; }

/// Updates the numbers of attempts, stamina and feathers, and the buttons that depend on them.
void RaidsV2::DrawPanel()
{
    if (!Data() || Data()->openType != RaidsV2VO::Panel)
        return;
    const CopySweepBtnStatusVO status = Status();
    const bool canSweep = status.status == CopySweepBtnStatusVO::Ready;
    txtFightNum->text = M::Language::DebugGet(Tries, { fmt::format("{}/{}", status.fightNum, status.fightNumMax) });
    txtFightNum->Shown(status.fightNumMax > 0);
    txtAction->text = fmt::format("{}/{}", DataPort::user->data->action, DataPort::BaseInit->actionMax);
    txtTick->text = std::to_string(status.tickHasNum);
    recovery->Until(DataPort::raids->recoveryAt);
    txtRecovery->Shown(DataPort::raids->recoveryAt > 0);
    btnReset->Shown(status.fightNum == 0);
    btnReset->grey = status.resetNumToday < 1;
    btnSweepOne->grey = btnSweepMax->grey = !canSweep;
    btnSweepOne->text = M::Language::DebugGet(Times, { 1 });
    btnSweepMax->text = M::Language::DebugGet(Times, { canSweep ? status.sweepMax : 0 });
    btnSweepMax->Shown(status.sweepMax > 1);
}

void RaidsV2::OnClickSweepMax() { Sweep(Status().sweepMax); }

void RaidsV2::Sweep(int32_t times)
{
    Status().Sweep(*this, times, [screen = Ref<RaidsV2>(*this)](const std::vector<std::string>& awards) {
        screen->DrawPanel();
        if (!awards.empty())
            screen->Play(awards);
    });
}

void RaidsV2::OnClickReset()
{
    const CopySweepBtnStatusVO status = Status();
    if (status.resetNumToday < 1)
        return status.TipSys();
    TipResetFight::Show({ .resetNum = status.resetNumToday, .cost = status.resetCost, .EnterCB = [self = Ref<RaidsV2>(*this)] {
                             if (self)
                                 self->Reset();
                         } });
}

void RaidsV2::Reset()
{
    Status().Reset(*this, [screen = Ref<RaidsV2>(*this)] { screen->DrawPanel(); });
}

void RaidsV2::OnClickAction()
{
    if (MainController::OpenUI(UIViewName::TIP_BUY_ACTION))
        MainController::CloseUI(object->name);
}

/// Shows the awards of the sweeps one after another.
void RaidsV2::Play(std::vector<std::string> awards)
{
    objGetAward->Shown(false);
    objSweepEnd->Shown(false);
    total->Shown(awards.size() > 1);
    total->alpha = 0; // it has its room from the start, so that the window doesn't grow when the sum appears
    TipPort::ViewBlock(*this); // touches are blocked until all awards are shown
    dataListOld = std::move(awards);
    dataList.clear();
    CancelLater("Reveal");
    Repeat(0, apart, "Reveal");
}

/// Shows the awards of the next sweep. Called at short intervals until all awards are visible.
void RaidsV2::Reveal()
{
    if (!dataListOld.empty()) {
        dataList.push_back(dataListOld.front());
        dataListOld.erase(dataListOld.begin());
        std::vector<std::pair<int32_t, std::string>> rows;
        for (const std::string& award : dataList)
            rows.emplace_back(int32_t(rows.size()) + 1, award);
        tbView->Rows(std::move(rows));
        tbView->ScrollTo(1e6f); // to the end
        world.Get<audio::Mixer>().Play("AwardLand");
    }
    if (dataListOld.empty())
        Finish();
}

/// Called when the awards of all sweeps are visible: shows their sum, and accepts touches again.
void RaidsV2::Finish()
{
    CancelLater("Reveal");
    ShowNeed();
    objSweepEnd->Shown(true);
    total->alpha = 1;
    if (dataList.size() > 1)
        total->Show(int32_t(dataList.size()), SumAwards(values::Join(dataList), "what a sweep has brought"));
    TipPort::ViewUnblock(*this);
}

/// Shows the awards of one sweep, the rarest first.
void RaidsCellV2::Show(const Any& given)
{
    const auto* row = given.Value<std::pair<int32_t, std::string>>();
    if (!row)
        return;
    std::vector<std::string> awards = values::Split(row->second);
    // the experience of single heroes isn't listed
    std::erase_if(awards, [](const std::string& award) { return award.starts_with("pexp"); });
    std::ranges::stable_sort(awards, std::greater(), RankOf);
    txtNum->text = M::Language::DebugGet(Nth, { row->first });
    listCell->setData(awards);
}

void RaidsInfoCell::Show(int32_t index, const std::string& award)
{
    constexpr std::pair<std::string_view, std::string_view> money[] { { "exp", "ui/book" }, { "gold", "money/gold" } };
    std::vector<Award> things = ReadAwards(award, "what a sweep has brought");
    std::string currencies;
    for (const auto& [code, picture] : money)
        for (const Award& each : things)
            if (each.code == code)
                currencies += fmt::format("<sprite name={}> {}  ", picture, Func::NumAddUint(each.count));
    std::erase_if(things, [&](const Award& each) {
        return each.code == "pexp" || std::ranges::any_of(money, [&](const auto& shown) { return shown.first == each.code; });
    });
    numText->text = M::Language::DebugGet(7060, { index }); // "Total: {0}"
    goldExp->text = currencies;
    listCell->setData(WriteAwards(things));
}
