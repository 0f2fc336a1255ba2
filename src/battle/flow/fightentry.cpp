#include "battle/flow/fightentry.h"

#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/framework/main/maincontroller.h"

void FightEntry::Open(FormationType type, const Ref<Component>& screen, std::function<void()> fight, const std::string& cost)
{
    if (M::Battle::GameInfo::isLoadFight())
        return;
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = type;
    if (const auto parts = values::Split(cost, ':'); parts.size() == 2) {
        lineUp->fightNeedStr = parts[0];
        lineUp->fightNeed = values::ParseInt(parts[1]);
    }
    lineUp->fightBtnCallBack = [screen, fight = std::move(fight)] {
        if (screen && !M::Battle::GameInfo::isLoadFight())
            fight();
    };
    MainController::OpenUI("FormationV2", { .data = lineUp });
}

int32_t FightEntry::Ticket(const json::object& reply) { return values::IntIn(reply, "FT"); }
