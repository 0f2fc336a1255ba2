#pragma once

#include "platform/any.h"

/// The arguments with which screens are opened, by view name. A page's argument is forgotten when it closes. Others are kept until the
/// view is destroyed, so a cached window that is opened again without an argument still has the old one.
class UIViewPipeline {
public:
    static void Add(const std::string& viewName, Any data);
    /// Returns the argument of a view, or an empty value. With `clear`, also removes it.
    static Any Get(const std::string& viewName, bool clear = false);

    /// Returns a number that identifies the current argument, or 0 if there is none. A view passes it to `Remove`, which removes the
    /// argument only if it is still the same.
    static uint64_t Number(const std::string& viewName);
    static void Remove(const std::string& viewName, uint64_t number);
};
