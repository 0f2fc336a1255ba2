#pragma once

#include "platform/data.h"

/// Shows the "addWards" of a reply, if it has any.
void ShowAdded(const json::object& reply);
/// Shows what a reply has brought: its "show_awards", or else its "addWards". Without either nothing is shown.
void ShowClaimed(const json::object& reply);
