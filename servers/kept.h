#pragma once

#include "platform/data.h"
#include "platform/store/fault.h"

#include <filesystem>
#include <functional>

namespace server {

struct Words;

/// Reads a JSON file of the servers and passes it to `take`. Does nothing if there is no such file. Any error is thrown with the file's
/// name and the advice, and the file stays as it is.
void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take, std::string_view advice);
/// The same for files that a world can do without: a damaged one counts as missing.
void ReadReplaceable(const std::filesystem::path& file, const std::function<void(const json::value&)>& take);
/// Replaces the file by this value as JSON. Only the file's owner can read it.
void Keep(const std::filesystem::path& file, const json::value& value);
/// The same as `Keep` for a text that `Written` has returned.
void KeepText(const std::filesystem::path& file, std::string_view written);

/// Returns the value as JSON text. Throws when the text couldn't be parsed again, since the JSON library also writes values that it refuses
/// to read.
std::string Written(const json::value& value);
/// Parses a text of `Written`. Repairs what versions before 2026-12-28 wrote without that check: infinite numbers become 0, and invalid
/// characters are left out.
json::value ReadAgain(const std::string& text);

/// Thrown for an intact file that a later version has written. The text tells players what to do.
struct OfLaterVersion : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Runs `read`. If it throws, throws an exception with the name of the file and the advice for the host.
void Blame(const std::filesystem::path& file, const std::function<void()>& read, const std::function<std::string()>& advice);

/// Logs why something can't be read, and throws an error whose text is general enough for players.
[[noreturn]] void ThrowUnreadable(const std::string& what, const std::exception& error);
/// Returns the result of `read`. If it throws, the cause goes into the host's log, and a general exception is thrown, as players needn't
/// read about files.
template <class Read>
decltype(auto) OrUnreadable(const std::string& what, Read read)
try {
    return read();
} catch (const std::exception& error) {
    ThrowUnreadable(what, error);
}

/// Returns the message for a player whose changes can't be saved.
Words WhyNotKept(const store::Fault& fault);

}
