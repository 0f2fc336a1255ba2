/*
 * Halts the animator by setting its speed to zero, and closes the "SelectMap" screen.
 */
#include "features/town/model/worldmap.h"

#include "platform/motion/animator.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(WorldMap, ani, stopAnimator, closeUI)

void WorldMap::stopAnimator()
{
    ani->speed = 0;
    isPlay = false;
}

void WorldMap::closeUI() { MainController::CloseUI("SelectMap"); }
