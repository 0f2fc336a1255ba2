#pragma once

#include "platform/data.h"

#include <random>

/// Returns a copy of what a server sends, in which about every tenth value is wrong: of another type, null, empty, huge, negative
/// or missing. At least one is. The same dice give the same faults.
json::value Garbled(const json::value& content, std::mt19937& dice);
