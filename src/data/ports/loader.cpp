#include "loader.h"

#include "dataport.h"

static const bool known = DataPort::loader.Register();
