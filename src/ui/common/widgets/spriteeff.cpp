#include "ui/common/widgets/spriteeff.h"

#include "platform/gameobject.h"

DESCRIBE(SpriteEff, delayTime, IsDestroy, delay)

void SpriteEff::setData(float seconds, std::function<void()> callback)
{
    delayTime = seconds;
    destroyCB = std::move(callback);
}

void SpriteEff::OnEnable()
{
    if (!IsDestroy)
        Restart();
}

void SpriteEff::Restart()
{
    CancelLater();
    Later(delayTime, "delay");
}

void SpriteEff::delay()
{
    CancelLater();
    if (IsDestroy)
        object->Destroy();
    else if (object->Active())
        object->Active(false);
}

void SpriteEff::OnDestroy()
{
    if (const auto callback = std::exchange(destroyCB, nullptr))
        callback();
}
