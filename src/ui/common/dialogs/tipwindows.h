#pragma once

#include "platform/any.h"
#include "platform/gameobject.h"

#include <string>

// Functions that the tips of this folder share.

/// Opens a tip in front of the screens that are open. If the tip is open already, it gets the new data at once.
void OpenTip(const std::string& viewName, Any data, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded = {});

/// Whether a tip is open and isn't about to close. One that is closing can't take new data.
bool IsTipStanding(const std::string& viewName);
