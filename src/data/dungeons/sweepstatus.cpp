#include "data/dungeons/sweepstatus.h"

#include "core/above/notices.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/dungeons/sweepcosts.h"
#include "data/dungeons/sweepport.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/marketport.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "platform/ui/widget.h"
#include "platform/values/convert.h"

#include <fmt/format.h>

namespace {

/// sweepFunction: the id of sweeping in OpenFunc; fullStars: the stars that a sweep needs
constexpr int32_t sweepFunction = 601, fullStars = 3;

enum Text : int32_t { TooFewStars = 7029, NoTicketLeft = 7030, NoTriesLeft = 7031, ResetFirst = 7032, TooLittleAction = 388 };

std::string TicketKey() { return fmt::format("i_{}", BaseIDSet::ITEM_SWEEP); }

/// Returns the price for the reset with this number. If the table has no such row, it is the price of the first one.
int32_t ResetCost(int32_t resetNum)
{
    const auto step = Base_cost_get::GetBase(Base_cost_get::StageTries, resetNum);
    if (step)
        return step->cost;
    const auto first = Rows<Base_cost_get>().First([](const auto& row) { return row.type == Base_cost_get::StageTries; });
    return first ? first->cost : 0;
}

/// Returns the awards in a reply. The server sends one text or a list of texts.
std::vector<std::string> AwardsOf(const json::object& reply)
{
    std::vector<std::string> all;
    const json::value* sent = reply.if_contains("raidsAwards");
    if (sent && !sent->is_array())
        all.push_back(values::TextForm(*sent));
    else if (sent)
        for (const json::value& each : sent->get_array())
            all.push_back(values::TextForm(each));
    return all;
}

/// Opens the window in which the player can buy feathers, the items that sweeps cost.
void OfferTickets()
{
    const auto good = DataPort::exchange->GetBuyAwardID(TicketKey());
    const auto item = Rows<Base_item>().Find(BaseIDSet::ITEM_SWEEP);
    if (good && item)
        above::notices->Offer(New<TipBuyVo>(TipBuyVo { .name = item->name,
            .info = item->info,
            .price = float(good->price),
            .moneyType = good->payType,
            .originData = item,
            .baseId = good->id }));
}

}

/// Reads the fields that the records of main stages and side stories have in common.
template <class Record>
void CopySweepBtnStatusVO::Fill(const Ptr<Record>& record)
{
    if (!record)
        return;
    data = record;
    starNum = record->starNum;
    resetNum = record->resetNum;
    needAction = record->baseData()->Stamina();
    fightNumMax = record->baseData()->num;
}

CopySweepBtnStatusVO::CopySweepBtnStatusVO(const Ptr<User_copy>& record)
{
    Fill(record);
    if (!record)
        return;
    cid = record->copyID;
    fightNum = record->num;
    SetData();
}

// For side stories, the record contains the number of used attempts instead of the remaining ones.
CopySweepBtnStatusVO::CopySweepBtnStatusVO(const Ptr<User_copyactivity_outcast>& record)
    : dataType(1)
{
    Fill(record);
    if (!record)
        return;
    cid = record->cid;
    fightNum = std::max(0, fightNumMax - record->num);
    SetData();
}

CopySweepBtnStatusVO::CopySweepBtnStatusVO(int32_t cid, bool isCopy)
    : CopySweepBtnStatusVO(isCopy ? CopySweepBtnStatusVO(DataPort::copy->GetCopyBuyID(cid))
                                  : CopySweepBtnStatusVO(DataPort::copySwordsman->GetCopyBuyID(cid)))
{
}

void CopySweepBtnStatusVO::SetData()
{
    if (!data)
        return;
    const Ptr<Base_vip> vip = DataPort::vip->SelectFirstBase(DataPort::vip->VipLv());
    resetNumToday = (vip ? vip->resetEliteT : 0) - resetNum;
    tickHasNum = int32_t(DataPort::item->GetUserHasNum(TicketKey()));
    const int32_t forAction = needAction > 0 ? DataPort::user->data->action / needAction : INT32_MAX;
    sweepMax = std::min({ fightNum, tickHasNum / FeathersForSweep, forAction });
    resetCost = ResetCost(resetNum);
    status = !OpenFunc::IsOpen(sweepFunction) ? Locked
        : starNum < fullStars                 ? FewStars
        : forAction == 0                      ? NoAction
        : fightNum == 0                       ? (resetNumToday > 0 ? CanReset : NoTries)
        : tickHasNum < FeathersForSweep       ? NoTicket
                                              : Ready;
}

void CopySweepBtnStatusVO::TipSys() const
{
    const auto say = [](Text text) { above::notices->Say(M::Language::DebugGet(text)); };
    switch (status) {
    case Ready: return;
    case Locked: return void(OpenFunc::IsOpen(UIViewName::RAIDS, {}, /*isOpenTip=*/true));
    case FewStars: return say(TooFewStars);
    case NoAction: return say(TooLittleAction);
    case NoTicket: OfferTickets(); return say(NoTicketLeft);
    case NoTries: return say(NoTriesLeft);
    case CanReset: return say(ResetFirst);
    }
}

void CopySweepBtnStatusVO::Sweep(Component& owner, int32_t times, Shows shows) const
{
    if (status != Ready)
        return TipSys();
    Request(dataType == 0 ? "Raids.StartRaids" : "CopyActivityCombat.outCcastSwept", { { "modifiedNum", times }, { "cid", cid } })
        .Finishes()
        .Send(owner, [shows = std::move(shows)](Component& screen, const json::object& reply) {
            const std::vector<std::string> awards = AwardsOf(reply);
            if (Ref<Component>(screen))
                return shows(awards);
            for (const std::string& award : awards)
                above::notices->ShowAwards(award); // the player has left the screen before the reply came
        });
}

void CopySweepBtnStatusVO::Reset(Component& owner, std::function<void()> then, int32_t text) const
{
    Request(dataType == 0 ? "Copy.AddChallengeNum" : "CopyActivityCombat.resetChallenge", { { "cid", cid } })
        .Send(owner, [then = std::move(then), text](Component&) {
            above::notices->Say(M::Language::DebugGet(text));
            if (then)
                then();
        });
}
