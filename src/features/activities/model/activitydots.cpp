#include "data/activities/newrankport.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/activities/sevenport.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "features/activities/model/achieveport.h"
#include "features/activities/model/puzzleport.h"
#include "game/singleton.h"
#include "platform/values/numbers.h"

// The conditions under which the red dots of activities, sign-ins and plans are shown. Plans are events that the server runs for some days.

using namespace RedMessage;

namespace {

constexpr int32_t sevenDays = 16; // the PlanType of seven-day events
constexpr int32_t limitedTime = 11, puzzle = 18, newRanking = 19; // ActivityType values

/// Returns whether the server has announced news of this type.
bool IsMarked(RedNodeType type) { return DataPort::redV2->HasServerData(type); }

bool Has(const std::vector<std::string>& states, std::string_view state) { return std::ranges::find(states, state) != states.end(); }

bool HasRankingPrize()
{
    for (int32_t ranking = 0; ranking <= 2; ++ranking)
        if (DataPort::newRank->IsRankTypeCanGetPrize(ranking))
            return true;
    return false;
}

/// Returns whether the red dot of the plans is due. Seven-day events are left out, because they have red dots of their own.
bool IsPlanNews(const Node_Red& node)
{
    if (IsMarked(RedNodeType::Plan))
        return true;
    const auto& plans = DataPort::activity->listPlan;
    // `status` 1 means that a prize can be collected.
    if (std::ranges::any_of(plans, [](const auto& plan) { return plan->GetPlanType() != sevenDays && plan->status == 1; }))
        return true;
    // If no single event has a red dot, this one appears as long as the player hasn't clicked every event today. "planBaseLook" stores for
    // each event the day from which it is due again.
    return node.GetCount() == 0 && std::ranges::any_of(RedMessageDataManager::ObjectFromLocal("planBaseLook"), [](const auto& looked) {
        return looked.value().is_int64() && looked.value().get_int64() <= Singleton::Instance()->dayZero;
    });
}

/// Returns whether the red dot of a single event is due, which appears once a day until the player clicks the event.
bool IsPlanDue(const Node_Red& node)
{
    const auto plan = DataPort::activity->listPlan.Find(node.Id());
    return plan && plan->IsOpen() && DataPort::redV2->GetPlanOneType(plan->id);
}

/// Whether the seven-day event shows a red dot: a prize of one of its days can be claimed, or its plan itself is marked.
bool IsSevenDaysNews(const Node_Red&)
{
    const auto& plans = DataPort::activity->listPlan;
    const auto plan = std::ranges::find_if(plans, [](const auto& each) { return each->GetPlanType() == sevenDays; });
    if (plan == plans.end() || Singleton::Instance()->curServerTime() >= values::ParseInt((*plan)->time_e))
        return false;
    for (int32_t day = 1; day <= 7; ++day)
        if (DataPort::seven->IsCanGetDay(day, (*plan)->id))
            return true;
    return (*plan)->status == 1 && (*plan)->red == 1;
}

/// The conditions of the red dots. Each has the feature of the game that must be unlocked (an id in base_openfunc, or 0 for none). A "0" in
/// `actGet` stands for free stamina that the player hasn't collected.
const bool nodes = CheckNode("Node_ActionGet", { 0, [](auto&) { return DataPort::user->data->actGet.find('0') != std::string::npos; } })
    && CheckNode("Node_ActivityPuzzleGetPrize",
        { x新服, [](auto&) { return DataPort::puzzle->userPuzzle && Has(DataPort::puzzle->userPuzzle->status, "1"); } })
    && CheckNode("Node_Activity_BankGetPrize",
        { x新服, [](auto&) { return IsMarked(RedNodeType::NewAct_Bank) || DataPort::activity->GetBankPrize(); } })
    && CheckNode("Node_Activity_BankLook", { x新服, [](auto&) { return IsDueToday("activityLook_bank"); } })
    && CheckNode("Node_Activity_NewRankGetPrize", { x新服, [](auto&) { return IsMarked(RedNodeType::NewAct_Rank) || HasRankingPrize(); } })
    && CheckNode("Node_Activity_newRankLook", { x新服, [](auto&) { return IsDueToday("activityLook_newRank"); } })
    && CheckNode("Node_Activity_SignOpenGetPrize",
        { x新服, [](auto&) { return IsMarked(RedNodeType::NewAct_Sign) || DataPort::sign->HasSignBuyServerOrDay(Port_sign::Week); } })
    && CheckNode("Node_Activity_SignOpenLook",
        { x新服,
            [](auto&) { return DataPort::sign->data && DataPort::sign->data->weekSignNum <= 6 && IsDueToday("activityLook_signOpen"); } })
    && CheckNode("Node_Plan", { y运营计划, IsPlanNews }) && CheckNode("Node_PlanBaseOnceCheck", { y运营计划, IsPlanDue })
    && CheckNode("Node_SevenDayGetPrize", { q七日狂欢, IsSevenDaysNews })
    && CheckNode("Node_SignGetPrize", { q签到, [](auto&) { return DataPort::sign->RedPoint(); } })
    && CheckNode("Node_SignWeekday", { q签到, [](auto&) { return DataPort::sign->HasSignBuyWeekDay(); } });

/// Returns whether the player's deposit in the harbour bank is due: because the server says so, or because 24 hours have passed since the
/// time that the server has sent as "bankfirsttime".
bool HasBankGrown()
{
    const int32_t due = DataPort::redMessage->bankTime;
    return IsListed<RedType::Bank>() || (due > 0 && Singleton::Instance()->curServerTime() >= due);
}

bool IsLimitedTimeOpen()
{
    const auto activity = DataPort::activity->baseActivList.Find(limitedTime);
    return activity && !activity->IsEnd();
}

/// Returns whether the ranking's red dot is due: once when a new day begins, and while a prize can be claimed.
bool IsRankingNews()
{
    constexpr std::string_view key = "activity/new/rankList";
    Port_RedMessage& dots = *DataPort::redMessage;
    if (!DataPort::activity->baseActivList.Find(newRanking))
        return false;
    if (dots.Mark(key) == 1) // the red dot stays until the player has seen the ranking
        return true;
    const auto singleton = Singleton::Instance();
    if (std::abs(singleton->curServerTime() - singleton->dayZero - 1) <= 1) { // within a second or so after midnight
        dots.SaveRedRecord(key, 1);
        dots.SetMark(key, 1);
    }
    const auto& ranking = DataPort::newRank->userNewRank;
    return ranking && ranking->status.find('0') != std::string::npos;
}

bool IsPuzzleNews() { return DataPort::activity->baseActivList.Find(puzzle) && DataPort::puzzle->IsRedTip(); }

/// The conditions of the red dots that have keys, with the feature of the game that must be unlocked. -1 is the value that is stored while
/// the dot is off, in place of 0.
const bool keys = CheckKey("activity/new/limitTimeActivity", { x新服, -1 }, IsLimitedTimeOpen)
    && CheckKey("activity/new/serverSign", { x新服 }, IsListed<RedType::WeekSign>)
    && CheckKey("activity/plan/daySign", { x新服 }, IsListed<RedType::MonthSign>)
    && CheckKey("activity/new/addCharge", { x新服 },
        [] { return IsListed<RedType::Charge>() || DataPort::activity->tipRedPointForSum(/*isRecharge=*/true); })
    && CheckKey("activity/new/addCost", { x新服 },
        [] { return IsListed<RedType::Consumption>() || DataPort::activity->tipRedPointForSum(/*isRecharge=*/false); })
    && CheckKey("activity/new/feats", { x新服 },
        [] { return std::ranges::any_of(DataPort::achieve->GetUserAll(), [](const auto& feat) { return feat->IsDone(); }); })
    && CheckKey("activity/new/luckMoney", { x新服 }, HasBankGrown)
    && CheckKey("activity/new/powerGift", { x新服 }, [] { return DataPort::activity->GetActionStatus(); })
    && CheckKey("activity/new/rankList", { x新服 }, IsRankingNews)
    && CheckKey("activity/new/puzzle", { x新服 }, IsPuzzleNews)
    // These three offers never have a red dot.
    && CheckKey("activity/new/limitBuy", { x新服 }, [] { return 0; }) && CheckKey("activity/new/onePieceBuy", { x新服 }, [] { return 0; })
    && CheckKey("activity/new/moneyBowl", { x新服 }, [] { return 0; })
    && CheckKey("activity/new", { x新服 }, [] { return IsRedBelow("activity/new/"); })
    && CheckKey("activity/plan", { y运营计划 }, [] { return IsListed<RedType::Plan>() || IsRedBelow("activity/plan/"); })
    && CheckKey("activity", { .function = h活动总按钮, .isKept = false }, [] { return IsRedBelow("activity/"); })
    && CheckKey("actionGet", { .off = -1 }, IsListed<RedType::ActionGet>)
    && CheckKey("actSeven", {}, [] { return IsListed<RedType::SevenAct>() || DataPort::redMessage->ReadToday("actSeven") == 1; });

}
