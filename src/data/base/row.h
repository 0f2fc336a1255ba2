#pragma once

#include "platform/data.h"

// A row of a table is a plain struct, named Base_ and the table's name. Its columns are members of exactly the names
// that the table's columns have, and its TABLE line in the .cpp is the only list of them.

/// A value that a table row computes from its columns at the first use and then keeps. If it is a related row that is missing, the next use
/// looks for it again.
template <class T>
class Kept {
public:
    template <class Make>
    const T& operator()(Make make) const
    {
        if constexpr (isPtr<T>)
            isMade_ = isMade_ && value_;
        if (!isMade_) {
            value_ = make();
            isMade_ = true;
        }
        return value_;
    }
    void Set(T value)
    {
        value_ = std::move(value);
        isMade_ = true;
    }
    /// Discards the derived value. Must be called after a change of the columns.
    void Forget()
    {
        value_ = T();
        isMade_ = false;
    }

private:
    mutable T value_ {};
    mutable bool isMade_ = false;
};
