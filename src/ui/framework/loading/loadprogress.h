#pragma once

#include "assets/loading/loadmanager.h"

namespace Quorl2::Walk {

/// Logs the progress of a load in each frame, in order to find slow loads.
class LoadProgress : public Component {
public:
    BundleLoad operation;

private:
    void OnFrame() override;
};

}
