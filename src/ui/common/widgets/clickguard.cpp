#include "ui/common/widgets/clickguard.h"

#include "core/game/singleton.h"

bool ClickGuard::Takes()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (at_ != 0 && now - at_ < seconds_)
        return false;
    at_ = now;
    return true;
}
