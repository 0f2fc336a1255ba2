#pragma once

#include "platform/gameobject.h"

#include <functional>

/// Creates tips that are no screens of their own. Their pack stays loaded as long as they exist.
class TipLoader {
public:
    using Made = std::function<void(Ref<GameObject>)>;

    /// Creates a tip from a template and passes it to `made`, at once if the pack is loaded. If this is called again for the same template
    /// while the pack is loading, the new call replaces the first, so that there are never two tips.
    static void Make(const std::string& templet, Ref<GameObject> parent, Made made);
    /// Cancels the creation of a tip whose pack is still loading, unless `Make` is called again.
    static void Cancel(const std::string& templet);
};
