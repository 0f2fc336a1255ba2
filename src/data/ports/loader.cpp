/*
 * Registers the loader port while the program's static objects are initialised.
 */
#include "data/ports/loader.h"

#include "data/ports/dataport.h"

static const bool registered = DataPort::loader.Register();
