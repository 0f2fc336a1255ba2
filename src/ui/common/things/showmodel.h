#pragma once

#include "platform/stage/showcase.h"

/// Shows a model from a pack in place of the present one: `ShowModel(box, "mounts/mount1", "Mount1")`. If this is called again while the
/// pack is loading, only the last call counts. `shown` is called when the model is there. If it doesn't exist, the box stays empty.
void ShowModel(Ref<stage::Showcase> box, const std::string& pack, const std::string& name, std::function<void(Ref<GameObject>)> shown = {});
