/*
 * Switches an optional object on just before an animation starts, and off again once
 * playComplete() is called.
 */
#include "town/scene/npcanimation.h"

#include "platform/motion/animator.h"

DESCRIBE(NpcAnimation, parentObj, animation, playName, startAction, playComplete)

void NpcAnimation::startAction()
{
    // Without a parent, the animation still plays.
    if (parentObj)
        parentObj->Active(true);
    animation->Play(playName);
}

void NpcAnimation::playComplete()
{
    if (parentObj)
        parentObj->Active(false);
}
