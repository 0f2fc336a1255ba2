#pragma once

#include "core/singletons.h"

namespace M::Common {

/// Sets the pace of the program at its start: so many pictures a second, and physics steps that keep up with them.
/// While it lives, the program isn't shutting down.
class ApplicationManager : public BaseISingleton<ApplicationManager> {
public:
    static constexpr int Order = -31999;

    static void CreateApplicationManager() { CreateInstance(true); }

private:
    void OnCreate() override;
};

}
