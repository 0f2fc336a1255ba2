#include "data/dungeons/stages.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/fights/fightsdata.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"

using M::Language;

namespace stages {

namespace {

/// Shows the text with this number if `isTip` is true. Always returns false.
bool Refuse(bool isTip, int32_t text, Language::Arguments arguments = {})
{
    if (isTip)
        above::notices->Say(Language::DebugGet(text, arguments));
    return false;
}

/// Returns whether the player may buy more stamina today.
bool MayBuyAction(const User& user)
{
    const auto limits = DBH().SelectFirstDB<Base_vip>("base_lv_limit", "lv <= ?", "lv DESC", { user.lv });
    return limits && limits->buyPhyT > user.numAddAction;
}

}

bool IsUnknown(int32_t cid, bool isInTable, bool isTip) { return Refuse(isTip, cid == 0 ? 7017 : isInTable ? 7014 : 7018); }

bool HasLevel(int32_t openLv, bool isTip) { return DataPort::user->Lv() >= openLv || Refuse(isTip, 7019, { int64_t(openLv) }); }

bool HasAction(int32_t needAction, Manner manner)
{
    if (DataPort::user->data->action >= needAction)
        return true;
    Refuse(manner.isTip, 388); // "Not enough stamina."
    if (manner.isTip && manner.offersAction)
        above::screens->Open("TipBuyAction");
    return false;
}

bool HasActionOrMayBuy(int32_t needAction, Manner manner)
{
    const User& user = *DataPort::user->data;
    return user.action >= needAction || HasAction(needAction, { manner.isTip, manner.offersAction && MayBuyAction(user) });
}

std::vector<Ptr<FightEnemy>> Enemies(const Ptr<Base_fight>& fight)
{
    std::vector<Ptr<FightEnemy>> ordinary, bosses;
    if (!fight || fight->jData()->listFights.empty())
        return ordinary;
    for (const auto& wave : fight->jData()->listFights[0]->listWave) {
        for (const auto& enemy : wave->listEnemy) {
            auto& list = enemy->boss ? bosses : ordinary;
            if (!AnyOf(list, [&](const FightEnemy& known) { return known.eid == enemy->eid; }))
                list.push_back(enemy);
        }
    }
    ordinary.insert(ordinary.end(), bosses.begin(), bosses.end());
    return ordinary;
}

void Ask(std::string_view request, json::object parameters, Answer answer, Fight fight, int32_t cid)
{
    SocketController::api(request, std::move(parameters), [=](const json::object& reply) {
        if (answer)
            answer(reply);
        if (fight)
            fight(reply, cid);
    });
}

}
