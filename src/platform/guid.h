#pragma once

#include <string>

/// Returns a new random UUID: 32 hexadecimal digits, grouped 8-4-4-4-12.
std::string NewGuid();
