#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace json = boost::json;

/// Conversions between JSON values, texts and numbers. They don't depend on the locale: numbers always have a decimal point.
///
/// Old servers mix types: some members must have a certain type, others may be a number or a text with digits. The first group
/// of functions below is strict; the second one converts the value's text form. Both throw if the value doesn't fit. Templates
/// and our own files are read with ReadNumber and similar functions of platform/data.h instead.
namespace values {

/// Returns the name of a value's type for error messages: "text", "number", "object" ...
std::string_view KindName(const json::value& from);

// Strict conversions: a number in quotes isn't accepted as a number.
int32_t Int(const json::value& from);
int64_t Long(const json::value& from); // accepts 32-bit and 64-bit numbers
std::string Text(const json::value& from); // null is empty
bool Bool(const json::value& from);
bool Flag(const json::value& from); // an integer, which is true unless it is 0

/// Returns any value as text: true and false become "True" and "False", numbers are written as players see them, lists and objects as JSON.
std::string TextForm(const json::value& from);

// Conversions of the value's text form, so that 5 and "5" give the same result.
int32_t ParsedInt(const json::value& from);
int64_t ParsedLong(const json::value& from);
float ParsedFloat(const json::value& from);
double ParsedDouble(const json::value& from);
bool ParsedBool(const json::value& from);

}
