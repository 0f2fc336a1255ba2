#include "game/eachday.h"

#include "game/singleton.h"

DESCRIBE(EachDay)

void EachDay::Call(Component& screen, std::function<void()> renew)
{
    const Ref<EachDay> watch = screen.object->Add<EachDay>();
    watch->renew_ = std::move(renew);
    watch->day_ = Singleton::Instance()->dayZero;
}

void EachDay::OnFrame()
{
    const int32_t today = Singleton::Instance()->dayZero;
    if (std::exchange(day_, today) != today)
        renew_();
}
