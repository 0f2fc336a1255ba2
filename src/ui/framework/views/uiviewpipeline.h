#pragma once

#include "platform/any.h"

/// What screens are opened with, by view name. It stays until the view is gone, so a kept screen that is opened
/// again without data finds what it had.
class UIViewPipeline {
public:
    static void Add(const std::string& viewName, Any data);
    static Any Get(const std::string& viewName, bool clear = false);
    static void Remove(const std::string& viewName);

    /// Which data lies there now, 0 for none: a view that goes takes only its own along.
    static uint64_t Number(const std::string& viewName);
    static void Remove(const std::string& viewName, uint64_t number);
};
