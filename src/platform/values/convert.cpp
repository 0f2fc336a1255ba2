#include "platform/values/convert.h"

#include "platform/values/numbers.h"
#include "platform/data.h"

#include <fmt/format.h>

namespace values {

namespace {

[[noreturn]] void ThrowKind(const json::value& from, std::string_view wanted)
{
    throw std::invalid_argument(fmt::format("{} where {} belongs", KindName(from), wanted));
}

}

std::string_view KindName(const json::value& from)
{
    switch (from.kind()) {
    case json::kind::null: return "null";
    case json::kind::bool_: return "a truth value";
    case json::kind::int64:
    case json::kind::uint64: return "a whole number";
    case json::kind::double_: return "a number with decimals";
    case json::kind::string: return "a text";
    case json::kind::array: return "a list";
    case json::kind::object: return "an object";
    }
    return "nothing";
}

int64_t Long(const json::value& from)
{
    const int64_t* number = from.if_int64();
    return number ? *number : (ThrowKind(from, "a whole number"), 0);
}

int32_t Int(const json::value& from)
{
    const int64_t number = Long(from);
    if (number != static_cast<int32_t>(number))
        throw std::out_of_range(fmt::format("{} does not fit", number));
    return static_cast<int32_t>(number);
}

std::string Text(const json::value& from)
{
    if (const json::string* text = from.if_string())
        return std::string(*text);
    return from.is_null() ? std::string() : (ThrowKind(from, "a text"), std::string());
}

bool Bool(const json::value& from)
{
    const bool* truth = from.if_bool();
    return truth ? *truth : (ThrowKind(from, "a truth value"), false);
}

bool Flag(const json::value& from) { return Int(from) != 0; }

std::string TextForm(const json::value& from)
{
    switch (from.kind()) {
    case json::kind::null: return {};
    case json::kind::bool_: return from.get_bool() ? "True" : "False";
    case json::kind::double_: return Shown(from.get_double());
    case json::kind::string: return std::string(from.get_string());
    default: return json::serialize(from);
    }
}

int64_t ParsedLong(const json::value& from)
{
    if (const int64_t* number = from.if_int64())
        return *number;
    const json::string* text = from.if_string();
    return text ? ParseLong(*text) : ParseLong(TextForm(from));
}

int32_t ParsedInt(const json::value& from)
{
    if (from.is_int64())
        return Int(from);
    const json::string* text = from.if_string();
    return text ? ParseInt(*text) : ParseInt(TextForm(from));
}

double ParsedDouble(const json::value& from) { return from.is_number() ? from.to_number<double>() : ParseDouble(TextForm(from)); }

float ParsedFloat(const json::value& from) { return from.is_number() ? from.to_number<float>() : ParseFloat(TextForm(from)); }

bool ParsedBool(const json::value& from) { return from.is_bool() ? from.get_bool() : ParseBool(TextForm(from)); }

}
