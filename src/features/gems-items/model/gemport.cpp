#include "features/gems-items/model/gemport.h"

#include "data/ports/loads.h"
#include "data/ports/user.h"
#include "data/records/gem.h"

static const bool known = DataPort::gem.Register() && Loads("user_gem", DataPort::gem, &Port_gem::Load);

Port_gem::Port_gem()
    : queue(&User_gem::gid)
{
}

void Port_gem::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

Ptr<User_gem> Port_gem::GetNewUserGem(int32_t gid, int32_t num, int32_t uid) const
{
    return New<User_gem>(uid == -1 ? DataPort::user->Uid() : uid, gid, num);
}

void Port_gem::Destroy()
{
    queue.Clear();
    ListBaseGem.Clear();
}
