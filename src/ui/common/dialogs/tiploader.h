#pragma once

#include "platform/gameobject.h"

#include <functional>

/// Makes tips that are no screens of their own. Their pack stays loaded for as long as they live.
class TipLoader {
public:
    using Made = std::function<void(Ref<GameObject>)>;

    /// At once if the pack is there. While it loads, another wish for the same tip takes the place of the first, so
    /// there is never a second one.
    static void Make(const std::string& templet, Ref<GameObject> parent, Made made);
    /// Cancels the loading of a template, unless somebody asks for it again.
    static void Cancel(const std::string& templet);
};
