#pragma once

#include <string>

/// A new name that nothing else has: 32 hexadecimal digits, 8-4-4-4-12.
std::string NewGuid();
