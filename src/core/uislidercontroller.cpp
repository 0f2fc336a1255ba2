#include "core/uislidercontroller.h"

DESCRIBE(UISliderController, fillAmount)
