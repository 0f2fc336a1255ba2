#include "servers/kept.h"

#include "core/log.h"
#include "platform/store/folder.h"
#include "platform/values/utf8.h"
#include "servers/game.h"

#include <fmt/format.h>

namespace server {

namespace {

/// Replaces the words Infinity and NaN in JSON by 0, except within quoted texts.
std::string WithoutWords(std::string_view text)
{
    std::string numbers;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        if (!isQuoted && (text[i] == 'I' || text[i] == 'N')) {
            numbers += '0';
            i += text[i] == 'I' ? 7 : 2; // the remaining letters of "Infinity" or "NaN"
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

/// Returns the value without malformed characters. Parts that are nested too deep become null.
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

/// Returns the message for the host when a file can't be used though it isn't damaged.
std::string_view TroubleOf(store::Fault::Kind kind)
{
    using Kind = store::Fault::Kind;
    return kind == Kind::InUse  ? "is in use: end the program that has it open, and start again"
        : kind == Kind::Full    ? "can't be written: the disk is full. Make room, and start again"
        : kind == Kind::Failing ? "can't be read or written: the disk fails. Look into that, and start again"
        : kind == Kind::Foreign ? "belongs to somebody else: give it to whoever starts the servers"
                                : "";
}

}

void ReadKept(const std::filesystem::path& file, const std::function<void(const json::value&)>& take, std::string_view advice)
{
    const std::string text = store::ReadAll(file);
    if (!text.empty())
        Blame(file, [&] { take(ReadAgain(text)); }, [advice] { return std::string(advice); });
}

void ReadReplaceable(const std::filesystem::path& file, const std::function<void(const json::value&)>& take)
{
    try {
        ReadKept(file, take, "It is made anew");
    } catch (const std::exception& error) {
        spdlog::error("{}", error.what());
    }
}

void Keep(const std::filesystem::path& file, const json::value& value) { KeepText(file, Written(value)); }

void KeepText(const std::filesystem::path& file, std::string_view written)
{
    std::filesystem::create_directories(file.parent_path());
    // readable only by the owner, as accounts contain session keys
    store::Replace(file, written, store::Readers::OwnerOnly, store::Survives::PowerCut);
}

std::string Written(const json::value& value)
{
    std::string text = json::serialize(value);
    json::parse(text, json::make_shared_resource<json::monotonic_resource>()); // throws if the text couldn't be read again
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

void Blame(const std::filesystem::path& file, const std::function<void()>& read, const std::function<std::string()>& advice)
{
    try {
        read();
    } catch (const OfLaterVersion&) {
        throw;
    } catch (const std::exception& error) {
        const auto* fault = dynamic_cast<const store::Fault*>(&error);
        if (const std::string_view trouble = fault ? TroubleOf(fault->kind) : ""; !trouble.empty())
            throw std::runtime_error(fmt::format("{} {}", file.string(), trouble));
        throw std::runtime_error(fmt::format("{} is damaged ({}). {}", file.string(), error.what(), advice()));
    }
}

void ThrowUnreadable(const std::string& what, const std::exception& error)
{
    spdlog::error("{} can't be read: {}", what, error.what());
    throw std::runtime_error(Say({ "this world can't read all of its data", "服务器无法读取全部数据" }));
}

Words WhyNotKept(const store::Fault& fault)
{
    if (fault.kind == store::Fault::Kind::Failing)
        return { "The disk of this world is failing, so nothing can be saved. Its host should look into that.",
            "服务器磁盘出现故障，无法保存。请联系服主。" };
    if (fault.kind == store::Fault::Kind::Full)
        return { "The disk of this world is full, so nothing can be saved. Its host has to make room.",
            "服务器磁盘已满，无法保存。请服主清理磁盘空间。" };
    return { "This world can't save anything just now. Its host should check the log.", "服务器暂时无法保存，请服主查看日志" };
}

}
