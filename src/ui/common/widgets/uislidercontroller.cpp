#include "ui/common/widgets/uislidercontroller.h"

DESCRIBE(UISliderController, fillAmount)
