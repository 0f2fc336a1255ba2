#include "activityyy.h"

static const bool known = DataPort::activityYY.Register();
