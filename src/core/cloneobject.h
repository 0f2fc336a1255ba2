#pragma once

#include "platform/ref.h"

/// Copies of records: lists are the copy's own, and what it refers to is shared.
struct CloneObject {
    template <class T>
    static Ptr<T> Clone(const Ptr<T>& target)
    {
        return target ? New<T>(*target) : nullptr;
    }
};
