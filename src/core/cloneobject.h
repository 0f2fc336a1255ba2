#pragma once

#include "platform/data.h"

struct CloneObject {
    /// Returns a deep copy: the records that the object refers to are copied as well. Copying the object itself would share them.
    template <class T>
    static Ptr<T> Clone(const Ptr<T>& target)
    {
        const auto copy = target ? New<T>() : nullptr;
        if (copy)
            FromJson(*copy, ToJson(*target));
        return copy;
    }
};
