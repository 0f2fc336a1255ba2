#include "features/shop/model/firstcharge.h"

#include "core/awards.h"
#include "data/base/loads.h"
#include "net/socketcontroller.h"

static const bool registered = OnReplyKey("firstCharge", [](const json::value& award, auto&) {
    if (!DataPort::firstCharge)
        DataPort::firstCharge = New<PortFirstChargeAward>(values::TextForm(award));
});

void PortFirstChargeAward::getAwardToSever(std::function<void(const json::object&)> answer)
{
    SocketController::api("Recharge.GetFirstChargeAwards", {}, std::move(answer));
}

bool PortFirstChargeAward::IsHaveItem(std::string_view thing) const
{
    return std::ranges::any_of(ReadAwards(award, "the first recharge's award"), [&](const Award& each) { return each.Head() == thing; });
}
