#include "servers/kept.h"

#include "platform/store/folder.h"

#include <fmt/format.h>

namespace server {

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
    } catch (const std::exception& error) {
        constexpr std::string_view isOpenElsewhere = "database is locked"; // as SQLite says it
        if (std::string_view(error.what()).starts_with(isOpenElsewhere))
            throw std::runtime_error(fmt::format("{} is in use: end the program that has it open, and start again", file.string()));
        throw std::runtime_error(fmt::format("{} is damaged: mend it, or begin anew with --fresh ({})", file.string(), error.what()));
    }
}

}
