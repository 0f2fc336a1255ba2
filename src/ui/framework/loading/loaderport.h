#pragma once

#include "data/base/port.h"
#include "ui/framework/loading/loaderui.h"

/// Lets features hide the loading screen without including its header.
class Port_Loader : public Port {
public:
    void Open() { }
    void Close() { LoaderController::Hide(); }
};
