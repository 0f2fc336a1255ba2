#pragma once

#include "platform/data.h"

/// Copies of records: lists are the copy's own, and what it refers to is shared.
struct CloneObject {
    template <class T>
    static Ptr<T> Clone(const Ptr<T>& target)
    {
        return target ? New<T>(*target) : nullptr;
    }
    /// With `serialized`, a described record is written and read again: the records that it refers to are copies, too.
    template <class T>
    static Ptr<T> Clone(const Ptr<T>& target, bool serialized)
    {
        if (!target || !serialized)
            return Clone(target);
        const auto copy = New<T>();
        FromJson(*copy, ToJson(*target));
        return copy;
    }
};
