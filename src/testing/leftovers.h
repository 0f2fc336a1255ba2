#pragma once

#include "testing/client.h"

/// What windows leave behind when they are badly closed, in words: elements on the screen, uses of packs, and whether
/// touches or guides are still held up. The same before and after says that nothing is left.
std::string Leftovers(Client& client);
