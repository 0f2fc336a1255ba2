#include "features/tutorials/model/teachstepmanage.h"

#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"

static const bool known = OnFreshStart([] { TeachStepManage::isFightOue = false; });

bool TeachStepManage::IsTeach()
{
    constexpr int32_t lastStep = 16;
    const Ptr<User> user = DataPort::user ? DataPort::user->GetUser() : nullptr;
    return user && user->teachID <= lastStep;
}
