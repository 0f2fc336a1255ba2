#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Digests, Base64 and gzip. Digests are written as lower-case hexadecimal digits.
namespace digest {

std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);

/// Encodes bytes with the standard alphabet and "=" padding, without line breaks.
std::string Base64(std::string_view bytes);
/// Decodes Base64. Invalid text throws.
std::string FromBase64(std::string_view text);

std::string Gzip(std::string_view bytes);
/// Decompresses gzip data. Throws if the data is damaged or would decompress to more than `longest` bytes.
std::string Gunzip(std::string_view packed, size_t longest = 256 << 20);

}
