#pragma once

#include <string>

/// What a skill costs, for a label: money, and below it materials with "held/needed", in another colour where some are missing.
std::string CostLine(const std::string& things);
