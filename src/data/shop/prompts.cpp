#include "data/shop/prompts.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sweepcosts.h"
#include "data/dungeons/sweepport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/afford.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"

using M::Language;

namespace {

/// Buys stamina. The reply has updated `numAddAction` before the callback is called, so that it includes this purchase.
void BuyStamina(int32_t cost)
{
    if (DataPort::user->data->spar < cost)
        return above::notices->Say(Language::DebugGet(14)); // "Not enough pearls."
    SocketController::api("Main.addAction", {}, [](const json::object&) {
        if (const auto bought = AddAction::StepOf(DataPort::user->data->numAddAction))
            above::notices->ShowAwards("action:" + std::to_string(bought->get));
    });
}

}

Ptr<Base_cost_get> AddAction::StepOf(int32_t purchase)
{
    return DBH().SelectFirstDB<Base_cost_get>("base_cost_get", "type = ? and num = ?", {}, { Base_cost_get::Stamina, purchase });
}

int32_t AddAction::GetTotalAddAction(int32_t vip)
{
    const auto row = DataPort::vip->SelectFirstBase(vip);
    return row ? row->buyPhyT : 0;
}

void AddAction::Ask()
{
    const User& user = *DataPort::user->data;
    const int32_t left = GetTotalAddAction(user.vip) - user.numAddAction;
    const auto step = left < 1 ? nullptr : StepOf(user.numAddAction + 1);
    const auto raiseVip = [] { above::screens->Open("VIP"); };
    if (!step)
        // "That's all for today at your VIP level.", "Raise VIP"
        return above::notices->Show(
            { .content = Language::DebugGet(10018), .isAnswer = true, .enterBtnName = Language::DebugGet(401), .onEnter = raiseVip });
    // "Buy {1} stamina for {0} pearls? VIP {2} allows {3} more today."
    above::notices->Ask(Language::DebugGet(19067, { step->cost, step->get, user.vip, left }), [cost = step->cost] { BuyStamina(cost); });
}

int32_t AddRaids::Cost()
{
    const auto& raids = DataPort::raids->userRaids;
    return PriceOfFeathers(raids ? raids->addRaidsNum : 0);
}

void AddRaids::Ask()
{
    above::notices->Ask(Language::DebugGet(7037, { Cost(), FeathersForSale }), [cost = Cost()] { // "Buy {1} more sweeps for {0} pearls?"
        if (Afford("spar", cost))
            // "Bought."
            SocketController::api("Raids.AddRaidsNum", {}, [](const json::object&) { above::notices->Say(Language::DebugGet(17)); });
    });
}
