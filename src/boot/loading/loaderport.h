#pragma once

#include "boot/loading/loader.h"
#include "data/ports/port.h"

/// Lets features hide the loading screen without including its header.
class Port_Loader : public Port {
public:
    void Open() { }
    void Close() { LoaderController::Hide(); }
};
