#pragma once

#include "boot/loader.h"
#include "port.h"

/// Lets features put away the loading screen without knowing it.
class Port_Loader : public Port {
public:
    void Open() { }
    void Close() { Loader::Hide(); }
};
