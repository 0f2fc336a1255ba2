#include "ui/framework/loading/loaderport.h"

#include "data/base/dataport.h"

static const bool registered = DataPort::loader.Register();
