#include "core/scene/uislidercontroller.h"

DESCRIBE(UISliderController, fillAmount)
