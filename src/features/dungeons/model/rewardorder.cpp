#include "features/dungeons/model/rewardorder.h"

#include "data/base/loads.h"
#include "data/dungeons/challengerecords.h"

static const bool registered
    = DataPort::port_RewardOrder.Register() && Loads("user_rewardorder", DataPort::port_RewardOrder, &Port_RewardOrder::Load);

void Port_RewardOrder::Load(const json::value& value)
{
    user_Rewardorder = value.is_null() ? New<User_rewardorder>() : NewRecord<User_rewardorder>(value);
}
