#include "platform/digest/digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <zlib.h>

#include <array>
#include <stdexcept>

namespace digest {

namespace {

/// Returns the digest of the bytes in hexadecimal digits.
std::string Of(const EVP_MD* kind, std::string_view bytes)
{
    std::array<unsigned char, EVP_MAX_MD_SIZE> sum;
    unsigned length = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), sum.data(), &length, kind, nullptr))
        throw std::runtime_error("this digest is not available");
    constexpr std::string_view digits = "0123456789abcdef";
    std::string hex;
    hex.reserve(2 * length);
    for (unsigned i = 0; i < length; ++i)
        (hex += digits[sum[i] / 16]) += digits[sum[i] % 16];
    return hex;
}

/// A zlib stream that is always released, also after an exception.
struct Stream : z_stream {
    explicit Stream(int (*end)(z_streamp))
        : z_stream()
        , end(end)
    {
    }
    ~Stream() { end(this); }
    // Sets the input.
    void Take(std::string_view bytes)
    {
        next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
        avail_in = static_cast<uInt>(bytes.size());
    }
    // Sets the output: the part of `to` that begins at `from`.
    void Room(std::string& to, size_t from)
    {
        next_out = reinterpret_cast<Bytef*>(to.data() + from);
        avail_out = static_cast<uInt>(to.size() - from);
    }
    int (*end)(z_streamp);
};

constexpr int gzipFormat = 15 + 16; // the largest window, with gzip's own header

}

std::string Md5(std::string_view bytes) { return Of(EVP_md5(), bytes); }
std::string Sha256(std::string_view bytes)
{
    // looked up once, because that takes longer than the digest of a short text
    static EVP_MD* const kind = EVP_MD_fetch(nullptr, "SHA256", nullptr);
    return Of(kind, bytes);
}

std::string Base64(std::string_view bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // one more byte, because OpenSSL appends a zero
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
        static_cast<int>(bytes.size())));
    return text;
}

std::string FromBase64(std::string_view text)
{
    const size_t content = text.find_last_not_of('=') + 1; // length without the padding
    const size_t fill = text.size() - content;
    std::string bytes(text.size() / 4 * 3, '\0');
    const bool isWhole = text.size() % 4 == 0 && fill <= 2 && text.find_first_of("= \t\r\n") >= content;
    const int length = !isWhole ? -1
                                : EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                      reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (length < 0)
        throw std::runtime_error("this is no Base64");
    bytes.resize(length - fill); // OpenSSL decodes the padding to zeros
    return bytes;
}

std::string Gzip(std::string_view bytes)
{
    Stream stream(deflateEnd);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, /*memLevel=*/8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip is not available");
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.Take(bytes);
    stream.Room(packed, 0);
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END)
        throw std::runtime_error("gzip failed");
    packed.resize(stream.total_out);
    return packed;
}

std::string Gunzip(std::string_view packed, size_t longest)
{
    Stream stream(inflateEnd);
    if (inflateInit2(&stream, gzipFormat) != Z_OK)
        throw std::runtime_error("gzip is not available");
    std::string bytes(std::min(longest, packed.size() * 4 + 1024), '\0');
    stream.Take(packed);
    for (;;) {
        stream.Room(bytes, stream.total_out);
        const int state = inflate(&stream, Z_NO_FLUSH);
        if (state == Z_STREAM_END)
            break;
        if (state != Z_OK || stream.avail_out > 0)
            throw std::runtime_error("this gzip data is damaged or cut off");
        if (bytes.size() == longest)
            throw std::runtime_error(fmt::format("this gzip data unpacks to more than {} bytes", longest));
        bytes.resize(std::min(longest, bytes.size() * 2));
    }
    bytes.resize(stream.total_out);
    return bytes;
}

}
