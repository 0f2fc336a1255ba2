#include "platform/quic/pass.h"

#include "platform/quic/library.h"

#include <fmt/format.h>

#include <array>

namespace quic {

namespace {

constexpr char Mark = 'p'; // first letter of a pass; tokens of other kinds begin differently
constexpr char Between = ':';

}

std::string PassFor(const Identity& identity, std::string_view user)
{
    const std::string& key = identity.Text();
    std::string pass = fmt::format("{}{}{}", Mark, user, Between);
    std::array<uint8_t, 32> seal {};
    if (gnutls_hmac_fast(GNUTLS_MAC_SHA256, key.data(), key.size(), pass.data(), pass.size(), seal.data()) != 0)
        return "";
    for (const uint8_t byte : seal)
        pass += fmt::format("{:02x}", byte);
    return pass;
}

std::string UserOf(const Identity& identity, std::string_view pass)
{
    constexpr size_t longest = 100;
    const size_t end = pass.find(Between);
    if (pass.size() > longest || !pass.starts_with(Mark) || end == pass.npos)
        return "";
    const std::string user(pass.substr(1, end - 1)), expected = PassFor(identity, user);
    const bool isSame = expected.size() == pass.size() && gnutls_memcmp(expected.data(), pass.data(), pass.size()) == 0;
    return isSame ? user : "";
}

}
