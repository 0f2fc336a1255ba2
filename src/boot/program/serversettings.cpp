#include "boot/program/serversettings.h"

#include "core/globaldata.h"
#include "net/codec/msgcoder.h"
#include "platform/digest/digest.h"
#include "platform/text/library.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

#include <array>
#include <set>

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

/// Returns host and port of an address: "example.org:81" for "https://friend@example.org:81/accounts".
std::string PlaceOf(const std::string& address)
{
    std::string place = address.substr(address.find("://") + 3);
    place = place.substr(0, place.find_first_of("/?#"));
    return place.substr(place.rfind('@') + 1);
}

void RequireAddress(const json::object& settings, std::string_view name)
{
    const std::string address = TextOf(settings, name);
    if (!address.starts_with("http://") && !address.starts_with("https://"))
        throw std::runtime_error(fmt::format("the setting \"{}\" must begin with http:// or https://", name));
    if (PlaceOf(address).empty()) // some libraries accept "https:///example.org" although it has no host, so this is checked here
        throw std::runtime_error(fmt::format("the setting \"{}\" must name a host", name));
}

constexpr std::array addresses { "requestEnterURL", "requestDownloadURL", "authURL", "payURL" };

/// Throws if a required setting is missing or invalid.
void Check(const json::object& settings)
{
    TextOf(settings, "worldIP");
    RequirePort(settings, "worldPort");
    for (const char* address : addresses)
        RequireAddress(settings, address);
}

/// Returns a folder name that consists of the addresses of all servers. If it is too long, or contains characters that a folder name can't
/// have, it is shortened and these are replaced; a digest then makes it unique.
std::string PlacesOf(const json::object& settings)
{
    constexpr size_t longest = 200; // a folder name can have 255 characters, and the digest needs some of them
    std::set<std::string> places { fmt::format("{}:{}", TextOf(settings, "worldIP"), settings.at("worldPort").as_int64()) };
    for (const auto& [setting, value] : settings) {
        const std::string text(value.is_string() ? std::string_view(value.get_string()) : "");
        if (text.find("://") != text.npos)
            places.insert(PlaceOf(text));
        else if (!text.empty() && setting != "worldIP"
            && (setting.ends_with("IP") || setting.ends_with("Ip"))) // for example the address of the room server
            places.insert(text);
    }
    const std::string name = values::Join(places);
    std::string plain = name.substr(0, longest);
    std::ranges::replace_if(
        plain, [](unsigned char c) { return !std::isalnum(c) && std::string_view(".-:,").find(char(c)) == std::string_view::npos; }, '_');
    return plain == name ? name : plain + ',' + digest::Md5(name);
}

/// Applies the settings to the running client.
void Use(json::object settings)
{
    const std::string token = TextOf(settings, "token"), publicKey = TextOf(settings, "publicKey");
    settings.erase("token");
    settings.erase("publicKey");
    GlobalData::Configure(std::move(settings));
    MsgCoder::token = token;
    MsgCoder::publicKey = publicKey;
}

/// Reads and checks the settings in a file, and returns what `take` makes of them. All errors name the file.
template <class Take>
auto Read(const std::filesystem::path& file, const Take& take)
{
    const std::string text = text::ReadFile(file);
    try {
        boost::system::error_code damage;
        json::value settings = json::parse(text, damage);
        if (damage || !settings.is_object())
            throw std::runtime_error("the file is damaged");
        Check(settings.get_object());
        return take(std::move(settings.get_object()));
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

}

void UseServers(const std::filesystem::path& file) { Read(file, Use); }

std::string NameOfServers(const std::filesystem::path& file) { return Read(file, PlacesOf); }

std::string MarkOfServers(const std::filesystem::path& file)
{
    return Read(
        file, [](const json::object& settings) { return digest::Sha256(TextOf(settings, "token") + ' ' + TextOf(settings, "publicKey")); });
}
