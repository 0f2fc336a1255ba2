#include "data/shop/afford.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"

#include <algorithm>

using M::Language;

bool Afford(std::string_view currency, double amount)
{
    const User& user = *DataPort::user->GetUser();
    const struct {
        std::string_view key;
        int64_t held;
        int32_t notice;
    } currencies[] = {
        { "gold", user.gold, 62 },
        { "spar", user.spar, 0 }, // no notice, because the player is offered more pearls instead
        { "honor", user.honor, 379 },
        { "rankingIcon", user.rankingIcon, 19023 },
        { "badge", user.badge, 380 },
        { "cristal", user.cristal, 381 },
        { "consCoin", user.consCoin, 382 },
        { "consDis", user.consDis, 383 },
        { "point", user.point, 384 },
        { "pumpScore", user.pumpScore, 385 },
        { "love", user.love, 9156 },
    };
    const auto* known = std::ranges::find_if(currencies, [&](const auto& each) { return each.key == currency; });
    if (known == std::end(currencies))
        return false;
    if (static_cast<double>(known->held) >= amount)
        return true;
    if (known->notice != 0)
        above::notices->Say(Language::DebugGet(known->notice));
    else
        OfferPearls();
    return false;
}

void OfferPearls()
{
    const auto getPearls = [] { above::screens->Open("Charge"); };
    // "You don't have enough pearls. Get more?", "Get more"
    above::notices->Show(
        { .content = Language::DebugGet(8), .isAnswer = true, .enterBtnName = Language::DebugGet(4), .onEnter = getPearls });
}
