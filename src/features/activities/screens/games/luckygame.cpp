#include "features/activities/screens/games/luckygame.h"

#include "assets/loading/applicationmanager.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/activities/model/luckygamelog.h"
#include "features/activities/screens/games/luckyawards.h"
#include "features/activities/screens/games/luckymessages.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/guard.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(LuckyGameController, txt_time, txt_awards, txt_info, txt_free, txt_all_lucky, txt_one_cost, txt_ten_cost, button_free, button_play,
    tableView_myRecord, tableView_allRecord, awardsController, runningMessageController, btnSkipOn, btnSkipOff, img_loadPic, TimerUpdate,
    UpdateTextInfo, OnClickBtnOneTime, OnClickBtnTenTime, OnClickBtnSkipOn, OnClickBtnSkipOff, OnClickInfo, OnClickPot, OnClickClose,
    OnClickTestOne, OnClickTestTwo)

using M::Language;

static const bool registered = PlanPanel(PlanType::P8_LuckySpin, "LuckyGame");

namespace {

Ref<LuckyGameController> running;
const bool isFresh = OnFreshStart([] {
    running = nullptr;
    LuckyGamePrices::freeCount = 0;
});

Port_LuckyGameLog& Logs() { return *DataPort::activityYY->planLuckGameLog; }

/// Returns the key under which the device stores whether this player skips the animation.
std::string SkipKey() { return fmt::format("{}:LuckyGame", DataPort::user->data->uid); }

/// Returns the amount in a price such as "spar:20", or 0 if there is none.
int32_t Price(std::string_view text)
{
    const std::string_view amount = values::EntryOfAll(text, 1, ':');
    return amount.empty() ? 0 : values::ParseInt(amount);
}

int32_t NumberOf(std::string_view text) { return text.empty() ? 0 : values::ParseInt(text); }

/// Reduces the entries of an award text to "key:count". A missing count becomes 1; entries with more than three parts aren't awards and are
/// left out.
std::string HandlerAwards(std::string_view text)
{
    std::vector<std::string> awards;
    for (const std::string& entry : values::Split(text)) {
        const std::vector<std::string> parts = values::SplitAll(entry, ':');
        if (parts.size() <= 3)
            awards.push_back(parts[0] + ":" + (parts.size() == 1 ? "1" : parts[1]));
    }
    return values::Join(awards);
}

std::string Told(const GetLuckyGameAwardsVo& news) { return Language::DebugGet(9066, { Escaped(news.name), news.data }); } // "{0} won {1}!"

}

Ref<LuckyGameController> LuckyGameController::Instance() { return running; }

void LuckyGameController::OnCreate()
{
    running = *this;
    runningMessageController->SetData(New<LuckyGameRunningMessagePlayVo>());
    txt_all_lucky->text = "";
    awardsController->Shown(false); // until the prizes and the prices are known
}

void LuckyGameController::OnEnable()
{
    Logs().OnInsertData.RemoveAll();
    Logs().OnInsertData.Add(*this, &LuckyGameController::UpdateView);
    if (basePlan) // OnDisable has cleared the logs, so they are requested again
        CallForData();
}

void LuckyGameController::OnDisable()
{
    awardsController->StopRunning();
    TipPort::ViewUnblock(*this);
    if (!DataPort::activityYY)
        return;
    if (!running_.empty()) // the screen is closed before the highlight has reached the prizes, so they are shown now
        TipPort::ViewAwardList(std::exchange(running_, {}));
    Logs().OnInsertData.Remove(*this, &LuckyGameController::UpdateView);
    Logs().ClearData();
}

void LuckyGameController::OnDestroy()
{
    OnClickClose();
    if (running.Get() != this)
        return;
    freeCount = 0;
}

void LuckyGameController::SetData(const Ptr<Base_plan>& plan)
{
    basePlan = plan;
    const int32_t stored = Prefs().Get(SkipKey(), -1);
    SetSkip(stored != 0); // the animation is skipped until the player turns it on
    img_loadPic->src = fmt::format("icon/luckygame/picluckgame{}", plan->pic);
    CallForData();
}

void LuckyGameController::CallForData()
{
    Request("Plan.get", { { "pid", basePlan->id } }).Send(*this, &LuckyGameController::DataCallBack, [](LuckyGameController& panel) {
        panel.awardsController->Shown(true);
    });
}

