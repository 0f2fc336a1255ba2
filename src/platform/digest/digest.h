#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

/// Digests, Base64 and gzip. Digests are written as lower-case hexadecimal digits.
namespace digest {

std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);
/// Read piece by piece, so that a large pack takes no memory. A file that cannot be read throws.
std::string Md5OfFile(const std::filesystem::path& file);
std::string Sha256OfFile(const std::filesystem::path& file);

/// The standard alphabet, filled up with "=", without line breaks.
std::string Base64(std::string_view bytes);
/// Anything that is no Base64 throws.
std::string FromBase64(std::string_view text);

std::string Gzip(std::string_view bytes);
/// Damaged data throws, and so does what would unpack to more than `longest` bytes.
std::string Gunzip(std::string_view packed, size_t longest = 256 << 20);

}
