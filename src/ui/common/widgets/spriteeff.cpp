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

/// Starts the time from its beginning.
void SpriteEff::Restart()
{
    CancelLater();
    Later(delayTime, "delay");
}

/// Called when the time is over, or when the object is hidden earlier. Destroys or hides the object.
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
