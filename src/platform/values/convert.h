#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace json = boost::json;

/// Conversions of JSON values, texts and numbers. None depends on the machine's language: numbers have a point.
///
/// Old servers mix kinds: some members must arrive as one kind, others come as number or as text with digits. The
/// first group below is strict, the second takes the value's text. Both throw on what they don't accept. Templates and
/// our own files read with ReadNumber and its like of platform/data.h instead.
namespace values {

/// How data names a kind of value in errors: "text", "number", "object" ...
std::string_view KindName(const json::value& from);

// Strict. A number in quotes is no number here.
int32_t Int(const json::value& from);
int64_t Long(const json::value& from); // of either size
std::string Text(const json::value& from); // null is empty
bool Bool(const json::value& from);
bool Flag(const json::value& from); // a whole number, true unless 0

/// Any value as text: "True" and "False", numbers as they are shown, lists and objects as their JSON.
std::string TextForm(const json::value& from);

// From the text form, so that 5 and "5" are the same.
int32_t ParsedInt(const json::value& from);
int64_t ParsedLong(const json::value& from);
float ParsedFloat(const json::value& from);
double ParsedDouble(const json::value& from);
bool ParsedBool(const json::value& from);

}
