#pragma once

#include "platform/any.h"
#include "platform/gameobject.h"

#include <string>

// What the tips of this folder share.

/// Opens a window over the screens that are there. One that stands already takes the new data at once.
void OpenTip(const std::string& viewName, Any data, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded = {});

/// Whether it shows and is to stay: one on its way out takes nothing more.
bool IsTipStanding(const std::string& viewName);
