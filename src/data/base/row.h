#pragma once

#include "platform/data.h"

#include <optional>

// A row of a table is a plain struct, named Base_ and the table's name. Its columns are members of exactly the names
// that the table's columns have, and its TABLE line in the .cpp is the only list of them.

/// A value that a row derives from its columns: made at its first use, then kept with the row. A related row that is
/// missing is looked for again.
template <class T>
class Kept {
public:
    template <class Make>
    const T& operator()(Make make) const
    {
        if constexpr (isPtr<T>) {
            if (value_ && !*value_)
                value_.reset();
        }
        return value_ ? *value_ : value_.emplace(make());
    }
    void Set(T value) { value_ = std::move(value); }
    /// After a change of the columns.
    void Forget() { value_.reset(); }

private:
    mutable std::optional<T> value_;
};
