#include "platform/values/members.h"

namespace values {

std::string TextOf(const json::object& from, std::string_view member)
{
    const json::value* value = from.if_contains(member);
    return value ? TextForm(*value) : "";
}

int32_t IntOf(const json::object& from, std::string_view member)
{
    const json::value* value = from.if_contains(member);
    return value ? ParsedInt(*value) : 0;
}

}
