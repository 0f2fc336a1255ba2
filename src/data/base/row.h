#pragma once

#include "platform/data.h"

// A row of a database table is a plain struct, whose name is "Base_" and the name of the table. Its members have the same names as the
// columns. The TABLE line in the .cpp file lists them.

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
