#pragma once

#include "platform/data.h"

#include <filesystem>
#include <functional>

namespace server {

/// Gives what a server kept in a file to `take`; nothing when there is no such file. Whatever is wrong with it is told with
/// its name, and the file stays as it is.
void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take);
void Keep(const std::filesystem::path& file, const json::value& value);

/// A file that is whole, but was written by a later version. The text tells players what to do.
struct OfLaterVersion : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Runs `read`; an exception from it names the file that is to blame.
void Blame(const std::filesystem::path& file, const std::function<void()>& read);

}
