#include "servers/kept.h"

#include "core/log.h"
#include "platform/store/folder.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>

namespace server {

namespace {

/// Writes 0 for the words Infinity and NaN, which stand outside of texts.
std::string WithoutWords(std::string_view text)
{
    std::string numbers;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        if (!isQuoted && (text[i] == 'I' || text[i] == 'N')) {
            numbers += '0';
            i += text[i] == 'I' ? 7 : 2;
            continue;
        }
        numbers += text[i];
        if (isQuoted && text[i] == '\\' && i + 1 < text.size())
            numbers += text[++i];
        else if (text[i] == '"')
            isQuoted = !isQuoted;
    }
    return numbers;
}

json::value Mended(const json::value& value, int depth = 0)
{
    constexpr int deepest = 12;
    if (depth > deepest)
        return nullptr;
    if (value.is_string())
        return json::value(values::WholeCharacters(value.get_string()));
    if (value.is_array()) {
        json::array list;
        for (const json::value& each : value.get_array())
            list.push_back(Mended(each, depth + 1));
        return list;
    }
    if (!value.is_object())
        return value;
    json::object object;
    for (const auto& [name, member] : value.get_object())
        object[values::WholeCharacters(name)] = Mended(member, depth + 1);
    return object;
}

/// How SQLite tells of troubles for which the file can't be blamed, and what players read instead.
constexpr std::pair<std::string_view, std::string_view> troubles[] {
    { "database is locked", "is in use: end the program that has it open, and start again" },
    { "database or disk is full", "can't be written, since the disk is full: make room, and start again" },
    { "disk I/O error", "can't be used: the disk is full or fails, or the file belongs to somebody else" },
    { "attempt to write a readonly database", "can't be written: it belongs to somebody else" },
    { "unable to open database file", "can't be opened: it belongs to somebody else, or the disk is full" },
};

}

void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take, std::string_view advice)
{
    const std::string text = store::ReadAll(file);
    if (!text.empty())
        Blame(file, [&] { take(ReadAgain(text)); }, advice);
}

void ReadReplaceable(const std::filesystem::path& file, const std::function<void(const json::value&)>& take)
{
    try {
        ReadKept(file, take, "It is made anew");
    } catch (const std::exception& error) {
        spdlog::error("{}", error.what());
    }
}

void Keep(const std::filesystem::path& file, const json::value& value)
{
    std::filesystem::create_directories(file.parent_path());
    store::Replace(file, Written(value), store::Readers::OwnerOnly, store::Survives::PowerCut); // accounts hold session keys
}

std::string Written(const json::value& value)
{
    std::string text = json::serialize(value);
    json::parse(text, json::make_shared_resource<json::monotonic_resource>());
    return text;
}

json::value ReadAgain(const std::string& text)
{
    boost::system::error_code error;
    json::value read = json::parse(text, error);
    if (!error)
        return read;
    json::parse_options options;
    options.allow_invalid_utf8 = true;
    options.max_depth = 1000;
    const std::string reason = error.message();
    read = json::parse(WithoutWords(text), error, {}, options);
    if (error)
        throw std::runtime_error(reason);
    spdlog::warn("a kept text was damaged ({}) and has been mended", reason);
    return Mended(read);
}

void Blame(const std::filesystem::path& file, const std::function<void()>& read, std::string_view advice)
{
    try {
        read();
    } catch (const OfLaterVersion&) {
        throw;
    } catch (const std::exception& error) {
        for (const auto& [said, meant] : troubles)
            if (std::string_view(error.what()).starts_with(said))
                throw std::runtime_error(fmt::format("{} {}", file.string(), meant));
        throw std::runtime_error(fmt::format("{} is damaged ({}). {}", file.string(), error.what(), advice));
    }
}

}
