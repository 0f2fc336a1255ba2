#pragma once

#include "platform/stage/showcase.h"

/// Shows a model out of a pack, in place of the one that stood there: `ShowModel(box, "mounts/mount1", "Mount1")`. The
/// latest wish wins. `shown` hears of it once it stands; a model that doesn't exist leaves the box empty.
void ShowModel(Ref<stage::Showcase> box, const std::string& pack, const std::string& name, std::function<void(Ref<GameObject>)> shown = {});
