#include "boot/program/serversettings.h"

#include "core/globaldata.h"
#include "net/codec/msgcoder.h"
#include "platform/text/library.h"

#include <fmt/format.h>

namespace {

std::string TextOf(const json::object& settings, std::string_view name)
{
    const json::value* value = settings.if_contains(name);
    if (!value)
        throw std::runtime_error(fmt::format("the setting \"{}\" is missing", name));
    if (!value->is_string() || value->get_string().empty())
        throw std::runtime_error(fmt::format("the setting \"{}\" must be a text", name));
    return std::string(value->get_string());
}

void RequirePort(const json::object& settings, std::string_view name)
{
    const json::value* value = settings.if_contains(name);
    if (!value)
        throw std::runtime_error(fmt::format("the setting \"{}\" is missing", name));
    if (!value->is_int64() || value->get_int64() < 1 || value->get_int64() > UINT16_MAX)
        throw std::runtime_error(fmt::format("the setting \"{}\" must be a whole number from 1 to {}", name, UINT16_MAX));
}

void RequireAddress(const json::object& settings, std::string_view name)
{
    const std::string address = TextOf(settings, name);
    if (!address.starts_with("http://") && !address.starts_with("https://"))
        throw std::runtime_error(fmt::format("the setting \"{}\" must begin with http:// or https://", name));
}

void Use(json::object settings)
{
    TextOf(settings, "worldIP");
    RequirePort(settings, "worldPort");
    for (const char* address : { "requestEnterURL", "requestDownloadURL", "authURL", "payURL" })
        RequireAddress(settings, address);
    const std::string token = TextOf(settings, "token"), publicKey = TextOf(settings, "publicKey");
    settings.erase("token");
    settings.erase("publicKey");
    GlobalData::Configure(std::move(settings));
    MsgCoder::token = token;
    MsgCoder::publicKey = publicKey;
}

}

void UseServers(const std::filesystem::path& file)
{
    const std::string text = text::ReadFile(file);
    try {
        Use(json::parse(text).as_object());
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}