/// Shows the wheel with its prizes when the server's data has arrived. The plan's property is "wheel#PRIZES#...".
void LuckyGameController::DataCallBack(const json::object& reply)
{
    handlerData(reply);
    awardsController->Shown(true);
    awardsController->SetAwardsData(HandlerAwards(values::EntryOfAll(basePlan->property, 1, '#')), /*index=*/-1);
    CancelLater("TimerUpdate");
    Repeat(1, 1, "TimerUpdate");
    TimerUpdate();
}

/// Shows the logs and the total in the reply. The player's record, which came with it, is loaded already.
void LuckyGameController::handlerData(const json::object& reply)
{
    const auto user = DataPort::activity->GetUserPlan(basePlan->id);
    if (!user)
        return;
    // The fields are the number of free spins (3), and the prices of one spin (4) and of ten (5).
    const auto field = [&user](size_t index) { return values::EntryOfAll(user->property, index, '#'); };
    freeTimes = NumberOf(field(3));
    freeCount = std::max(0, freeTimes - user->sum);
    if (const json::value* total = reply.if_contains("total"))
        totalSpar = values::ParsedInt(*total);
    endTime = NumberOf(basePlan->time_e);
    costOne = Price(field(4));
    costTen = Price(field(5));
    LoadLogs(reply);
    txt_awards->text = std::to_string(totalSpar);
    UpdateCountButton();
    UpdateTables();
}

void LuckyGameController::LoadLogs(const json::object& reply)
{
    Guard(this, "loading the logs of the lucky wheel", [&] {
        if (const json::value* mine = reply.if_contains("myLog"))
            Logs().Load(*mine, LuckGameLogType::MY);
        if (const json::value* all = reply.if_contains("luckLog"))
            Logs().Load(*all, LuckGameLogType::ALL);
        if (const json::value* special = reply.if_contains("specialLog"))
            Logs().LoadSpecialLog(*special);
    });
}

void LuckyGameController::UpdateCountButton()
{
    const auto price = [](int32_t cost) { return Func::MoneyItemToIcon(fmt::format("spar:{}", cost), 26, " "); };
    const bool isFree = freeCount >= 1;
    button_free->Shown(isFree);
    button_play->Shown(!isFree);
    txt_one_cost->text = price(costOne);
    txt_free->text = Language::DebugGet(9062, { freeCount }); // "Free spins: {0}"
    txt_free->Shown(isFree);
    txt_ten_cost->text = price(costTen);
}

void LuckyGameController::UpdateTables()
{
    tableView_myRecord->Rows(Logs().GetListUserLog(basePlan->id, LuckGameLogType::MY));
    tableView_allRecord->Rows(Logs().GetListUserLog(basePlan->id, LuckGameLogType::ALL));
}

/// Shows who has won the latest valuable prize.
void LuckyGameController::UpdateTextInfo()
{
    const auto& log = Logs().GetListUserLog(basePlan->id, LuckGameLogType::ALL);
    txt_info->text = log.empty() ? Language::DebugGet(9067) : Told({ log.front()->name, log.front()->content }); // "Nobody has won…"
}

void LuckyGameController::UpdateView(std::vector<GetLuckyGameAwardsVo> list)
{
    if (list.empty() || !basePlan)
        return;
    txt_all_lucky->text = Told(list.front());
    std::vector<LuckyGameRunningMessageVo> messages;
    for (const GetLuckyGameAwardsVo& news : list)
        messages.push_back({ Told(news) });
    runningMessageController->InsertData(messages);
    tableView_allRecord->Rows(Logs().GetListUserLog(basePlan->id, LuckGameLogType::ALL));
}

void LuckyGameController::TimerUpdate()
{
    const int32_t left = std::max(0, endTime - Singleton::Instance()->curServerTime());
    txt_time->text = Language::DebugGet(9068, { Func::dateFormat("d/h/m/s", left) }); // "Time left: {0}"
}

/// Returns whether the event is over, and tells the player if it is.
bool LuckyGameController::IsEnded() const
{
    if (endTime - Singleton::Instance()->curServerTime() >= 0)
        return false;
    TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    return true;
}

// ---- Spinning ----

