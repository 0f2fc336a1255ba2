#include "platform/http/address.h"

#include <fmt/format.h>

#include <charconv>

namespace http {

namespace {

constexpr size_t mostValues = 100; // parsing stops there, because thousands of values would keep a server busy

}

std::string Encode(std::string_view text)
{
    std::string result;
    for (const unsigned char letter : text) {
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9')
            || std::string_view("-_.~").find(static_cast<char>(letter)) != std::string_view::npos;
        if (isPlain)
            result += static_cast<char>(letter);
        else
            result += fmt::format("%{:02X}", letter);
    }
    return result;
}

std::string Decode(std::string_view text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned byte = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '+')
            result += ' ';
        else if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
            result += static_cast<char>(byte), i += 2;
        else
            result += text[i];
    }
    return result;
}

std::string Address(std::string_view base, const Values& values)
{
    std::string address(base);
    char between = base.find('?') == base.npos ? '?' : '&';
    for (const auto& [name, value] : values) {
        address += fmt::format("{}{}={}", between, Encode(name), Encode(value));
        between = '&';
    }
    return address;
}

Values ReadValues(std::string_view query)
{
    Values values;
    while (!query.empty() && values.size() < mostValues) {
        const std::string_view value = query.substr(0, query.find('&'));
        const size_t equals = value.find('=');
        if (!value.empty())
            values.emplace_back(Decode(value.substr(0, equals)), equals == value.npos ? "" : Decode(value.substr(equals + 1)));
        query.remove_prefix(std::min(query.size(), value.size() + 1));
    }
    return values;
}

std::string_view HostOf(std::string_view address)
{
    if (const size_t scheme = address.find("://"); scheme != address.npos)
        address.remove_prefix(scheme + 3);
    address = address.substr(0, address.find_first_of("/?#"));
    address.remove_prefix(address.rfind('@') + 1); // a URL may contain "NAME:PASSWORD@" before its host
    return address.substr(0, address.find(':'));
}

Values ReadCookies(std::string_view header)
{
    Values cookies;
    while (!header.empty() && cookies.size() < mostValues) {
        header.remove_prefix(std::min(header.find_first_not_of(' '), header.size()));
        const std::string_view cookie = header.substr(0, header.find(';'));
        if (const size_t equals = cookie.find('='); equals != cookie.npos)
            cookies.emplace_back(cookie.substr(0, equals), cookie.substr(equals + 1));
        header.remove_prefix(std::min(header.size(), cookie.size() + 1));
    }
    return cookies;
}

std::string WriteCookies(const Values& cookies)
{
    std::string header;
    for (const auto& [name, value] : cookies)
        header += fmt::format("{}{}={}", header.empty() ? "" : "; ", name, value);
    return header;
}

std::string WithoutValues(std::string_view address)
{
    constexpr std::string_view scheme = "://";
    const size_t host = address.find(scheme);
    if (host == address.npos)
        return std::string(address);
    address = address.substr(0, address.find('?'));
    const size_t path = address.find('/', host + scheme.size()), next = path == address.npos ? path : address.find('/', path + 1);
    return next == address.npos ? std::string(address) : std::string(address.substr(0, path)).append(address.substr(next));
}

}
