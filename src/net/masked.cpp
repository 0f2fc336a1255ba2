#include "net/masked.h"

#include "platform/values/utf8.h"

#include <array>

namespace {

/// Returns whether the value of this key must not appear in logs, because it is a secret or identifies a person outside the game.
bool IsSecret(std::string_view key)
{
    const std::string lower = values::Lower(key);
    constexpr std::array secrets { "sessionkey", "password", "passwd", "pwd", "token", "secret", "mobile", "phone", "email", "roompass" };
    return std::ranges::any_of(secrets, [&](const char* word) { return lower.find(word) != std::string::npos; });
}

/// Replaces all secrets in the value by "***".
void Mask(json::value& value)
{
    if (json::array* list = value.if_array())
        std::ranges::for_each(*list, Mask);
    if (json::object* object = value.if_object())
        for (auto& member : *object)
            IsSecret(member.key()) ? void(member.value() = "***") : Mask(member.value());
}

}

std::string Masked(const json::value& value)
{
    json::value copy = value;
    Mask(copy);
    return json::serialize(copy);
}
