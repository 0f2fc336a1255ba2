#include "servers/kept.h"

#include "platform/store/folder.h"

#include <fmt/format.h>

namespace server {

namespace {

/// How SQLite tells of troubles for which the file can't be blamed, and what players read instead.
constexpr std::pair<std::string_view, std::string_view> troubles[] {
    { "database is locked", "is in use: end the program that has it open, and start again" },
    { "database or disk is full", "can't be written, since the disk is full: make room, and start again" },
    { "disk I/O error", "can't be used, since the disk is full or fails: make room, and start again" },
    { "attempt to write a readonly database", "can't be written: it belongs to somebody else" },
    { "unable to open database file", "can't be opened: it belongs to somebody else, or the disk is full" },
};

}

void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take)
{
    const std::string text = store::ReadAll(file);
    if (!text.empty())
        Blame(file, [&] { take(json::parse(text)); });
}

void Keep(const std::filesystem::path& file, const json::value& value)
{
    std::filesystem::create_directories(file.parent_path());
    store::Replace(file, json::serialize(value), store::Readers::OwnerOnly, store::Survives::PowerCut); // accounts hold session keys
}

void Blame(const std::filesystem::path& file, const std::function<void()>& read)
{
    try {
        read();
    } catch (const OfLaterVersion&) {
        throw;
    } catch (const std::exception& error) {
        for (const auto& [said, meant] : troubles)
            if (std::string_view(error.what()).starts_with(said))
                throw std::runtime_error(fmt::format("{} {}", file.string(), meant));
        throw std::runtime_error(fmt::format("{} is damaged: mend it, or begin anew with --fresh ({})", file.string(), error.what()));
    }
}

}
