#pragma once

#include <string>

/// Closes a question of TipPort::ViewRetry without an answer, because what it asks about works again.
void CloseRetry(const std::string& content);
