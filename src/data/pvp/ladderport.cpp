#include "data/pvp/ladderport.h"

#include "core/theworld.h"
#include "data/base/loads.h"
#include "data/base/recordlist.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/records.h"
#include "data/shop/vipport.h"
#include "net/playernews.h"

static const bool registered = DataPort::ladder.Register() && Loads("user_ladder", DataPort::ladder, &Port_Ladder::Load);

Port_Ladder::Port_Ladder()
    : userLadder(New<User_ladder>())
{
}

void Port_Ladder::Load(const json::value& value)
{
    Refresh(userLadder, value);
    OnValueChange(userLadder);
}

void Port_Ladder::refreshPlayers(const json::value& value)
{
    if (userLadder)
        Load(value);
    TheWorld().Get<PlayerNews>().changed();
}

bool Port_Ladder::isCanChanglle() const { return userLadder && userLadder->count > 0; }

bool Port_Ladder::isCanAddCountChanglle() const
{
    if (!userLadder)
        return false;
    const auto limits = DataPort::vip->SelectFirstBase(DataPort::user->data ? DataPort::user->data->vip : 0);
    return !limits || limits->ladder_num > userLadder->buyCount;
}

void Port_Ladder::SetLadderFormation(const json::value& pets) { ladderFoamtion = NewList<User_pet>(pets); }

void Port_Ladder::removeUserLadder()
{
    if (userLadder)
        userLadder->remove();
    userLadder = nullptr;
}

void Port_Ladder::Destroy()
{
    fightLadder = -1;
    removeUserLadder();
}
