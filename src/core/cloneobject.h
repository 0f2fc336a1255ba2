#pragma once

#include "platform/data.h"

struct CloneObject {
    /// Returns a copy of a described record, in which the records that it refers to are copies, too. A plain copy would share them.
    template <class T>
    static Ptr<T> Clone(const Ptr<T>& target)
    {
        const auto copy = target ? New<T>() : nullptr;
        if (copy)
            FromJson(*copy, ToJson(*target));
        return copy;
    }
};
