#include "teachstepmanage.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"

bool TeachStepManage::IsTeach()
{
    constexpr int32_t lastStep = 16;
    const Ptr<User> user = DataPort::user ? DataPort::user->GetUser() : nullptr;
    return user && user->teachID <= lastStep;
}
