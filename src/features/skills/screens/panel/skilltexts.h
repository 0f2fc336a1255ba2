#pragma once

#include <string>

/// What a skill costs, for a label: a line for each thing. Materials have "held/needed", in another colour where some are missing.
std::string CostLines(const std::string& things);
