#pragma once

#include <stdexcept>

namespace store {

/// Thrown when a file can't be read or written. `kind` tells callers what can be done about it.
struct Fault : std::runtime_error {
    enum class Kind : uint8_t {
        Other,
        Full, // the disk is full
        Failing, // the disk is defective or read-only
        InUse, // another program has locked the file
        Foreign, // the file belongs to another user
        Damaged,
    };

    Fault(Kind kind, const std::string& what)
        : runtime_error(what)
        , kind(kind)
    {
    }
    Kind kind;
};

}
