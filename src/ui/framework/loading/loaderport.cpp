#include "ui/framework/loading/loaderport.h"

#include "data/ports/dataport.h"

static const bool registered = DataPort::loader.Register();
