#pragma once

#include "platform/component.h"

namespace M::MasterServer::Test {

/// Shows that battle servers can run on a machine: it ends the program after ten seconds.
class TestGame : public Component {
private:
    void OnFrame() override;

    double passed_ = 0;
};

}
