#pragma once

#include "testing/client.h"

/// Describes what windows may leave behind when they aren't closed properly: elements on the screen, uses of packs, blocked touches and
/// hidden guides. If the text is the same before and after a test, nothing was left.
std::string Leftovers(Client& client);
