#include "battle/states/fade.h"

#include "ui/framework/effects/screenfade.h"

namespace M::Battle {

Routine Fade(bool toBlack, float seconds, bool letsTouchesThrough)
{
    return ScreenFade::Fade(toBlack, seconds, { .takesTouches = !letsTouchesThrough });
}

}
