#pragma once

#include "boot/loading/loader.h"
#include "data/ports/port.h"

/// Lets features put away the loading screen without knowing it.
class Port_Loader : public Port {
public:
    void Open() { }
    void Close() { LoaderController::Hide(); }
};
