#pragma once

#include <stdexcept>

namespace store {

/// A file can't be read or written. The kind tells what helps, whoever has noticed it.
struct Fault : std::runtime_error {
    enum class Kind : uint8_t {
        Other,
        Full, // the disk is
        Failing, // it is broken, or can only be read
        InUse, // another program has it open
        Foreign, // it belongs to another user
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
