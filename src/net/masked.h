#pragma once

#include "platform/data.h"

#include <string>

/// JSON for logs and reports: the values of session keys, passwords and tokens read "***".
std::string Masked(const json::value& value);