void LuckyGameController::OnClickBtnOneTime()
{
    if (!basePlan || IsEnded())
        return;
    if (freeCount < 1 && DataPort::user->GetUser()->spar < costOne)
        return TipPort::ViewSys(Language::DebugGet(9070)); // "You don't have enough pearls."
    Spin(0); // 0: once
}

void LuckyGameController::OnClickBtnTenTime()
{
    if (!basePlan || IsEnded())
        return;
    if (DataPort::user->GetUser()->spar < costTen)
        return TipPort::ViewSys(Language::DebugGet(9070)); // "You don't have enough pearls."
    Spin(1); // 1: ten times
}

void LuckyGameController::OnClickOnceAgain(int32_t type)
{
    if (type == 0 || type == 1)
        Spin(type);
}

/// Asks the server for the prizes of one spin (type 0) or of ten (type 1).
void LuckyGameController::Spin(int32_t type)
{
    Request("Plan.getWheelPrize", { { "type", type }, { "pid", basePlan->id } })
        .Finishes()
        .Send(*this, [type](LuckyGameController& panel, const json::object& reply) { panel.OnSpun(reply, type); });
}

/// Shows the result of a single turn (type 0) or of ten turns.
void LuckyGameController::OnSpun(const json::object& reply, int32_t type)
{
    const json::value* awards = reply.if_contains("wheelAwards");
    if (running.Get() != this || !object->ActiveInScene()) { // the player has left the panel before the reply came
        if (awards)
            TipPort::ViewAwardList(values::TextForm(*awards));
        return;
    }
    running_ = awards ? values::TextForm(*awards) : "";
    TipPort::ViewBlock(*this);
    listTenData = values::Numbers(values::TextIn(reply, "nums"));
    if (type == 0 || awardsController->IsSkip()) // a single turn, or the player skips the animation
        listTenData.resize(std::min<size_t>(listTenData.size(), 1));
    RunNext(reply);
    PlansChanged();
}

/// Moves the highlight to the next prize of this spin. After the last one the prizes are shown.
void LuckyGameController::RunNext(const json::object& reply)
{
    if (listTenData.empty())
        return OnAnimationComplete(reply);
    const int32_t slot = listTenData.front();
    listTenData.erase(listTenData.begin());
    awardsController->Run(slot, [self = Ref<LuckyGameController>(*this), reply] {
        if (!self)
            return;
        if (self->listTenData.empty())
            return self->OnAnimationComplete(reply);
        self->world.tweens.Value(*self, 0, 1, 1, [](float) {}).Then(*self, [self, reply] { self->RunNext(reply); }); // after a second
    });
}

/// Called when the highlight has visited all prizes of this spin: shows them in a window.
void LuckyGameController::OnAnimationComplete(const json::object& reply)
{
    TipPort::ViewUnblock(*this);
    if (!running_.empty())
        MainController::Reopen("TipAwardNew", { .data = std::exchange(running_, {}) });
    handlerData(reply);
}

// ---- Test messages for the ticker ----

/// Shows one or two test messages in the ticker.
void LuckyGameController::Try(int32_t count)
{
    std::vector<LuckyGameRunningMessageVo> messages;
    for (int32_t line = 0; line < count; ++line)
        messages.push_back({ fmt::format("{}{}", count == 1 ? "test One+" : line == 0 ? "test two 1 +" : "test two 2 +", tried_++) });
    runningMessageController->InsertData(messages);
}

// ---- Other buttons ----

void LuckyGameController::SetSkip(bool isSkip)
{
    Prefs().Set(SkipKey(), isSkip ? 1 : 0);
    awardsController->flagSkip(isSkip);
    btnSkipOn->Shown(isSkip);
    btnSkipOff->Shown(!isSkip);
}

void LuckyGameController::OnClickInfo() { TipPort::ViewExplain(38); }

void LuckyGameController::OnClickPot()
{
    if (basePlan)
        MainController::OpenUI("TipLuckyGameExplain", { .data = basePlan });
}

/// Tells the server that the player has left, so that it no longer sends the prizes of others.
void LuckyGameController::OnClickClose()
{
    if (!basePlan || !M::Common::ApplicationManager::IsValid() || std::exchange(hasLeft_, true))
        return;
    SocketController::api("Plan.quitWheel", {}, [](const json::object&) { });
}
