#pragma once

#include "platform/component.h"

namespace M::MasterServer::Test {

/// A test that battle servers can be started on a machine: it ends the program after ten seconds.
class TestGame : public Component {
private:
    void OnFrame() override;

    double passed_ = 0;
};

}
