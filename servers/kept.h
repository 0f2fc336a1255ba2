#pragma once

#include "platform/data.h"
#include "platform/store/fault.h"

#include <filesystem>
#include <functional>

namespace server {

/// Gives what a server kept in a file to `take`; nothing when there is no such file. Whatever is wrong with it is told with
/// its name and the advice, and the file stays as it is.
void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take, std::string_view advice);
/// The same for what a world can do without: a damaged file counts as none.
void ReadReplaceable(const std::filesystem::path& file, const std::function<void(const json::value&)>& take);
void Keep(const std::filesystem::path& file, const json::value& value);
/// The same with what `Written` has returned.
void KeepText(const std::filesystem::path& file, std::string_view written);

/// Returns the value as JSON. Throws when the text couldn't be read again: the JSON library also writes what it refuses to read.
std::string Written(const json::value& value);
/// Reads such a text. What earlier versions wrote unread is mended: infinite numbers become 0, broken characters are left out, and
/// nobody nests lists as deeply as they allowed.
json::value ReadAgain(const std::string& text);

/// A file that is whole, but was written by a later version. The text tells players what to do.
struct OfLaterVersion : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Runs `read`; an exception from it names the file that is to blame, and what the host can do about it.
void Blame(const std::filesystem::path& file, const std::function<void()>& read, const std::function<std::string()>& advice);

[[noreturn]] void ThrowUnreadable(const std::string& what, const std::exception& error);
/// Returns what `read` does. What goes wrong is for the host's log: players hear nothing of files.
template <class Read>
decltype(auto) OrUnreadable(const std::string& what, Read read)
try {
    return read();
} catch (const std::exception& error) {
    ThrowUnreadable(what, error);
}

/// What players read who have caused something that can't be kept.
std::string WhyNotKept(const store::Fault& fault);

}
