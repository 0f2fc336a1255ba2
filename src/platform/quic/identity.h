#pragma once

#include <string>
#include <string_view>

struct gnutls_certificate_credentials_st;

namespace quic {

/// The key and the certificate of a server. Clients know it by the digest of its certificate, which they got from elsewhere.
class Identity {
public:
    /// That of an earlier start, by its text. From an empty or unreadable one a new identity is made.
    explicit Identity(std::string_view kept = {});
    ~Identity();
    Identity(const Identity&) = delete;
    Identity& operator=(const Identity&) = delete;

    /// SHA-256, in lower-case hexadecimal digits.
    const std::string& Digest() const { return digest_; }
    /// Key and certificate in PEM form. Who reads it can pass for this server.
    const std::string& Text() const { return text_; }
    gnutls_certificate_credentials_st* Credentials() const { return credentials_; }

private:
    gnutls_certificate_credentials_st* credentials_ = nullptr;
    std::string digest_, text_;
};

}
