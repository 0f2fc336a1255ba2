#pragma once

#include "platform/data.h"

#include <string>

/// Returns a value as JSON for logs and reports. Session keys, passwords and similar secrets are replaced by "***".
std::string Masked(const json::value& value);
