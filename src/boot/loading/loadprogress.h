#pragma once

#include "assets/loading/loadmanager.h"

namespace Quorl2::Walk {

/// Writes into the log how far a load is, as long as it runs. For those who look for slow ones.
class LoadProgress : public Component {
public:
    BundleLoad operation;

private:
    void OnFrame() override;
};

}
